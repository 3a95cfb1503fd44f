#pragma once

#include "value/ref.h"

#include <functional>
#include <string_view>

namespace quest {

class Class;
class Object;
class Table;
class Value;

/// What the handles of an object share: the object while it lives, then null.
struct HandleBlock : Counted<HandleBlock> {
    Object* object = nullptr;
};

/// Anything with an identity: nodes, views, managers, classes. C++ reaches its members by type; the
/// variable browser, the command box and handlers named in data reach them with get, set and each.
class Object {
public:
    Object() = default;
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object();

    /// Published members first, then fields that others put on the object, then its class.
    virtual Value get(const Value& key) const;
    /// The same for a name that is no Value yet. What is looked up often answers without making one.
    virtual Value getNamed(std::string_view name) const;
    /// Writes the published member, or else a field of the object's own.
    virtual void set(const Value& key, Value value);
    /// Visits what get would answer from the object itself, not from its class.
    virtual void each(const std::function<void(const Value& key, const Value& value)>& visit) const;

    /// The class that the object was made from, or null where none was published.
    Class* type() const;
    void setType(Ref<Class> type, bool sees_members = true);

    void ref() const { ++refs_; }
    void unref() const {
        if (--refs_ == 0) const_cast<Object*>(this)->abandoned();
    }
    HandleBlock& handleBlock() const;

    /// Whether a parent owns the object, so that a Value holds it by handle.
    virtual bool isOwnedByParent() const { return false; }

    /// Finds the class of a C++ object; the object model fills it.
    static inline Class* (*find_type)(const Object&) = nullptr;

protected:
    /// Runs when the last owner let go.
    virtual void abandoned() { destroy(); }
    void endHandles();
    /// Ends all handles, then frees the object.
    void destroy();
    uint32_t refs() const { return refs_; }

private:
    mutable uint32_t refs_ = 1;
    bool sees_members_ = true;
    mutable Ref<HandleBlock> handle_;
    mutable Ref<Class> type_;
    Ref<Table> fields_;
};

/// Points at an object without owning it, and knows when it is gone.
template<class T>
class Handle {
public:
    Handle() = default;
    Handle(std::nullptr_t) {}
    Handle(T* object) : block_(object ? &object->handleBlock() : nullptr) {}
    template<PointsLike<T> U>
    Handle(const Ref<U>& object) : Handle(static_cast<T*>(object.get())) {}
    template<PointsLike<T> U>
    Handle(const Handle<U>& other) : Handle(static_cast<T*>(other.get())) {}

    T* get() const { return block_ ? static_cast<T*>(block_->object) : nullptr; }
    /// Both raise an error once the object is gone.
    T* operator->() const { return follow(get()); }
    T& operator*() const { return *follow(get()); }
    explicit operator bool() const { return get(); }
    bool operator==(const Handle& other) const { return get() == other.get(); }

private:
    Ref<HandleBlock> block_;
};

/// For a callback that may outlive the object that it works on, such as one that the object leaves with its
/// nodes: the object stays while the callback runs, and once it is gone the callback does nothing.
///     button->on_touch = whileAlive(this, [this](Node&, Touch& touch) { pressed(touch); });
template<class Callback>
auto whileAlive(const Object* object, Callback callback) {
    return [object = Handle(const_cast<Object*>(object)),
            callback = std::move(callback)](auto&&... arguments) mutable {
        using Result = decltype(callback(arguments...));
        const Ref<Object> alive = object.get();
        return alive ? callback(arguments...) : Result();
    };
}

}
