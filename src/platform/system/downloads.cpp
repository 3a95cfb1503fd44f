/*
 * Runs each download as a worker job that streams into a new file beside the destination, moves it
 * there only after a complete answer with status 200, and hands the resulting number to the
 * callback together with the destination.
 */
#include "platform/system/downloads.h"

#include "platform/system/http.h"
#include "platform/system/output_file.h"

namespace quest {

namespace {

constexpr int NO_ANSWER = -1;

int fetchInto(const std::string& destination, const std::string& address, uint64_t most_bytes,
              const std::atomic<bool>& giving_up) {
    NewFile file(destination);
    const auto keep = [&file](std::string_view bytes) { return file.write(bytes); };
    const HttpAnswer answer = fetch(address, most_bytes, keep, giving_up);
    // A 200 whose file can't be put in place ends as -1, and so does a 206, while a 404 is
    // returned as 404.
    if (answer.status == 200 && file.putInPlace()) return 0;
    return answer.status >= 400 ? answer.status : NO_ANSWER;
}

}

void Downloads::download(const std::string& address, const std::string& destination, Callback callback,
                         uint64_t most_bytes) {
    workers_.run(
        [=, &giving_up = workers_.givingUp()] {
            return fetchInto(destination, address, most_bytes, giving_up);
        },
        [destination, callback = std::move(callback)](int status) { callback(status, destination); });
}

}
