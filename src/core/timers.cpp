#include "core/timers.h"

#include <algorithm>

namespace quest {

GlobalTimeTicket::GlobalTimeTicket() {
    theClock().each(Clock::TIMERS, [this](double) { update(); });
}

int GlobalTimeTicket::add(std::function<void()> call, double interval, int count, const Value& key) {
    if (Timer* running = find(key)) running->id = 0;
    const Clock& clock = theClock();
    timers_.push_back(
        {++last_id_, key, std::move(call), interval, clock.time() + interval, count, clock.frame()});
    return last_id_;
}

void GlobalTimeTicket::remove(const Value& timer) {
    if (Timer* keyed = find(timer)) return void(keyed->id = 0);
    const auto numbered = std::ranges::find(timers_, timer.integer(), &Timer::id);
    if (numbered != timers_.end()) numbered->id = 0;
}

GlobalTimeTicket::Timer* GlobalTimeTicket::find(const Value& key) {
    if (key.isNothing()) return nullptr;
    const auto found =
        std::ranges::find_if(timers_, [&](const Timer& timer) { return timer.id && timer.key == key; });
    return found == timers_.end() ? nullptr : &*found;
}

void GlobalTimeTicket::update() {
    Clock& clock = theClock();
    for (size_t index = 0; index < timers_.size(); ++index) {
        Timer& timer = timers_[index];
        if (!timer.id || timer.frame == clock.frame() || !isDue(timer.due, clock.time())) continue;
        // Calls that a long frame has swallowed are not made up for.
        timer.due = std::max(timer.due + timer.interval, clock.time());
        const bool is_last = timer.left == 1;
        if (timer.left > 0) --timer.left;
        clock.guard(timer.call);
        if (is_last) timer.id = 0;
    }
    sweep();
}

// What the ended timers hold is freed last, since that may add and remove timers in turn.
void GlobalTimeTicket::sweep() {
    std::vector<std::function<void()>> ended;
    for (Timer& timer : timers_)
        if (!timer.id) ended.push_back(std::move(timer.call));
    std::erase_if(timers_, [](const Timer& timer) { return !timer.id; });
}

void publishTimers(Names& names) {
    names.singleton<GlobalTimeTicket>("GlobalTimeTicket")
        .method("add",
                [](GlobalTimeTicket& timers, std::function<void()> call, double interval,
                   std::optional<int> count, const Value& key) {
                    return timers.add(std::move(call), interval, count.value_or(0), key);
                })
        .method("remove", &GlobalTimeTicket::remove);
}

}
