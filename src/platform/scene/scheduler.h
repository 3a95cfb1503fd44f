#pragma once

#include "core/game.h"

#include <algorithm>

namespace quest {

/// Calls functions every frame or at intervals. Its time runs at the time scale, as that of actions and
/// skeletons does.
class Scheduler : public Object {
public:
    using Id = uint64_t;

    Scheduler();

    /// First after one interval; an interval of 0 means every frame. The callback gets the seconds since its
    /// last call.
    Id schedule(std::function<void(double seconds)> callback, double interval = 0);
    void unschedule(Id id);
    /// Once, whoever asked for it may be gone by then.
    void once(double delay, std::function<void()> callback);

    /// From 0 to 1000.
    void setTimeScale(double scale) { time_scale_ = scale > 0 ? std::min(scale, 1000.0) : 0; }
    double timeScale() const { return time_scale_; }

private:
    struct Entry {
        Id id;
        std::function<void(double)> callback;
        double interval;
        double waited = 0;
        uint64_t since; // the frame
    };
    void advance(double seconds);
    Entry* find(Id id);

    std::vector<Entry> entries_; // by id
    Id last_id_ = 0;
    double time_scale_ = 1;
};

inline Scheduler& theScheduler() {
    return Game::current().the<Scheduler>();
}

}
