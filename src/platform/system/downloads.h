#pragma once

#include "platform/system/workers.h"

namespace quest {

/// Fetches files in the background.
class Downloads : public Object {
public:
    /// 0 for a file that arrived whole, else the server's status, or -1 where there was no answer.
    using Callback = std::function<void(int status, const std::string& destination)>;

    /// How many files may be on their way at the same time.
    void startThread(int workers) { workers_.setCount(std::max(workers, 1)); }
    /// Replaces the destination, then calls back on the main thread. After a failure the destination is
    /// empty, so that whoever asked sees that the fetch was tried.
    void download(const std::string& address, const std::string& destination, Callback callback);
    /// What was asked for before still arrives.
    void stopThread() { workers_.stop(); }
    /// Waits for all that was asked for; the next frame calls back.
    void finish() { workers_.finish(); }

private:
    Workers workers_;
};

}
