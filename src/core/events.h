#pragma once

#include "core/game.h"

#include <deque>

namespace quest {

using Listener = std::function<void(Args)>;

/// What `Bind` returns. Only these are accepted for unbinding.
struct EventHandle : Object {
    EventHandle(Value event_id, int64_t bind_id) : event_id(std::move(event_id)), bind_id(bind_id) {}

    Value event_id;
    int64_t bind_id;
};

/// One event and its listeners.
class CustomEvent : public Object {
public:
    explicit CustomEvent(const Value& event_id) : event_id(event_id) {}

    Ref<EventHandle> Bind(Listener listener);
    /// Ignores a handle of another event and one that is no longer bound.
    void UnBind(const Value& handle);
    void UnBindAll();
    /// Calls every listener. One that is unbound before its turn is left out; one that is bound meanwhile
    /// waits for the next fire.
    void Fire(Args arguments);

    /// The listeners by bind id.
    Ref<Table> event_func_list() const;

    const Value event_id;
    int64_t bind_id_count = 0;

private:
    struct Bound {
        int64_t bind_id; // 0: unbound during a fire
        Listener listener;
    };
    void settle();

    std::vector<Bound> bound_;
    std::vector<Bound> added_; // during a fire, so that the running listeners stay where they are
    int firing_ = 0;
    bool has_unbound_ = false;
};

/// Events by id; the part that private event systems and the global bus share.
class Events : public Object {
public:
    /// Null once deleted.
    Ref<EventHandle> Bind(const Value& event_id, Listener listener);
    void UnBind(const Value& handle);
    /// Makes a new event for the id; listeners of the one before are dropped.
    void CreateEvent(const Value& event_id);
    /// From now on nothing can be bound, and nothing fires.
    void DeleteMe() { is_deleted = true; }

    Ref<Table> event_list = make<Table>();
    bool is_deleted = false;

protected:
    Ref<CustomEvent> find(const Value& event_id) const {
        return event_list->get(event_id).object<CustomEvent>();
    }
    void fire(const Value& event_id, Args arguments);
};

/// An owner's private events, which can also wait for the next `Update`.
class EventSystem : public Events {
public:
    EventSystem();
    /// Also leaves the list of systems. What already waits is still fired by `Update`.
    void DeleteMe();

    void Fire(const Value& event_id, Args arguments);
    template<class... Arguments>
    void Fire(const Value& event_id, const Arguments&... arguments) {
        Fire(event_id, Args{Value(arguments)...});
    }
    /// Dropped when nobody has ever bound the id.
    void FireNextFrame(const Value& event_id, Args arguments);
    template<class... Arguments>
    void FireNextFrame(const Value& event_id, const Arguments&... arguments) {
        FireNextFrame(event_id, Args{Value(arguments)...});
    }
    /// Fires what waits, and what is added meanwhile.
    void Update();

    int system_id;

private:
    struct Pending {
        Ref<CustomEvent> event;
        std::vector<Value> arguments;
    };
    std::deque<Pending> need_fire_events_;
};

/// Events of one owner.
class EventDispatcher : public Object {
public:
    Ref<EventHandle> Bind(const Value& event_id, Listener listener) {
        return eventSys->Bind(event_id, std::move(listener));
    }
    void UnBind(const Value& handle) { eventSys->UnBind(handle); }
    template<class... Arguments>
    void Fire(const Value& event_id, const Arguments&... arguments) {
        eventSys->Fire(event_id, arguments...);
    }

    const Ref<EventSystem> eventSys = make<EventSystem>();
};

/// The one bus of the client.
class GlobalEvent : public Singleton<GlobalEvent, Events> {
public:
    /// Does nothing without a handle.
    void UnBindMacro(const Value& handle);
    void UnBindAll();
    void Fire(const Value& event_id, Args arguments);
    template<class... Arguments>
    void Fire(const Value& event_id, const Arguments&... arguments) {
        Fire(event_id, Args{Value(arguments)...});
    }
};

/// The event systems that live, by their id.
struct EventSystems : Object {
    Ref<Table> list = make<Table>();
    int count = 0;
};

void publishEvents(Names& names);

}
