#pragma once

#include "platform/system/workers.h"

#include <algorithm>

namespace quest {

/// Fetches files in the background.
class Downloads : public Object {
public:
    static constexpr int MOST_WORKERS = 16;
    static constexpr uint64_t LARGEST_FILE = 256 << 20;

    /// 0 for a file that arrived whole, else the server's status, or -1 where there was no answer.
    using Callback = std::function<void(int status, const std::string& destination)>;

    /// How many files may be on their way at the same time.
    void startThread(int workers) { workers_.setCount(std::clamp(workers, 1, MOST_WORKERS)); }
    /// Replaces the destination, then calls back on the main thread. A failure leaves what was there; a file
    /// that grows past its size has failed.
    void download(const std::string& address, const std::string& destination, Callback callback,
                  uint64_t most_bytes = LARGEST_FILE);
    /// What was asked for before still arrives.
    void stopThread() { workers_.stop(); }
    /// Waits for all that was asked for; the next frame calls back.
    void finish() { workers_.finish(); }

private:
    Workers workers_;
};

}
