#pragma once

#include "platform/system/workers.h"

namespace quest {

/// What came back for a request. Only an answer that is whole has a status.
struct HttpAnswer {
    int status = 0;
    std::string body;
    /// Why there is no answer.
    std::string problem;

    bool ok() const { return status >= 200 && status <= 206; }
};

/// Asks an address, and calls back on the main thread, whatever comes of it. Only http and https are spoken.
void httpGet(const std::string& address, std::function<void(const HttpAnswer&)> callback);

/// Asks an address from a worker and waits for the end. The sink gets the bytes of a successful answer, piece
/// by piece, and says whether to go on. An answer of more than `most_bytes` fails, and so does one that comes
/// with far more around it: headers, the marks between its pieces, the bodies of redirects.
HttpAnswer fetch(const std::string& address, uint64_t most_bytes,
                 const std::function<bool(std::string_view bytes)>& sink, const std::atomic<bool>& giving_up);

}
