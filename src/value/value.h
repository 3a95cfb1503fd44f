#pragma once

#include "value/object.h"

#include <concepts>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace quest {

class Args;
class Function;
class Table;

/// An immutable text, shared by the values that hold it.
class Text : public Counted<Text> {
public:
    static Ref<Text> make(std::string_view text);

    std::string_view view() const { return {characters(), size_}; }
    size_t hash() const;

    static void operator delete(void* memory) { ::operator delete(memory); }

private:
    explicit Text(std::string_view text);
    const char* characters() const { return reinterpret_cast<const char*>(this + 1); }

    uint32_t size_;
    mutable uint32_t hash_ = 0;
};

/// Anything that design data, messages, settings and the global table hold. Cheap to copy.
/// Only nothing and false count as false; 0 and the empty text count as true.
class Value {
public:
    enum class Type : uint8_t { NOTHING, BOOLEAN, NUMBER, TEXT, TABLE, FUNCTION, OBJECT };

    Value() {}
    Value(std::nullopt_t) {}
    Value(std::nullptr_t) = delete;
    Value(bool boolean) : kind_(Kind::BOOLEAN) { payload_.boolean = boolean; }
    template<class Number> requires((std::integral<Number> || std::floating_point<Number>) && !std::same_as<Number, bool>)
    Value(Number number) : kind_(Kind::NUMBER) { payload_.number = static_cast<double>(number); }
    Value(std::string_view text);
    Value(const char* text) : Value(std::string_view(text)) {}
    Value(const std::string& text) : Value(std::string_view(text)) {}
    Value(Ref<Text> text);
    Value(Ref<Table> table);
    Value(Ref<Function> function);
    /// A node is held by handle, any other object is owned.
    Value(Object* object);
    template<std::derived_from<Object> T> Value(const Ref<T>& object) : Value(static_cast<Object*>(object.get())) {}
    template<std::derived_from<Object> T> Value(const Handle<T>& object) : Value(static_cast<Object*>(object.get())) {}
    template<class T> Value(const std::optional<T>& value) : Value(value ? Value(*value) : Value()) {}

    Value(const Value& other) : kind_(other.kind_), payload_(other.payload_) { if (kind_ >= Kind::TEXT) retain(); }
    Value(Value&& other) noexcept : kind_(std::exchange(other.kind_, Kind::NOTHING)), payload_(other.payload_) {}
    ~Value() { if (kind_ >= Kind::TEXT) release(); }
    Value& operator=(Value other) noexcept {
        std::swap(kind_, other.kind_);
        std::swap(payload_, other.payload_);
        return *this;
    }

    Type type() const;
    bool isNothing() const { return kind_ == Kind::NOTHING || (kind_ == Kind::HANDLE && !payload_.handle->object); }
    bool isNumber() const { return kind_ == Kind::NUMBER; }
    bool isText() const { return kind_ == Kind::TEXT; }
    explicit operator bool() const { return !isNothing() && !(kind_ == Kind::BOOLEAN && !payload_.boolean); }

    /// Each reads the value as one type and answers the fallback, or null, for any other type.
    bool boolean(bool fallback = false) const { return kind_ == Kind::BOOLEAN ? payload_.boolean : fallback; }
    double number(double fallback = 0) const { return kind_ == Kind::NUMBER ? payload_.number : fallback; }
    /// The number as a whole one, clamped to the range of int64_t; fractions are dropped.
    int64_t integer(int64_t fallback = 0) const;
    std::string_view text(std::string_view fallback = {}) const { return kind_ == Kind::TEXT ? payload_.text->view() : fallback; }
    Table* table() const { return kind_ == Kind::TABLE ? payload_.table : nullptr; }
    Function* function() const { return kind_ == Kind::FUNCTION ? payload_.function : nullptr; }
    Object* object() const;
    template<class T> T* object() const { return dynamic_cast<T*>(object()); }

    /// A member of a table or an object; nothing for a missing one and for any other type.
    Value operator[](const Value& key) const;
    Value operator[](std::string_view key) const;
    Value operator[](const char* key) const { return (*this)[std::string_view(key)]; }
    template<std::integral Number> Value operator[](Number key) const { return (*this)[Value(key)]; }

    /// Calls a function; anything else raises an error.
    Value call(Args arguments) const;
    template<class... Arguments> Value operator()(const Arguments&... arguments) const;

    /// Tables, functions and objects are equal only to themselves.
    bool operator==(const Value& other) const;
    size_t hash() const;

private:
    enum class Kind : uint8_t { NOTHING, BOOLEAN, NUMBER, TEXT, TABLE, FUNCTION, OBJECT, HANDLE };
    void retain() const;
    void release() const;

    Kind kind_ = Kind::NOTHING;
    union {
        bool boolean;
        double number;
        const Text* text;
        Table* table;
        Function* function;
        Object* object;
        HandleBlock* handle;
    } payload_ = {.number = 0};
};

static_assert(sizeof(Value) == 16);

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
