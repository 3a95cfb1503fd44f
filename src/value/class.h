#pragma once

#include "value/table.h"

#include <unordered_map>

namespace quest {

/// A member variable of a C++ class that can also be read and written by name.
struct Property {
    std::function<Value(Object&)> read;
    std::function<void(Object&, const Value&)> write; // empty: read only
};

/// A class: made by BaseClass while the program runs, or published by C++ code. Its members are the
/// methods and values that every instance and every derived class sees until it has its own.
class Class : public Object {
public:
    /// Members are looked up call by call, so a class can have only so many bases above it.
    static constexpr int MOST_BASES = 100;

    explicit Class(Ref<Class> super = nullptr);

    Ref<Class> super;
    /// Makes the C++ part of an instance; empty for a class without one.
    std::function<Ref<Object>(Args)> construct;

    /// Makes the C++ object, then runs every constructor hook from the root down to this class.
    Ref<Object> New(Args arguments);
    /// Runs every destructor hook of the object's class chain, the most derived first.
    static void DeleteMe(Object& object);

    /// A member of this class or of the nearest base that has it; a base that the registry has dropped
    /// answers with an empty table.
    Value member(const Value& key) const;
    /// Lists the members that were assigned on this class itself; those of its bases can be read through it.
    Object& members();
    void clear();

    const Property* property(const Value& key) const;
    void addProperty(const Value& key, Property property);
    void eachProperty(const std::function<void(const Value& key, const Property& property)>& visit) const;

    /// Whether the class is the other one or derives from it.
    bool is(const Class& other) const;

    Value get(const Value& key) const override;
    void set(const Value& key, Value value) override;
    void each(const std::function<void(const Value& key, const Value& value)>& visit) const override;

    /// Whether the registry still holds the class; instances made later do not see its members.
    bool registered = true;

private:
    /// The nearest C++ class, which may be this one.
    const Class* native() const;
    void setSuper(const Value& base);
    void derive(Ref<Class> base);
    void initialise(Object& object, Args arguments);

    Ref<Table> members_ = make<Table>();
    std::vector<std::pair<Value, Property>> properties_;
    std::unordered_map<Value, size_t> property_places_;
    int generations_below_ = 0; // the most that have derived from it, one from the other
    Value init_;
    Value delete_;
    Value new_; // assigned in the place of the usual one
    Ref<Object> member_view_;
};

}
