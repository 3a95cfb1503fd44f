#include "platform/scene/scheduler.h"

#include "core/clock.h"

#include <algorithm>

namespace quest {

Scheduler::Scheduler() {
    theClock().each(Clock::SCHEDULER, [this](double seconds) { advance(seconds * time_scale_); });
}

Scheduler::Id Scheduler::schedule(std::function<void(double)> callback, double interval) {
    entries_.push_back({++last_id_, std::move(callback), interval, 0, theClock().frame()});
    return last_id_;
}

void Scheduler::unschedule(Id id) {
    // What the callback held is freed last: it may schedule something in turn.
    std::function<void(double)> ended;
    if (Entry* entry = find(id)) ended.swap(entry->callback);
}

void Scheduler::once(double delay, std::function<void()> callback) {
    const Id id = last_id_ + 1;
    schedule(
        [this, id, callback = std::move(callback)](double) {
            const auto due = callback;
            unschedule(id);
            due();
        },
        delay);
}

Scheduler::Entry* Scheduler::find(Id id) {
    const auto entry = std::ranges::lower_bound(entries_, id, {}, &Entry::id);
    return entry != entries_.end() && entry->id == id ? &*entry : nullptr;
}

void Scheduler::advance(double seconds) {
    // A callback may add and end entries, so none is held across a call, and ended ones go at the end.
    for (size_t index = 0, count = entries_.size(); index < count; ++index) {
        Entry& entry = entries_[index];
        if (!entry.callback || entry.since == theClock().frame()) continue;
        entry.waited += seconds;
        if (!isDue(entry.interval, entry.waited)) continue;
        const double waited = entry.waited;
        entry.waited = entry.interval > 0 ? std::max(0.0, waited - entry.interval) : 0;
        const auto callback = entry.callback;
        theClock().guard([&] { callback(waited); });
    }
    std::erase_if(entries_, [](const Entry& entry) { return !entry.callback; });
}

}
