#include "platform/system/downloads.h"

#include "platform/system/http.h"
#include "platform/system/output_file.h"

namespace quest {

namespace {

constexpr int NO_ANSWER = -1;

int fetchInto(const std::string& destination, const std::string& address,
              const std::atomic<bool>& giving_up) {
    OutputFile file(destination);
    const HttpAnswer answer = fetch(
        address, [&file](std::string_view bytes) { return file.write(bytes); }, giving_up);
    if (answer.status == 200 && file.sync() && file.close()) return 0;
    OutputFile{destination};
    return answer.status >= 400 ? answer.status : NO_ANSWER;
}

}

void Downloads::download(const std::string& address, const std::string& destination, Callback callback) {
    workers_.run(
        [=, &giving_up = workers_.givingUp()] { return fetchInto(destination, address, giving_up); },
        [destination, callback = std::move(callback)](int status) { callback(status, destination); });
}

}
