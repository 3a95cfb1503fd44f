#pragma once

#include "value/object.h"

#include <bit>
#include <concepts>
#include <functional>
#include <limits>
#include <new>
#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace quest {

class Args;
class Function;
class Table;

/// Spreads what tells two keys apart over all bits. A product's low bits know only the low bits that went in,
/// and whole numbers have none: fold both ways.
inline uint64_t mixBits(uint64_t bits) {
    bits = (bits ^ (bits >> 32)) * 0x9E3779B97F4A7C15ull;
    return bits ^ (bits >> 32);
}

/// An immutable text, shared by the values that hold it.
class Text : public Counted<Text> {
public:
    static Ref<Text> make(std::string_view text);

    std::string_view view() const { return {characters(), size_}; }
    bool is(std::string_view text) const;
    size_t hash() const { return hash_ ? hash_ : hash_ = hash(view()); }
    /// Never 0.
    static uint32_t hash(std::string_view text);

    static void operator delete(Text* text, std::destroying_delete_t);

private:
    explicit Text(std::string_view text);
    const char* characters() const { return reinterpret_cast<const char*>(this + 1); }

    uint32_t size_;
    mutable uint32_t hash_ = 0;
};

template<class T>
concept Enumeration = std::is_enum_v<T>;
template<class T>
concept Arithmetic = std::is_arithmetic_v<T> && !std::same_as<T, bool>;

/// Anything that design data, messages, settings and the global table hold. Cheap to copy.
/// Only nothing and false count as false; 0 and the empty text count as true.
class Value {
public:
    enum class Type : uint8_t { NOTHING, BOOLEAN, NUMBER, TEXT, TABLE, FUNCTION, OBJECT };

    Value() = default;
    Value(std::nullopt_t) {}
    Value(std::nullptr_t) = delete;
    /// Only a bool itself: pointers and enumerations would turn into one.
    template<std::same_as<bool> Boolean>
    Value(Boolean boolean) : bits_(boolean ? TRUE_BITS : FALSE_BITS) {}
    template<Enumeration Choice>
    Value(Choice value) : Value(static_cast<std::underlying_type_t<Choice>>(value)) {}
    template<Arithmetic Number>
    Value(Number number) : bits_(encode(static_cast<double>(number))) {}
    Value(std::string_view text);
    Value(const char* text) : Value(std::string_view(text)) {}
    Value(const std::string& text) : Value(std::string_view(text)) {}
    Value(Ref<Text> text);
    Value(Ref<Table> table);
    Value(Ref<Function> function);
    /// A node is held by handle, any other object is owned.
    Value(Object* object);
    template<std::derived_from<Object> T>
    Value(const Ref<T>& object) : Value(static_cast<Object*>(object.get())) {}
    template<std::derived_from<Object> T>
    Value(const Handle<T>& object) : Value(static_cast<Object*>(object.get())) {}
    template<class T>
    Value(const std::optional<T>& value) : Value(value ? Value(*value) : Value()) {}

    Value(const Value& other) : bits_(other.bits_) {
        if (isCounted()) retain();
    }
    Value(Value&& other) noexcept : bits_(std::exchange(other.bits_, 0)) {}
    ~Value() {
        if (isCounted()) release();
    }
    Value& operator=(Value other) noexcept {
        std::swap(bits_, other.bits_);
        return *this;
    }

    Type type() const;
    bool isNothing() const {
        return bits_ == 0 || (kind() == Kind::HANDLE && !pointer<HandleBlock>()->object);
    }
    bool isNumber() const { return bits_ >= LEAST_NUMBER; }
    bool isText() const { return kind() == Kind::TEXT; }
    bool isText(std::string_view text) const { return isText() && pointer<Text>()->is(text); }
    explicit operator bool() const { return !isNothing() && bits_ != FALSE_BITS; }

    /// Each reads the value as one type and answers the fallback, or null, for any other type.
    bool boolean(bool fallback = false) const {
        return kind() == Kind::BOOLEAN ? bits_ == TRUE_BITS : fallback;
    }
    double number(double fallback = 0) const {
        return isNumber() ? std::bit_cast<double>(bits_ - LEAST_NUMBER) : fallback;
    }
    /// The number as a whole one, clamped to the range of int64_t; fractions are dropped.
    int64_t integer(int64_t fallback = 0) const;
    std::string_view text(std::string_view fallback = {}) const {
        return isText() ? pointer<Text>()->view() : fallback;
    }
    Table* table() const { return kind() == Kind::TABLE ? pointer<Table>() : nullptr; }
    Function* function() const { return kind() == Kind::FUNCTION ? pointer<Function>() : nullptr; }
    Object* object() const;
    template<class T>
    T* object() const {
        return dynamic_cast<T*>(object());
    }

    /// A member of a table or an object; nothing for a missing one and for any other type.
    Value operator[](const Value& key) const;
    Value operator[](std::string_view key) const;
    Value operator[](const char* key) const { return (*this)[std::string_view(key)]; }
    template<std::integral Number>
    Value operator[](Number key) const {
        return (*this)[Value(key)];
    }

    /// Calls a function; anything else raises an error.
    Value call(Args arguments) const;
    template<class... Arguments>
    Value operator()(const Arguments&... arguments) const;

    /// Tables, functions and objects are equal only to themselves.
    bool operator==(const Value& other) const {
        if (bits_ == other.bits_) return bits_ != NOT_A_NUMBER;
        return !isNumber() && !other.isNumber() && equals(other);
    }
    size_t hash() const { return isText() ? pointer<Text>()->hash() : mixBits(bits_); }

private:
    enum class Kind : uint8_t { NOTHING, BOOLEAN, NUMBER, TEXT, TABLE, FUNCTION, OBJECT, HANDLE };

    // The eight bytes hold a pointer with the kind in its three lowest bits, which alignment leaves free, or
    // a number: its own bits plus LEAST_NUMBER, which no pointer reaches. Nothing is all zeros.
    static constexpr uint64_t LEAST_NUMBER = uint64_t(1) << 49;
    static constexpr uint64_t FALSE_BITS = static_cast<uint64_t>(Kind::BOOLEAN);
    static constexpr uint64_t TRUE_BITS = FALSE_BITS | 8;

    Value(const void* pointer, Kind kind)
        : bits_(pointer ? reinterpret_cast<uint64_t>(pointer) | static_cast<uint64_t>(kind) : 0) {}
    static constexpr uint64_t encode(double number) {
        if (number != number)
            number = std::numeric_limits<double>::quiet_NaN();       // others pass the end of the range
        return std::bit_cast<uint64_t>(number + 0.0) + LEAST_NUMBER; // makes -0 the same as 0
    }
    Kind kind() const { return isNumber() ? Kind::NUMBER : static_cast<Kind>(bits_ & 7); }
    template<class T>
    T* pointer() const {
        return reinterpret_cast<T*>(bits_ & ~uint64_t(7));
    }

    bool isCounted() const { return !isNumber() && (bits_ & 7) >= static_cast<uint64_t>(Kind::TEXT); }
    // All but objects begin with their count of owners.
    void retain() const {
        kind() == Kind::OBJECT ? pointer<Object>()->ref() : void(++pointer<OwnerCount>()->owners);
    }
    void release() const {
        if (kind() == Kind::OBJECT) return pointer<Object>()->unref();
        if (--pointer<OwnerCount>()->owners == 0) destroy();
    }
    void destroy() const;
    bool equals(const Value& other) const;

    uint64_t bits_ = 0;

    static constexpr uint64_t NOT_A_NUMBER =
        std::bit_cast<uint64_t>(std::numeric_limits<double>::quiet_NaN()) + LEAST_NUMBER;
};

static_assert(sizeof(Value) == 8 && sizeof(void*) == 8);

/// The arguments of a call, valid only while it runs. One that was not given reads as nothing.
class Args : public std::span<const Value> {
public:
    using span::span;
    Args(std::initializer_list<Value> values) : span(values.begin(), values.size()) {}

    const Value& operator[](size_t index) const;
    Args from(size_t index) const { return index < size() ? Args(subspan(index)) : Args(); }

private:
    Args(std::span<const Value> values) : span(values) {}
};

/// Something that can be called by name.
class Function : public Counted<Function> {
public:
    explicit Function(std::function<Value(Args)> body) : body_(std::move(body)) {}

    Value call(Args arguments) const { return body_(arguments); }

private:
    std::function<Value(Args)> body_;
};

template<class... Arguments>
Value Value::operator()(const Arguments&... arguments) const {
    const std::initializer_list<Value> values = {Value(arguments)...};
    return call(Args(values.begin(), values.size()));
}

std::string_view typeName(Value::Type type);

/// The value as it prints: a text as it is, a number with at most 14 significant digits and without a point
/// if it is whole, true or false; of anything else the name of its type.
std::string toText(const Value& value);

}

template<>
struct std::hash<quest::Value> {
    size_t operator()(const quest::Value& value) const { return value.hash(); }
};
