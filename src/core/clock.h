#pragma once

#include "core/game.h"

#include <array>
#include <deque>

namespace quest {

/// The one clock. The client's loop or a test steps it; frame, wall and server time all read it.
class Clock : public Object {
public:
    static constexpr double FRAME = 1.0 / 60;

    /// What runs in a frame, in this order.
    enum Phase { RESULTS, SCHEDULER, TIMERS, ACTIONS, EVENTS, DRAWING, CLEANUP, PHASES };

    /// One frame.
    void step(double seconds = FRAME);
    /// Frames of 1/60 s until that much time has passed.
    void run(double seconds);
    /// Asks the client's loop to end after this frame.
    void end() { has_ended_ = true; }
    bool hasEnded() const { return has_ended_; }

    /// Seconds since the game started.
    double time() const { return time_; }
    /// Seconds since 1970 by the device's wall clock.
    double wall() const { return wall_at_start_ + time_; }
    void setWall(double seconds) { wall_at_start_ = seconds - time_; }
    uint64_t frame() const { return frame_; }

    /// Adds work to a phase from the next frame on; it gets the seconds of the frame.
    void each(Phase phase, std::function<void(double seconds)> work) {
        work_[phase].push_back(std::move(work));
    }
    /// Runs one callback. An error in it is handed to `on_error`, and whatever called it goes on.
    template<class Callback>
    void guard(const Callback& callback);
    std::function<void(const std::exception&)> on_error;

private:
    std::array<std::deque<std::function<void(double)>>, PHASES> work_; // a deque, since work may add work
    double time_ = 0;
    double wall_at_start_ = 0;
    uint64_t frame_ = 0;
    bool has_ended_ = false;
};

template<class Callback>
void Clock::guard(const Callback& callback) {
    try {
        callback();
    } catch (const std::exception& failure) {
        if (!on_error) throw;
        on_error(failure);
    }
}

/// Whether a moment has come: a delay is due when less than 1 ms is missing.
inline bool isDue(double due, double now) {
    return due - now < 0.001;
}

inline Clock& theClock() {
    return Game::current().the<Clock>();
}

}
