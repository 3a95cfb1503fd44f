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

/// Lists what a service offers by name. Its operations take the service as first argument, as methods do.
template<class T>
class PublishingService : public Publishing<T> {
public:
    explicit PublishingService(Publishing<T> type) : Publishing<T>(std::move(type)) {}

    template<class Owner, class Result, class... Parameters>
    PublishingService& operation(std::string_view name, Operation<Result(Parameters...)> Owner::*operation) {
        this->property(
            name,
            [operation](T&) {
                return Value(makeFunction(std::function([operation](T& service, Parameters... parameters) {
                    return (service.*operation)(std::forward<Parameters>(parameters)...);
                })));
            },
            [operation](T& service, const Value& body) {
                service.*operation = supplied<Result, Parameters...>(service, body);
            });
        return *this;
    }

private:
    template<class Result, class... Parameters>
    static std::function<Result(Parameters...)> supplied(T& service, const Value& body) {
        if (body.isNothing()) return nullptr;
        const auto method = quest::fromValue<std::function<Result(Value, Parameters...)>>(body);
        return [method, self = Handle<T>(&service)](Parameters... parameters) {
            return method(self, std::forward<Parameters>(parameters)...);
        };
    }
};

}
