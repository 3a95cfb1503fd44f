#pragma once

#include "core/game.h"

namespace quest {

/// Runs queued callbacks one at a time, one every tenth of a second.
class QueueManager : public Singleton<QueueManager> {
public:
    void add(const Value& id, std::string_view type_name, std::function<void()> call_back);
    /// Drops what waits under the type name.
    void remove(std::string_view type_name);
    /// Runs the oldest; the timer calls it.
    void doOne();
    /// Stops the timer when nothing waits.
    void isAllFinish();

    struct Entry {
        Value id;
        std::string type_name;
        std::function<void()> call_back; // may be empty: the entry only takes its turn
        template<class Visit>
        void members(Visit&& visit) {
            visit("id", id);
            visit("call_back", call_back);
            visit("type_name", type_name);
        }
    };
    std::vector<Entry> require_list;
    bool is_in_require = false;
};

void publishQueueManager(Names& names);

}
