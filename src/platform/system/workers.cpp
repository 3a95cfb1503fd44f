/*
 * Runs jobs on threads and hands their results back on the main thread. start queues a job for the
 * threads, work runs it and puts it among the finished, and deliver, called by the clock, runs its
 * callback. The queues and counters belong to the mutex, while the table of owned jobs and the
 * thread list are touched only outside the threads' own loop.
 */
#include "platform/system/workers.h"

namespace quest {

Workers::Workers() {
    theClock().each(Clock::RESULTS, [self = Handle<Workers>(this)](double) {
        if (self) self->deliver();
    });
}

Workers::~Workers() {
    giving_up_ = true;
    {
        const std::lock_guard lock(mutex_);
        waiting_.clear();
    }
    join();
}

void Workers::setCount(size_t count) {
    {
        const std::lock_guard lock(mutex_);
        // At least one, since with a count of zero the condition in work would never let a job
        // begin.
        count_ = std::max<size_t>(count, 1);
    }
    changed_.notify_all();
}

void Workers::start(std::unique_ptr<Job> job) {
    stopping_ = false;
    {
        const std::lock_guard lock(mutex_);
        waiting_.push_back(job.get());
    }
    jobs_.emplace(job.get(), std::move(job));
    if (threads_.size() < std::min(count_, jobs_.size())) threads_.emplace_back(&Workers::work, this);
    changed_.notify_all();
}

void Workers::work() {
    std::unique_lock lock(mutex_);
    while (true) {
        // The lock is held except during the job itself. On ending, the threads still empty the
        // queue before they return.
        changed_.wait(lock, [this] { return ending_ || (!waiting_.empty() && running_ < count_); });
        if (waiting_.empty()) return;
        Job* const job = waiting_.front();
        waiting_.pop_front();
        ++running_;
        lock.unlock();
        try {
            job->work();
        } catch (...) {
            job->failure = std::current_exception();
        }
        lock.lock();
        --running_;
        finished_.push_back(job);
        changed_.notify_all();
    }
}

size_t Workers::countFinished() {
    const std::lock_guard lock(mutex_);
    return finished_.size();
}

Workers::Job* Workers::takeFinished() {
    const std::lock_guard lock(mutex_);
    Job* const job = finished_.front();
    finished_.pop_front();
    return job;
}

void Workers::deliver() {
    // What a callback starts is delivered in the next frame at the earliest.
    for (size_t left = countFinished(); left > 0; --left) {
        // Taking the job out of the table makes this scope its owner, so it is freed after its
        // callback.
        const std::unique_ptr<Job> job = std::move(jobs_.extract(takeFinished()).mapped());
        theClock().guard([&] {
            if (job->failure) std::rethrow_exception(job->failure);
            job->done();
        });
    }
    if (stopping_) stop();
}

void Workers::stop() {
    stopping_ = !jobs_.empty();
    if (!stopping_) join();
}

void Workers::join() {
    {
        const std::lock_guard lock(mutex_);
        ending_ = true;
    }
    changed_.notify_all();
    for (std::thread& thread : threads_) thread.join();
    threads_.clear();
    // No lock is needed, as all threads have been joined.
    ending_ = false;
}

void Workers::finish() {
    std::unique_lock lock(mutex_);
    changed_.wait(lock, [this] { return waiting_.empty() && running_ == 0; });
}

}
