/*
 * Implements classes as objects with a member table and a link to their base. Looking up a member
 * or property starts at the class and climbs `super`, while constructor hooks and property
 * listings run from the root down. The constructor and `setSuper` both link the base through
 * `derive`, which bounds the length of the chain that the recursive methods walk. `get` and `set`
 * answer a few special names from fields of their own and leave the rest to the member table.
 */
#include "value/class.h"

#include "value/allowance.h"
#include "value/error.h"

#include <algorithm>

namespace quest {

namespace {

/// A class without what sits on the class object itself, such as `New`.
class MemberView : public Object {
public:
    MemberView(Class& type, Ref<Table> own) : of_(&type), own_(std::move(own)) {}

    // Inherited members are found too while the class exists; after that only its own table is
    // left.
    Value get(const Value& key) const override { return of_ ? of_->member(key) : own_->get(key); }
    // Goes past `Class::set`, so `New` or `super` written here becomes a plain member.
    void set(const Value& key, Value value) override { own_->set(key, std::move(value)); }
    void each(const std::function<void(const Value& key, const Value& value)>& visit) const override {
        for (auto [key, value] : *own_) visit(key, value);
    }

private:
    // The class owns this view through `member_view_`; a Ref back would keep both alive for good.
    Handle<Class> of_;
    Ref<Table> own_;
};

}

Class::Class(Ref<Class> base) {
    Allowance::spend(sizeof(Class) + sizeof(Table));
    derive(std::move(base));
}

// Each class above learns how long a chain now hangs below it. If two generations derive from this
// class, its new base counts at least 3 and the next one 4. The counts are only ever raised.
void Class::derive(Ref<Class> base) {
    int generations = generations_below_;
    for (Class* above = base.get(); above; above = above->super.get()) {
        if (++generations > MOST_BASES)
            error("a class can't have more than " + std::to_string(MOST_BASES) + " bases");
        above->generations_below_ = std::max(above->generations_below_, generations);
    }
    // Linked last, so that a chain that is too long leaves the old base in place.
    super = std::move(base);
}

const Class* Class::native() const {
    return construct ? this : super ? super->native() : nullptr;
}

Ref<Object> Class::New(Args arguments) {
    const Class* maker = native();
    Ref<Object> object = maker ? maker->construct(arguments) : make<Object>();
    // The type is this class, not the maker, and it is set before the first hook runs.
    object->setType(this, registered);
    initialise(*object, arguments);
    return object;
}

void Class::initialise(Object& object, Args arguments) {
    if (super) super->initialise(object, arguments);
    if (!init_) return;
    // A hook gets the object first and then the arguments of `New`, the same ones for each class
    // of the chain.
    std::vector<Value> all = {Value(&object)};
    all.insert(all.end(), arguments.begin(), arguments.end());
    init_.call(Args(all.data(), all.size()));
}

void Class::DeleteMe(Object& object) {
    // A hook may drop the last other reference, and the loop still needs the object.
    const Ref<Object> keep = &object;
    for (Ref<Class> type = object.type(); type; type = type->super)
        if (type->delete_) type->delete_(&object);
}

Value Class::member(const Value& key) const {
    const Value& own = members_->get(key);
    if (!own.isNothing() || !super) return own;
    // A dropped base ends the climb, so the classes above it are not asked either.
    return super->registered ? super->member(key) : Value(make<Table>());
}

Object& Class::members() {
    if (!member_view_) member_view_ = make<MemberView>(*this, members_);
    return *member_view_;
}

void Class::clear() {
    // Emptied and not replaced, because the member view shares this table.
    members_->clear();
    properties_.clear();
    property_places_.clear();
    init_ = delete_ = new_ = Value();
}

const Property* Class::property(const Value& key) const {
    const auto place = property_places_.find(key);
    // The pointer holds until a property is added to that class or the class is cleared.
    if (place != property_places_.end()) return &properties_[place->second].second;
    return super ? super->property(key) : nullptr;
}

void Class::addProperty(const Value& key, Property property) {
    // A property that is added again replaces the old one but keeps its place in the order.
    const auto [place, isNew] = property_places_.try_emplace(key, properties_.size());
    if (isNew) return void(properties_.emplace_back(key, std::move(property)));
    properties_[place->second].second = std::move(property);
}

void Class::eachProperty(const std::function<void(const Value& key, const Property& property)>& visit) const {
    // A property that a derived class redefines is visited twice, the base's version first.
    if (super) super->eachProperty(visit);
    for (const auto& [name, property] : properties_) visit(name, property);
}

bool Class::is(const Class& other) const {
    return this == &other || (super && super->is(other));
}

Value Class::get(const Value& key) const {
    const std::string_view name = key.text();
    if (name == "__init") return init_;
    if (name == "__delete") return delete_;
    if (name == "super") return super;
    if (name == "New") {
        if (new_) return new_;
        // The function holds the class, so it can still make instances after others have let go of
        // it.
        return make<Function>([type = Ref<Class>(const_cast<Class*>(this))](Args arguments) {
            return Value(type->New(arguments));
        });
    }
    return member(key);
}

void Class::set(const Value& key, Value value) {
    if (key.text() == "__init") return void(init_ = std::move(value));
    if (key.text() == "__delete") return void(delete_ = std::move(value));
    if (key.text() == "New") return void(new_ = std::move(value));
    if (key.text() == "super") return setSuper(value);
    members_->set(key, std::move(value));
}

void Class::setSuper(const Value& base) {
    Class* type = base.object<Class>();
    if (!type && !base.isNothing()) error("super must be a class");
    // `is` also counts the class itself. A loop in the chain would keep climbs such as `native`
    // from ending.
    if (type && type->is(*this)) error("a class can't derive from itself");
    // The instances that there are stay the C++ objects that they were made as.
    if ((type ? type->native() : nullptr) != native())
        error("a class can't change the C++ class that it stands on");
    derive(type);
}

void Class::each(const std::function<void(const Value& key, const Value& value)>& visit) const {
    for (auto [key, value] : *members_) visit(key, value);
}

}
