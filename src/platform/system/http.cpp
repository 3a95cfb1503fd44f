#include "platform/system/http.h"

#include <curl/curl.h>

namespace quest {

namespace {

constexpr long MOST_REDIRECTS = 5;
constexpr long SECONDS_TO_CONNECT = 15;
// A transfer that only trickles for so long has failed.
constexpr long TRICKLE_BYTES_A_SECOND = 256;
constexpr long TRICKLE_SECONDS = 30;
constexpr size_t LARGEST_ANSWER = 16 << 20;

using Sink = std::function<bool(std::string_view bytes)>;

size_t write(char* bytes, size_t, size_t count, void* sink) {
    return (*static_cast<const Sink*>(sink))({bytes, count}) ? count : 0;
}

int progress(void* giving_up, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
    return *static_cast<const std::atomic<bool>*>(giving_up);
}

}

HttpAnswer fetch(const std::string& address, const Sink& sink, const std::atomic<bool>& giving_up) {
    static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
    const std::unique_ptr<CURL, void (*)(CURL*)> curl(curl_easy_init(), curl_easy_cleanup);
    if (ready != CURLE_OK || !curl) return {.problem = "HTTP is not available"};

    curl_easy_setopt(curl.get(), CURLOPT_URL, address.c_str());
    curl_easy_setopt(curl.get(), CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(curl.get(), CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(curl.get(), CURLOPT_MAXREDIRS, MOST_REDIRECTS);
    curl_easy_setopt(curl.get(), CURLOPT_FAILONERROR, 1L);
    curl_easy_setopt(curl.get(), CURLOPT_CONNECTTIMEOUT, SECONDS_TO_CONNECT);
    curl_easy_setopt(curl.get(), CURLOPT_LOW_SPEED_LIMIT, TRICKLE_BYTES_A_SECOND);
    curl_easy_setopt(curl.get(), CURLOPT_LOW_SPEED_TIME, TRICKLE_SECONDS);
    curl_easy_setopt(curl.get(), CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(curl.get(), CURLOPT_WRITEFUNCTION, write);
    curl_easy_setopt(curl.get(), CURLOPT_WRITEDATA, &sink);
    curl_easy_setopt(curl.get(), CURLOPT_NOPROGRESS, 0L);
    curl_easy_setopt(curl.get(), CURLOPT_XFERINFOFUNCTION, progress);
    curl_easy_setopt(curl.get(), CURLOPT_XFERINFODATA, &giving_up);

    const CURLcode outcome = curl_easy_perform(curl.get());
    long status = 0;
    curl_easy_getinfo(curl.get(), CURLINFO_RESPONSE_CODE, &status);
    if (outcome == CURLE_OK || outcome == CURLE_HTTP_RETURNED_ERROR)
        return {.status = static_cast<int>(status)};
    return {.problem = curl_easy_strerror(outcome)};
}

void httpGet(const std::string& address, std::function<void(const HttpAnswer&)> callback) {
    theWorkers().run(
        [address, &giving_up = theWorkers().givingUp()] {
            std::string body;
            const auto keep = [&body](std::string_view bytes) {
                body += bytes;
                return body.size() <= LARGEST_ANSWER;
            };
            HttpAnswer answer = fetch(address, keep, giving_up);
            if (answer.ok()) answer.body = std::move(body);
            return answer;
        },
        std::move(callback));
}

}
