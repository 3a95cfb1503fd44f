/*
 * Carries out one curl transfer on the calling thread; httpGet does so on a worker and collects
 * the body in memory. Three curl callbacks share one Transfer: write counts the answer's bytes and
 * passes them on, trace counts all that arrives, and progress stops the transfer when it is given
 * up or too long. Once curl returns, the limits are checked first, and then its outcome becomes
 * either a status or a problem.
 */
#include "platform/system/http.h"

#include <curl/curl.h>

namespace quest {

namespace {

constexpr long MOST_REDIRECTS = 5;
constexpr long SECONDS_TO_CONNECT = 15;
// A transfer that only trickles for so long has failed.
constexpr long TRICKLE_BYTES_A_SECOND = 256;
constexpr long TRICKLE_SECONDS = 30;
constexpr uint64_t LARGEST_ANSWER = 16 << 20;
constexpr uint64_t ROOM_FOR_HEADERS = 1 << 20;

using Sink = std::function<bool(std::string_view bytes)>;

// For a limit of 16 MiB, kept may reach 16 MiB and received 33 MiB: twice the limit, plus 1 MiB
// for headers. The references must stay valid until the transfer ends.
struct Transfer {
    const uint64_t most_bytes;
    const Sink& sink;
    const std::atomic<bool>& giving_up;
    uint64_t kept = 0;     // of the answer itself
    uint64_t received = 0; // all in all

    /// The marks between the pieces of an answer may be as long as the pieces.
    bool isTooLong() const { return kept > most_bytes || received / 2 > most_bytes + ROOM_FOR_HEADERS / 2; }
};

Transfer& transferOf(void* data) {
    return *static_cast<Transfer*>(data);
}

size_t write(char* bytes, size_t, size_t count, void* data) {
    Transfer& transfer = transferOf(data);
    transfer.kept += count;
    // The bytes are counted before they are passed on, so the piece that crosses the limit never
    // reaches the sink. Returning less than count makes curl end the transfer with an error.
    return !transfer.isTooLong() && transfer.sink({bytes, count}) ? count : 0;
}

/// Only the trace sees the bytes that curl skips.
int trace(CURL*, curl_infotype kind, char*, size_t count, void* data) {
    if (kind == CURLINFO_HEADER_IN || kind == CURLINFO_DATA_IN) transferOf(data).received += count;
    return 0;
}

int progress(void* data, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
    // Anything but 0 makes curl stop. It calls this while no data flows too, so a stalled transfer
    // can still be given up.
    return transferOf(data).giving_up || transferOf(data).isTooLong();
}

}

HttpAnswer fetch(const std::string& address, uint64_t most_bytes, const Sink& sink,
                 const std::atomic<bool>& giving_up) {
    Transfer transfer = {most_bytes, sink, giving_up}; // outlasts the handle, which traces to its end
    // A static is initialized once even if several workers get here together, and the result is
    // kept for later calls.
    static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
    const std::unique_ptr<CURL, void (*)(CURL*)> curl(curl_easy_init(), curl_easy_cleanup);
    if (ready != CURLE_OK || !curl) return {.problem = "HTTP is not available"};

    curl_easy_setopt(curl.get(), CURLOPT_URL, address.c_str());
    curl_easy_setopt(curl.get(), CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(curl.get(), CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(curl.get(), CURLOPT_MAXREDIRS, MOST_REDIRECTS);
    // A status of 400 or more ends the transfer before its body reaches the sink, so an error page
    // is never taken for the content.
    curl_easy_setopt(curl.get(), CURLOPT_FAILONERROR, 1L);
    curl_easy_setopt(curl.get(), CURLOPT_CONNECTTIMEOUT, SECONDS_TO_CONNECT);
    curl_easy_setopt(curl.get(), CURLOPT_LOW_SPEED_LIMIT, TRICKLE_BYTES_A_SECOND);
    curl_easy_setopt(curl.get(), CURLOPT_LOW_SPEED_TIME, TRICKLE_SECONDS);
    // Keeps curl from using signals for its timeouts, which don't go with several threads.
    curl_easy_setopt(curl.get(), CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(curl.get(), CURLOPT_WRITEFUNCTION, write);
    curl_easy_setopt(curl.get(), CURLOPT_WRITEDATA, &transfer);
    // curl calls the trace function only in verbose mode; without this, received would stay 0.
    curl_easy_setopt(curl.get(), CURLOPT_VERBOSE, 1L);
    curl_easy_setopt(curl.get(), CURLOPT_DEBUGFUNCTION, trace);
    curl_easy_setopt(curl.get(), CURLOPT_DEBUGDATA, &transfer);
    // Progress is off by default, and the function below would not be called.
    curl_easy_setopt(curl.get(), CURLOPT_NOPROGRESS, 0L);
    curl_easy_setopt(curl.get(), CURLOPT_XFERINFOFUNCTION, progress);
    curl_easy_setopt(curl.get(), CURLOPT_XFERINFODATA, &transfer);

    const CURLcode outcome = curl_easy_perform(curl.get());
    // Comes before the outcome, which would only report a failed write or an abort by a callback.
    if (transfer.isTooLong()) return {.problem = "The answer is too long"};
    long status = 0;
    curl_easy_getinfo(curl.get(), CURLINFO_RESPONSE_CODE, &status);
    // With FAILONERROR, a 404 arrives as CURLE_HTTP_RETURNED_ERROR. It is still an answer, so its
    // status is returned.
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
                return true;
            };
            HttpAnswer answer = fetch(address, LARGEST_ANSWER, keep, giving_up);
            if (answer.ok()) answer.body = std::move(body);
            return answer;
        },
        std::move(callback));
}

}
