/*
 * Holds callbacks in a list and lets a named timer take one off the front at each tick. The first
 * entry starts the timer; when doOne or remove leaves the list empty, isAllFinish stops it. The
 * flag is_in_require records that the timer was started.
 */
#include "core/queue_manager.h"

#include "core/timers.h"

namespace quest {

namespace {

constexpr const char* TIMER = "queueMgrTimer";

}

void QueueManager::add(const Value& id, std::string_view type_name, std::function<void()> call_back) {
    if (require_list.empty()) {
        GlobalTimeTicket::getInstance().add([this] { doOne(); }, 0.1, 0, TIMER);
        is_in_require = true;
    }
    require_list.push_back({id, std::string(type_name), std::move(call_back)});
}

void QueueManager::remove(std::string_view type_name) {
    std::erase_if(require_list, [&](const Entry& entry) { return entry.type_name == type_name; });
    isAllFinish();
}

void QueueManager::doOne() {
    if (!require_list.empty()) {
        // Taken out of the list before it is called, because the callback may add or remove
        // entries and so move the storage under it.
        const Entry oldest = std::move(require_list.front());
        require_list.erase(require_list.begin());
        if (oldest.call_back) oldest.call_back();
    }
    isAllFinish();
}

void QueueManager::isAllFinish() {
    // Without the flag, a remove on an idle queue would ask to stop a timer that was not started.
    if (!require_list.empty() || !is_in_require) return;
    GlobalTimeTicket::getInstance().remove(TIMER);
    is_in_require = false;
}

void publishQueueManager(Names& names) {
    names.singleton<QueueManager>("QueueManager")
        .property(
            "require_list", [](QueueManager & queue) -> auto& { return queue.require_list; })
        .field("is_in_require", &QueueManager::is_in_require)
        .method("add",
                [](QueueManager& queue, const Value& id, std::optional<std::string> type_name,
                   std::function<void()> call_back) {
                    queue.add(id, type_name.value_or(""), std::move(call_back));
                })
        .method("remove", &QueueManager::remove)
        .method("doOne", &QueueManager::doOne)
        .method("isAllFinish", &QueueManager::isAllFinish);
}

}
