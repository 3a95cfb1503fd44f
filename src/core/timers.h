#pragma once

#include "core/clock.h"

#include <deque>

namespace quest {

/// The timers of the client; they follow the clock, whatever the time scale.
class GlobalTimeTicket : public Singleton<GlobalTimeTicket> {
public:
    GlobalTimeTicket();

    /// Calls the function every so many seconds, first after one interval: `count` times, or until it is
    /// removed when that is 0. A timer that is added under the key of a running one takes its place.
    int add(std::function<void()> call, double interval, int count = 0, const Value& key = {});
    /// By the number that `add` gave, or by key; one that has ended is ignored.
    void remove(const Value& timer);

private:
    struct Timer {
        int id; // 0: removed
        Value key;
        std::function<void()> call;
        double interval;
        double due;
        int left;       // calls to come; 0 without end
        uint64_t frame; // in which it was added
    };
    /// The running timer of that key, or null.
    Timer* find(const Value& key);
    void update();
    void sweep();

    std::deque<Timer> timers_; // a deque, since a call may add timers
    int last_id_ = 0;
};

void publishTimers(Names& names);

}
