#pragma once

#include "core/clock.h"

#include <atomic>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

namespace quest {

/// Threads for work that would hold up a frame. Work sees only bytes and paths; what it made reaches the main
/// thread at the start of a frame.
class Workers : public Object {
public:
    static constexpr size_t USUAL_COUNT = 4;

    Workers();
    /// What still waits is dropped, and what runs is told to give up.
    ~Workers() override;

    /// Runs the work on a thread, then `done` with its result on the main thread. An error that the work
    /// raises is raised there in place of `done`.
    template<class Work, class Done>
    void run(Work work, Done done);

    /// How much may run at the same time.
    void setCount(size_t count);
    /// Ends the threads once everything is done. Further work starts them again.
    void stop();
    /// Waits until everything has run; the next frame delivers the results.
    void finish();

    /// Long work asks now and then whether it should give up.
    const std::atomic<bool>& givingUp() const { return giving_up_; }

private:
    struct Job {
        std::function<void()> work;
        std::function<void()> done;
        std::exception_ptr failure;
    };
    void start(std::unique_ptr<Job> job);
    void work();
    size_t countFinished();
    Job* takeFinished();
    void deliver();
    void join();

    std::vector<std::thread> threads_;
    std::unordered_map<Job*, std::unique_ptr<Job>> jobs_; // until they are delivered
    bool stopping_ = false;

    // Shared with the threads.
    std::mutex mutex_;
    std::condition_variable changed_;
    std::deque<Job*> waiting_;
    std::deque<Job*> finished_;
    size_t count_ = USUAL_COUNT;
    size_t running_ = 0;
    bool ending_ = false;
    std::atomic<bool> giving_up_ = false;
};

inline Workers& theWorkers() {
    return Game::current().the<Workers>();
}

template<class Work, class Done>
void Workers::run(Work work, Done done) {
    using Result = std::invoke_result_t<Work&>;
    const auto result = std::make_shared<std::optional<Result>>();
    start(std::make_unique<Job>(Job{[result, work = std::move(work)]() mutable { *result = work(); },
                                    [result, done = std::move(done)]() mutable { done(std::move(**result)); },
                                    nullptr}));
}

}
