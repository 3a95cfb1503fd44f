#pragma once

#include "core/names.h"

namespace quest {

/// What a class may do at a given moment. C++ code sets it; a class that was made while the program runs has
/// a method of that name instead.
template<class... Parameters>
using Hook = std::function<void(Parameters...)>;

namespace detail {

inline void addTo(std::vector<Value>& all, Args arguments) {
    all.insert(all.end(), arguments.begin(), arguments.end());
}
template<class T>
void addTo(std::vector<Value>& all, const T& argument) {
    all.push_back(toValue(argument));
}

}

/// Calls something by name; a method gets its object as first argument.
template<class... Arguments>
void callMethod(const Value& method, Object& object, const Arguments&... arguments) {
    const Ref<Object> keep = &object;
    std::vector<Value> all = {&object};
    (detail::addTo(all, arguments), ...);
    method.call(Args(all.data(), all.size()));
}

/// Runs a hook of the object, and answers whether there is one.
template<class... Parameters, class... Arguments>
bool runHook(Object& object, const Hook<Parameters...>& hook, std::string_view name,
             const Arguments&... arguments) {
    if (hook) {
        const auto running = hook; // a copy, since it may end the object
        running(arguments...);
        return true;
    }
    const Value method = object.get(name);
    if (method.function()) callMethod(method, object, arguments...);
    return method.function();
}

/// Lets a hook be called and assigned by name.
template<class T, class Owner, class... Parameters>
void publishHook(Publishing<T>& type, std::string_view name, Hook<Parameters...> Owner::*hook) {
    const auto read = [hook](T& object) {
        if (!(object.*hook)) return Value();
        return Value(makeFunction(std::function([hook](T& object, Parameters... parameters) {
            if (object.*hook) (object.*hook)(parameters...);
        })));
    };
    const auto write = [hook](T& object, const Value& method) {
        object.*hook = nullptr;
        if (method.isNothing()) return;
        object.*hook = [method, self = Handle<T>(&object)](Parameters... parameters) {
            if (self) callMethod(method, *self, parameters...);
        };
    };
    type.property(name, read, write);
}

}
