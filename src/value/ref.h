#pragma once

#include <cstdint>
#include <typeinfo>
#include <utility>

namespace quest {

/// Whether a pointer to U can stand where one to T is asked for.
template<class U, class T>
concept PointsLike = std::is_convertible_v<U*, T*>;

/// Raises the error for a Ref or a Handle that is followed while it is empty.
[[noreturn]] void followedEmpty(const std::type_info& pointer);

template<class T>
T* follow(T* pointer) {
    if (!pointer) followedEmpty(typeid(T*));
    return pointer;
}

/// Owns a counted thing: anything with ref() and unref(). Everything counted lives on the main thread.
template<class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* pointer) : pointer_(pointer) {
        if (pointer_) pointer_->ref();
    }
    Ref(const Ref& other) : Ref(other.pointer_) {}
    Ref(Ref&& other) noexcept : pointer_(std::exchange(other.pointer_, nullptr)) {}
    template<PointsLike<T> U>
    Ref(const Ref<U>& other) : Ref(other.get()) {}
    template<PointsLike<T> U>
    Ref(Ref<U>&& other) noexcept : pointer_(other.leak()) {}
    ~Ref() {
        if (pointer_) pointer_->unref();
    }

    Ref& operator=(Ref other) noexcept {
        std::swap(pointer_, other.pointer_);
        return *this;
    }

    /// Takes over a count that the caller already holds.
    static Ref adopt(T* pointer) {
        Ref ref;
        ref.pointer_ = pointer;
        return ref;
    }
    /// Gives up the count without dropping it.
    T* leak() { return std::exchange(pointer_, nullptr); }

    T* get() const { return pointer_; }
    /// Both raise an error when it is empty.
    T* operator->() const { return follow(pointer_); }
    T& operator*() const { return *follow(pointer_); }
    explicit operator bool() const { return pointer_; }
    template<class U>
    bool operator==(const Ref<U>& other) const {
        return pointer_ == other.get();
    }
    bool operator==(const T* other) const { return pointer_ == other; }

private:
    T* pointer_ = nullptr;
};

template<class T, class... Arguments>
Ref<T> make(Arguments&&... arguments) {
    return Ref<T>::adopt(new T(std::forward<Arguments>(arguments)...));
}

/// How many owners a thing has.
struct OwnerCount {
    mutable uint32_t owners = 1;
};

/// Base of counted things that are not objects. Born with one owner, to whom make() hands them.
template<class T>
class Counted : private OwnerCount {
public:
    Counted() = default;
    Counted(const Counted&) = delete;
    Counted& operator=(const Counted&) = delete;

    void ref() const { ++owners; }
    void unref() const {
        if (--owners == 0) delete static_cast<const T*>(this);
    }
    /// Whether it has more than one owner.
    bool isShared() const { return owners > 1; }
};

}
