/*
 * Keeps listeners by event id and calls them, at once or at the next `Update`. `Events` holds a
 * table from id to `CustomEvent`; `Bind` makes the entry when it is missing, while firing an id
 * that has none does nothing. A `CustomEvent` leaves its main list in place while it fires: new
 * listeners go to a second list, ended ones are only marked, and `settle` tidies both when the
 * outermost fire is over. `EventSystem` adds the queue and an entry in the game's list of systems,
 * `GlobalEvent` does without both.
 */
#include "core/events.h"

#include "core/log.h"

#include <algorithm>

namespace quest {

namespace {

// Takes the id from a real handle, or else from the `event_id` field of whatever was given. A
// lookalike gets past the nil check this way, but `CustomEvent::UnBind` then ignores it.
Value eventOf(const Value& handle) {
    const EventHandle* made = handle.object<EventHandle>();
    return made ? made->event_id : handle["event_id"];
}

}

Ref<EventHandle> CustomEvent::Bind(Listener listener) {
    // The counter starts at 0 and is raised first, so the first listener gets 1, and 0 stays free
    // as the mark of an ended one.
    const auto handle = make<EventHandle>(event_id, ++bind_id_count);
    (firing_ ? added_ : bound_).push_back({handle->bind_id, std::move(listener)});
    return handle;
}

void CustomEvent::UnBind(const Value& value) {
    const EventHandle* handle = value.object<EventHandle>();
    // Each event counts its bind ids from 1, so the number alone would also match a listener of
    // another event.
    if (!handle || handle->event_id != event_id) return;
    for (auto* list : {&bound_, &added_}) {
        const auto found = std::ranges::find(*list, handle->bind_id, &Bound::bind_id);
        if (found == list->end()) continue;
        // Only a mark: erasing here would shift the list under a running `Fire` and could destroy
        // the very listener that is unbinding itself.
        found->bind_id = 0;
        has_unbound_ = true;
        return firing_ ? void() : settle();
    }
}

void CustomEvent::UnBindAll() {
    for (auto* list : {&bound_, &added_})
        for (Bound& bound : *list) bound.bind_id = 0;
    has_unbound_ = true;
    if (!firing_) settle();
}

// The guard counts nested fires and also settles when a listener throws. Its reference keeps the
// event alive if a listener drops the last other one; it is released only after the destructor
// body, so `settle` still has its object.
void CustomEvent::Fire(Args arguments) {
    struct Firing {
        explicit Firing(CustomEvent& event) : event(&event) { ++event.firing_; }
        ~Firing() {
            // When a listener fires the same event again, the count goes 1, 2, 1, 0. The inner end
            // must not settle, as the outer loop still walks `bound_`.
            if (--event->firing_ == 0) event->settle();
        }
        const Ref<CustomEvent> event;
    } const firing(*this);

    for (const Bound& bound : bound_)
        if (bound.bind_id) bound.listener(arguments);
}

// What the ended listeners hold is freed last, since that may bind and unbind in turn.
void CustomEvent::settle() {
    std::vector<Bound> ended;
    // The flag spares the usual fire, in which nobody unbinds, the pass over both lists.
    if (std::exchange(has_unbound_, false)) {
        for (auto* list : {&bound_, &added_}) {
            for (Bound& bound : *list)
                if (!bound.bind_id) ended.push_back(std::move(bound));
            // Moving an entry out leaves its id at 0, so the emptied ones are still found here.
            std::erase_if(*list, [](const Bound& bound) { return !bound.bind_id; });
        }
    }
    // Keeps the order of binding: with 1, 2, 3 bound, and 2 unbound and 4 bound during a fire, the
    // list becomes 1, 3, 4.
    std::ranges::move(added_, std::back_inserter(bound_));
    added_.clear();
}

// Builds a new table on each call, so changing it binds nothing. Its keys have gaps once a
// listener has gone.
Ref<Table> CustomEvent::event_func_list() const {
    const auto listeners = make<Table>();
    for (const auto* list : {&bound_, &added_})
        for (const Bound& bound : *list)
            if (bound.bind_id) listeners->set(bound.bind_id, toValue(bound.listener));
    return listeners;
}

Ref<EventHandle> Events::Bind(const Value& event_id, Listener listener) {
    if (event_id.isNothing()) {
        game_print(stackTrace());
        error("Try to bind to a nil event_id");
    }
    if (is_deleted) return nullptr;
    // An entry that is no `CustomEvent` counts as missing too and is replaced.
    if (!find(event_id)) CreateEvent(event_id);
    return find(event_id)->Bind(std::move(listener));
}

void Events::UnBind(const Value& handle) {
    const Value event_id = eventOf(handle);
    if (event_id.isNothing()) error("Try to unbind a nil event_id");
    if (is_deleted) return;
    if (const Ref<CustomEvent> event = find(event_id)) event->UnBind(handle);
}

void Events::CreateEvent(const Value& event_id) {
    event_list->set(event_id, make<CustomEvent>(event_id));
}

void Events::fire(const Value& event_id, Args arguments) {
    if (is_deleted) return;
    if (const Ref<CustomEvent> event = find(event_id)) event->Fire(arguments);
}

EventSystem::EventSystem() {
    EventSystems& systems = Game::current().the<EventSystems>();
    // `DeleteMe` empties the slot but leaves the count, so the next system gets a new number.
    system_id = ++systems.count;
    systems.list->set(system_id, this);
}

void EventSystem::DeleteMe() {
    Events::DeleteMe();
    Game::current().the<EventSystems>().list->set(system_id, {});
}

void EventSystem::Fire(const Value& event_id, Args arguments) {
    if (event_id.isNothing()) error("Try to call EventSystem:Fire() with a nil event_id");
    fire(event_id, arguments);
}

void EventSystem::FireNextFrame(const Value& event_id, Args arguments) {
    if (event_id.isNothing()) error("Try to call EventSystem:FireNextFrame() with a nil event_id");
    if (is_deleted) return;
    // The event is looked up now, not in `Update`: if `CreateEvent` replaces it meanwhile, the old
    // one still fires. The arguments are copied, since the caller's may be gone by then.
    if (Ref<CustomEvent> event = find(event_id))
        need_fire_events_.push_back({std::move(event), {arguments.begin(), arguments.end()}});
}

void EventSystem::Update() {
    while (!need_fire_events_.empty()) {
        const Pending next = std::move(need_fire_events_.front());
        // Taken out before the call, because a listener may queue more. What it adds runs in this
        // same `Update`, after what already waits.
        need_fire_events_.pop_front();
        next.event->Fire(Args(next.arguments.data(), next.arguments.size()));
    }
}

void GlobalEvent::UnBindMacro(const Value& handle) {
    if (!handle.isNothing()) UnBind(handle);
}

// The events themselves stay in the table and go on counting, so an old handle does not match a
// listener that is bound later.
void GlobalEvent::UnBindAll() {
    for (auto [event_id, event] : *event_list)
        if (const Ref<CustomEvent> known = event.object<CustomEvent>()) known->UnBindAll();
}

void GlobalEvent::Fire(const Value& event_id, Args arguments) {
    if (event_id.isNothing()) {
        game_print(stackTrace());
        error("Try to call Event:Fire() with a nil event_id");
    }
    fire(event_id, arguments);
}

void publishEvents(Names& names) {
    names.type<EventHandle>("_inner_event_connection_obj")
        .field("event_id", &EventHandle::event_id)
        .field("bind_id", &EventHandle::bind_id);
    names.type<CustomEvent>("CustomEvent")
        .constructor<Value>()
        .property("event_id", [](CustomEvent& event) { return event.event_id; })
        .field("bind_id_count", &CustomEvent::bind_id_count)
        .property("event_func_list", &CustomEvent::event_func_list)
        .method("Bind", &CustomEvent::Bind)
        .method("UnBind", &CustomEvent::UnBind)
        .method("Fire", [](CustomEvent& event, const Value& arguments) {
            // Unlike the other `Fire` methods, this one takes its arguments as one list. The
            // vector made from it lasts until the call returns.
            event.Fire(Args(fromValue<std::vector<Value>>(arguments)));
        });
    names.type<Events>("Events")
        .field("event_list", &Events::event_list)
        .field("is_deleted", &Events::is_deleted)
        .method("Bind", &Events::Bind)
        .method("UnBind", &Events::UnBind)
        .method("CreateEvent", &Events::CreateEvent)
        .method("DeleteMe", &Events::DeleteMe);
    // `Bind` and `UnBind` come from `Events`. `DeleteMe` is named again so that scripts reach the
    // version that also leaves the list of systems.
    names.type<EventSystem, Events>("EventSystem")
        .constructor<>()
        .field("system_id", &EventSystem::system_id)
        .method("Fire", [](EventSystem& system, const Value& event_id,
                           Args arguments) { system.Fire(event_id, arguments); })
        .method("FireNextFrame", [](EventSystem& system, const Value& event_id,
                                    Args arguments) { system.FireNextFrame(event_id, arguments); })
        .method("Update", &EventSystem::Update)
        .method("DeleteMe", &EventSystem::DeleteMe);
    names.type<EventDispatcher>("EventDispatcher")
        .constructor<>()
        .property("eventSys", [](EventDispatcher& dispatcher) { return dispatcher.eventSys; })
        .method("Bind", &EventDispatcher::Bind)
        .method("UnBind", &EventDispatcher::UnBind)
        .method("Fire", [](EventDispatcher& dispatcher, const Value& event_id, Args arguments) {
            dispatcher.eventSys->Fire(event_id, arguments);
        });
    names.singleton<GlobalEvent, Events>("GlobalEvent")
        .method("UnBindMacro", &GlobalEvent::UnBindMacro)
        .method("UnBindAll", &GlobalEvent::UnBindAll)
        .method("Fire", [](GlobalEvent& events, const Value& event_id, Args arguments) {
            events.Fire(event_id, arguments);
        });

    EventSystems& systems = Game::current().the<EventSystems>();
    names.variable("_inner_event_system_list", systems.list);
    names.variable("_inner_event_system_id_count", systems.count);
}

}
