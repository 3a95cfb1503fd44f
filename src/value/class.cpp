#include "value/class.h"

namespace quest {

Ref<Object> Class::New(Args arguments) {
    const Class* native = this;
    while (native && !native->construct) native = native->super.get();
    Ref<Object> object = native ? native->construct(arguments) : make<Object>();
    object->setType(this, registered);
    initialise(*object, arguments);
    return object;
}

void Class::initialise(Object& object, Args arguments) {
    if (super) super->initialise(object, arguments);
    if (!init_) return;
    std::vector<Value> all = {Value(&object)};
    all.insert(all.end(), arguments.begin(), arguments.end());
    init_.call(Args(all.data(), all.size()));
}

void Class::DeleteMe(Object& object) {
    const Ref<Object> keep = &object;
    for (Ref<Class> type = object.type(); type; type = type->super)
        if (type->delete_) type->delete_(&object);
}

Value Class::member(const Value& key) const {
    const Value& own = members_->get(key);
    if (!own.isNothing() || !super) return own;
    return super->registered ? super->member(key) : Value(make<Table>());
}

void Class::clear() {
    members_->clear();
    properties_.clear();
    property_places_.clear();
    init_ = delete_ = Value();
}

const Property* Class::property(const Value& key) const {
    const auto place = property_places_.find(key);
    if (place != property_places_.end()) return &properties_[place->second].second;
    return super ? super->property(key) : nullptr;
}

void Class::addProperty(const Value& key, Property property) {
    const auto [place, isNew] = property_places_.try_emplace(key, properties_.size());
    if (isNew) return void(properties_.emplace_back(key, std::move(property)));
    properties_[place->second].second = std::move(property);
}

void Class::eachProperty(const std::function<void(const Value& key, const Property& property)>& visit) const {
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
        return make<Function>([type = Ref<Class>(const_cast<Class*>(this))](Args arguments) {
            return Value(type->New(arguments));
        });
    }
    return member(key);
}

void Class::set(const Value& key, Value value) {
    if (key.text() == "__init") return void(init_ = std::move(value));
    if (key.text() == "__delete") return void(delete_ = std::move(value));
    members_->set(key, std::move(value));
}

void Class::each(const std::function<void(const Value& key, const Value& value)>& visit) const {
    for (auto [key, value] : *members_) visit(key, value);
}

}
