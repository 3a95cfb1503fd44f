#pragma once

#include "core/game.h"

#include <variant>

namespace quest {

template<class Signature>
class Operation;

/// Something that the feature layer or the phone's native side does. Whoever supplies it assigns a function;
/// until then a call does nothing and answers as an absent feature does.
template<class Result, class... Parameters>
class Operation<Result(Parameters...)> {
public:
    using Body = std::function<Result(Parameters...)>;
    using Answer = std::conditional_t<std::is_void_v<Result>, std::monostate, Result>;

    explicit Operation(Answer absent = {}) : absent_(std::move(absent)) {}
    Operation& operator=(Body body) {
        body_ = std::move(body);
        return *this;
    }

    /// Whether it is supplied.
    explicit operator bool() const { return static_cast<bool>(body_); }
    Result operator()(Parameters... parameters) const {
        if (body_) return body_(std::forward<Parameters>(parameters)...);
        if constexpr (!std::is_void_v<Result>) return absent_;
    }

private:
    Body body_;
    Answer absent_;
};

/// By name, an operation that is not supplied reads as nothing.
template<class Result, class... Parameters>
struct Convert<Operation<Result(Parameters...)>> {
    using Body = std::function<Result(Parameters...)>;

    static Value toValue(const Operation<Result(Parameters...)>& operation) {
        return operation ? quest::toValue(Body(operation)) : Value();
    }
    static Operation<Result(Parameters...)> fromValue(const Value& value) {
        Operation<Result(Parameters...)> operation;
        operation = quest::fromValue<Body>(value);
        return operation;
    }
};

/// How an operation of one signature is called and supplied by name. All operations of that signature share
/// it, since there are very many of them.
struct OperationAccess {
    Value (*call)(void* operation, Args arguments);
    void (*supply)(void* operation, const Value& method, const Handle<Object>& service);
};

template<class Result, class... Parameters>
OperationAccess accessTo(const Operation<Result(Parameters...)>*) {
    using Known = Operation<Result(Parameters...)>;
    return {.call =
                [](void* operation, Args arguments) {
                    return detail::Signature<Result, Parameters...>::call(
                        *static_cast<Known*>(operation), arguments, std::index_sequence_for<Parameters...>());
                },
            .supply =
                [](void* operation, const Value& method, const Handle<Object>& service) {
                    Known& supplied = *static_cast<Known*>(operation);
                    if (method.isNothing()) return void(supplied = nullptr);
                    supplied = [method, service](Parameters... parameters) -> Result {
                        const Value result = method(service, toValue(parameters)...);
                        if constexpr (!std::is_void_v<Result>) return fromValue<Result>(result);
                    };
                }};
}

/// Publishes an operation, which `find` finds in its service.
void addOperation(Class& type, std::string_view name, std::function<void*(Object& service)> find,
                  const OperationAccess& access);

/// Lists what a service offers by name. Its operations take the service as first argument, as methods do.
template<class T>
class PublishingService : public Publishing<T> {
public:
    explicit PublishingService(Publishing<T> type) : Publishing<T>(std::move(type)) {}

    template<class Owner, class Signature>
    PublishingService& operation(std::string_view name, Operation<Signature> Owner::*operation) {
        const auto find = [operation](Object& service) -> void* {
            T* known = dynamic_cast<T*>(&service);
            return known ? &(known->*operation) : nullptr;
        };
        addOperation(this->type(), name, find, accessTo(static_cast<Operation<Signature>*>(nullptr)));
        return *this;
    }
};

}
