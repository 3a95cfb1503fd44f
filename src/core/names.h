#pragma once

#include "core/convert.h"
#include "value/class.h"

#include <typeindex>
#include <unordered_map>

namespace quest {

template<class T>
class Publishing;

/// Entries by name; one that is missing may define itself when it is first read.
class LazyTable : public Object {
public:
    Value get(const Value& name) const override;
    Value get(const char* name) const { return getNamed(name); }
    Value getNamed(std::string_view name) const override;
    void set(const Value& name, Value value) override;
    void each(const std::function<void(const Value& name, const Value& value)>& visit) const override;

    /// The entry as it stands, without defining it.
    const Value& defined(const Value& name) const { return entries_->get(name); }
    void clear() { entries_->clear(); }

    /// Defines entries when they are first read; the module system fills it.
    std::function<Value(const Value& name)> resolve;

private:
    Ref<Table> entries_ = make<Table>();
};

/// The global table: everything that is found by name while the program runs. What C++ publishes here is
/// the thing itself, never a copy.
class Names : public LazyTable {
public:
    Names();

    using LazyTable::get;
    Value get(const Value& name) const override;
    Value getNamed(std::string_view name) const override;
    void set(const Value& name, Value value) override;
    void each(const std::function<void(const Value& name, const Value& value)>& visit) const override;

    /// A function, called with its arguments converted.
    template<class Body>
    void function(std::string_view name, Body body) {
        set(name, makeFunction(std::move(body)));
    }
    /// A variable that C++ and the table share; it must live as long as the table.
    template<class T>
    void variable(std::string_view name, T& variable);
    /// A name whose value is asked for at each reading, such as a singleton.
    void computed(std::string_view name, std::function<Value()> read);
    /// A C++ class: list its members on the result, a line each. Names its nearest published base.
    template<class T, class Base = Object>
    Publishing<T> type(std::string_view name);
    /// A C++ class of which there is one a game: the name stands for that one, which `getInstance` returns.
    template<class T, class Base = Object>
    Publishing<T> singleton(std::string_view name);

    /// The published class of an object, by its C++ type or its nearest published base.
    Class* typeOf(const Object& object) const;

    /// Drops everything, members of classes included, so that nothing keeps itself alive.
    void clear();

    /// Every class that was published or made while the program runs.
    std::vector<Ref<Class>> classes;

private:
    using Matches = bool (*)(const Object&);
    struct Published {
        Ref<Class> type;
        Matches matches;
    };
    template<class T, class Base>
    Ref<Class> publish(std::string_view name) {
        return publish(name, typeid(T), typeid(Base),
                       [](const Object& object) { return dynamic_cast<const T*>(&object) != nullptr; });
    }
    Ref<Class> publish(std::string_view name, std::type_index type, std::type_index base, Matches matches);
    void share(std::string_view name, Property property);

    std::unordered_map<Value, Property> shared_;
    Ref<Function> shared_mark_; // stands in the place of a shared name, so that it keeps its order
    std::unordered_map<std::type_index, Published> types_;
    mutable std::unordered_map<std::type_index, Class*> found_;
};

void addMethod(Class& type, std::string_view name, Ref<Function> method);

/// Assigns by name what C++ reads too. C++ counts on its tables being there, so nothing only empties one.
template<class T>
void assignShared(T& variable, const Value& value) {
    variable = fromValue<T>(value);
    if constexpr (std::same_as<T, Ref<Table>>)
        if (!variable) variable = make<Table>();
}

/// Lists what a C++ class offers by name.
template<class T>
class Publishing {
public:
    explicit Publishing(Ref<Class> type) : type_(std::move(type)) {}

    /// `DeleteMe` becomes the destructor hook, so that it also runs for classes made on top of this one.
    template<class Body>
    Publishing& method(std::string_view name, Body body) {
        addMethod(*type_, name, makeFunction(std::move(body)));
        return *this;
    }
    /// A member variable, hooks included.
    template<class Owner, class Field>
    Publishing& field(std::string_view name, Field Owner::*field) {
        Property property;
        property.read = [field](Object& object) { return toValue(static_cast<T&>(object).*field); };
        property.write = [field](Object& object, const Value& value) {
            assignShared(static_cast<T&>(object).*field, value);
        };
        type_->addProperty(name, std::move(property));
        return *this;
    }
    /// What `read` answers, a method or a function of the object; `write` makes it assignable.
    template<class Read>
    Publishing& property(std::string_view name, Read read) {
        Property property;
        property.read = [read](Object& object) {
            return toValue(std::invoke(read, static_cast<T&>(object)));
        };
        type_->addProperty(name, std::move(property));
        return *this;
    }
    template<class Read, class Write>
    Publishing& property(std::string_view name, Read read, Write write) {
        Property property;
        property.read = [read](Object& object) {
            return toValue(std::invoke(read, static_cast<T&>(object)));
        };
        property.write = [write](Object& object, const Value& value) {
            using Field = std::remove_cvref_t<std::invoke_result_t<Read, T&>>;
            std::invoke(write, static_cast<T&>(object), fromValue<Field>(value));
        };
        type_->addProperty(name, std::move(property));
        return *this;
    }
    /// A value that belongs to the class.
    Publishing& value(std::string_view name, Value value) {
        type_->set(name, std::move(value));
        return *this;
    }
    /// Lets `New` make instances; the parameters are those of the C++ constructor.
    template<class... Parameters>
    Publishing& constructor() {
        type_->construct = [](Args arguments) {
            const auto construct = [&]<size_t... Index>(std::index_sequence<Index...>)->Ref<Object> {
                return make<T>(argument<Parameters>(arguments, Index)...);
            };
            return construct(std::index_sequence_for<Parameters...>());
        };
        return *this;
    }

protected:
    Class& type() const { return *type_; }

private:
    Ref<Class> type_;
};

template<class T>
void Names::variable(std::string_view name, T& variable) {
    share(name, {[&variable](Object&) { return toValue(variable); },
                 [&variable](Object&, const Value& value) { assignShared(variable, value); }});
}

template<class T, class Base>
Publishing<T> Names::type(std::string_view name) {
    const Ref<Class> type = publish<T, Base>(name);
    set(name, type);
    return Publishing<T>(type);
}

}
