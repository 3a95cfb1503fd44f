#pragma once

#include "value/allowance.h"
#include "value/error.h"
#include "value/table.h"

#include <limits>
#include <type_traits>

namespace quest {

/// Turns a C++ type into a Value and back. Rooms add their own types by specialising it.
template<class T>
struct Convert;

template<class T>
Value toValue(const T& value) {
    return Convert<std::remove_cvref_t<T>>::toValue(value);
}
template<class T>
T fromValue(const Value& value) {
    return Convert<std::remove_cvref_t<T>>::fromValue(value);
}

/// A settings struct lists its members once, in the order in which a call by name gives them:
///     template<class Visit> void members(Visit&& visit) { visit("label", label); visit("size", size); }
template<class T>
concept Settings = requires(T settings) {
    settings.members([](std::string_view, auto&) {});
};

/// Raises an error that says what was expected, and for which argument of a call.
[[noreturn]] void wrongType(std::string_view expected, const Value& value);

namespace detail {

/// Tells wrongType which argument of a call is being converted.
struct ArgumentMark {
    explicit ArgumentMark(size_t index) : outer(std::exchange(current, index + 1)) {}
    ~ArgumentMark() { current = outer; }

    static inline size_t current = 0;
    const size_t outer;
};

}

template<>
struct Convert<Value> {
    static Value toValue(const Value& value) { return value; }
    static Value fromValue(const Value& value) { return value; }
};

template<>
struct Convert<bool> {
    static Value toValue(bool value) { return value; }
    static bool fromValue(const Value& value) { return static_cast<bool>(value); }
};

template<Arithmetic T>
struct Convert<T> {
    static Value toValue(T value) { return value; }
    static T fromValue(const Value& value) {
        if (!value.isNumber()) wrongType("number", value);
        if constexpr (std::integral<T>) {
            const int64_t whole = value.integer();
            if (std::in_range<T>(whole)) return static_cast<T>(whole);
            return whole < 0 ? std::numeric_limits<T>::min() : std::numeric_limits<T>::max();
        } else {
            return static_cast<T>(value.number());
        }
    }
};

template<Enumeration T>
struct Convert<T> {
    static Value toValue(T value) { return static_cast<std::underlying_type_t<T>>(value); }
    static T fromValue(const Value& value) {
        static_assert(
            requires { T{0}; }, "any number may come, so the enumeration has to name its underlying type");
        return static_cast<T>(quest::fromValue<std::underlying_type_t<T>>(value));
    }
};

/// A view from a Value is valid as long as that Value.
template<>
struct Convert<std::string_view> {
    static Value toValue(std::string_view value) { return value; }
    static std::string_view fromValue(const Value& value) {
        if (!value.isText()) wrongType("text", value);
        return value.text();
    }
};

/// A number reads as it prints.
template<>
struct Convert<std::string> {
    static Value toValue(const std::string& value) { return value; }
    static std::string fromValue(const Value& value) {
        Allowance::spend(value.text().size());
        return value.isNumber() ? toText(value) : std::string(Convert<std::string_view>::fromValue(value));
    }
};

template<class T>
struct Convert<std::optional<T>> {
    static Value toValue(const std::optional<T>& value) { return value ? quest::toValue(*value) : Value(); }
    static std::optional<T> fromValue(const Value& value) {
        if (value.isNothing()) return std::nullopt;
        return quest::fromValue<T>(value);
    }
};

template<>
struct Convert<Ref<Table>> {
    static Value toValue(const Ref<Table>& value) { return value; }
    static Ref<Table> fromValue(const Value& value) {
        if (!value.isNothing() && !value.table()) wrongType("table", value);
        return value.table();
    }
};

/// Nothing reads as null; an object of another class is an error.
template<std::derived_from<Object> T>
struct Convert<T*> {
    static Value toValue(T* value) { return static_cast<Object*>(value); }
    static T* fromValue(const Value& value) {
        T* object = value.object<T>();
        if (!object && !value.isNothing()) wrongType("object of another class", value);
        return object;
    }
};

template<std::derived_from<Object> T>
struct Convert<T> {
    static Value toValue(const T& value) { return const_cast<T*>(&value); }
};

template<std::derived_from<Object> T>
struct Convert<Ref<T>> {
    static Value toValue(const Ref<T>& value) { return value; }
    static Ref<T> fromValue(const Value& value) { return Convert<T*>::fromValue(value); }
};

template<std::derived_from<Object> T>
struct Convert<Handle<T>> {
    static Value toValue(const Handle<T>& value) { return value; }
    static Handle<T> fromValue(const Value& value) { return Convert<T*>::fromValue(value); }
};

template<class T>
struct Convert<std::vector<T>> {
    static Value toValue(const std::vector<T>& items) {
        auto list = make<Table>();
        for (const T& item : items) list->append(quest::toValue(item));
        return list;
    }
    static std::vector<T> fromValue(const Value& value) {
        std::vector<T> items;
        if (value.isNothing()) return items;
        if (!value.table()) wrongType("list", value);
        const size_t length = value.table()->length();
        Allowance::spend(length * sizeof(T));
        for (size_t position = 1; position <= length; ++position)
            items.push_back(quest::fromValue<T>(value.table()->get(position)));
        return items;
    }
};

template<Settings T>
struct Convert<T> {
    static Value toValue(const T& settings) {
        auto record = make<Table>();
        const_cast<T&>(settings).members(
            [&](std::string_view name, auto& member) { record->set(name, quest::toValue(member)); });
        return record;
    }
    static T fromValue(const Value& value) {
        T settings;
        if (value.isNothing()) return settings;
        if (!value.table()) wrongType("table", value);
        settings.members([&](std::string_view name, auto& member) { assign(member, value[name]); });
        return settings;
    }
    /// From the arguments of a call, beginning at that index.
    static T fromPositions(Args arguments, size_t index = 0) {
        if (arguments[index].table()) return fromValue(arguments[index]);
        T settings;
        settings.members([&](std::string_view, auto& member) {
            const detail::ArgumentMark mark(index);
            assign(member, arguments[index++]);
        });
        return settings;
    }

private:
    template<class Member>
    static void assign(Member& member, const Value& value) {
        if (!value.isNothing()) member = quest::fromValue<Member>(value);
    }
};

/// What a parameter of type T gets from the arguments of a call by name.
template<class T>
decltype(auto) argument(Args arguments, size_t index) {
    using Plain = std::remove_cvref_t<T>;
    const detail::ArgumentMark mark(index);
    if constexpr (std::same_as<Plain, Args>) {
        return arguments.from(index);
    } else if constexpr (Settings<Plain>) {
        return Convert<Plain>::fromPositions(arguments, index);
    } else if constexpr (std::derived_from<Plain, Object>) {
        Plain* object = arguments[index].object<Plain>();
        if (!object) wrongType("object of another class", arguments[index]);
        return static_cast<Plain&>(*object);
    } else if constexpr (std::same_as<Plain, Value>) {
        return static_cast<const Value&>(arguments[index]);
    } else if constexpr (std::same_as<Plain, std::string_view>) {
        return fromValue<std::string>(arguments[index]); // a number has no text that could be viewed
    } else if constexpr (std::same_as<Plain, std::optional<std::string_view>>) {
        return fromValue<std::optional<std::string>>(arguments[index]);
    } else {
        return fromValue<Plain>(arguments[index]);
    }
}

namespace detail {

template<class Result, class... Parameters>
struct Signature {
    /// Calls by name are many, so each adds as little code as it can.
    template<class Body>
    static Ref<Function> makeFunction(Body body) {
        return make<Function>(std::function<Value(Args)>([body = std::move(body)](Args arguments) mutable {
            return call(body, arguments, std::index_sequence_for<Parameters...>());
        }));
    }

    template<class Body, size_t... Index>
    static Value call(Body& body, Args arguments, std::index_sequence<Index...>) {
        if constexpr (std::is_void_v<Result>) {
            std::invoke(body, argument<Parameters>(arguments, Index)...);
            return {};
        } else {
            return toValue(std::invoke(body, argument<Parameters>(arguments, Index)...));
        }
    }
};

template<class T, class Result, class... Parameters>
Signature<Result, Parameters...> signatureOfCall(Result (T::*)(Parameters...));
template<class T, class Result, class... Parameters>
Signature<Result, Parameters...> signatureOfCall(Result (T::*)(Parameters...) const);

}

/// Makes any C++ callable callable by name; a method takes its object as first argument.
template<class T, class Result, class... Parameters>
Ref<Function> makeFunction(Result (T::*method)(Parameters...)) {
    return detail::Signature<Result, T&, Parameters...>::makeFunction(method);
}
template<class T, class Result, class... Parameters>
Ref<Function> makeFunction(Result (T::*method)(Parameters...) const) {
    return detail::Signature<Result, T&, Parameters...>::makeFunction(method);
}
template<class Result, class... Parameters>
Ref<Function> makeFunction(Result (*function)(Parameters...)) {
    return detail::Signature<Result, Parameters...>::makeFunction(function);
}
template<class Result, class... Parameters>
Ref<Function> makeFunction(std::function<Result(Parameters...)> body) {
    return body ? detail::Signature<Result, Parameters...>::makeFunction(std::move(body)) : nullptr;
}
template<class Body>
Ref<Function> makeFunction(Body body) {
    return decltype(detail::signatureOfCall(&Body::operator()))::makeFunction(std::move(body));
}

template<class Result, class... Parameters>
struct Convert<std::function<Result(Parameters...)>> {
    static Value toValue(const std::function<Result(Parameters...)>& value) { return makeFunction(value); }
    static std::function<Result(Parameters...)> fromValue(const Value& value) {
        if (value.isNothing()) return nullptr;
        if (!value.function()) wrongType("function", value);
        return [value](Parameters... parameters) -> Result {
            if constexpr (std::is_void_v<Result>)
                value(quest::toValue(parameters)...);
            else
                return quest::fromValue<Result>(value(quest::toValue(parameters)...));
        };
    }
};

/// A function that takes whatever it is given.
template<class Result>
struct Convert<std::function<Result(Args)>> {
    static Value toValue(const std::function<Result(Args)>& value) { return makeFunction(value); }
    static std::function<Result(Args)> fromValue(const Value& value) {
        if (value.isNothing()) return nullptr;
        if (!value.function()) wrongType("function", value);
        return [value](Args arguments) -> Result {
            if constexpr (std::is_void_v<Result>)
                value.call(arguments);
            else
                return quest::fromValue<Result>(value.call(arguments));
        };
    }
};

}
