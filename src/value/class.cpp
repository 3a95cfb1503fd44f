#include "value/class.h"

namespace quest {

Ref<Object> Class::New(Args arguments) {
    const Class* native = this;
    while (native && !native->construct) native = native->super.get();
    Ref<Object> object = native ? native->construct(arguments) : make<Object>();
    object->setType(this);
    initialise(*object, arguments);
    object->set("DeleteMe", make<Function>([](Args self) {
        if (Object* object = self[0].object()) DeleteMe(*object);
        return Value();
    }));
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
    if (!registered) return make<Table>();
    const Value& own = members_->get(key);
    if (!own.isNothing()) return own;
    return super ? super->member(key) : Value();
}

const Property* Class::property(const Value& key) const {
    for (const auto& [name, property] : properties_)
        if (name == key) return &property;
    return super ? super->property(key) : nullptr;
}

void Class::addProperty(const Value& key, Property property) {
    for (auto& [name, known] : properties_)
        if (name == key) return void(known = std::move(property));
    properties_.emplace_back(key, std::move(property));
}

void Class::eachProperty(const std::function<void(const Value& key, const Property& property)>& visit) const {
    if (super) super->eachProperty(visit);
    for (const auto& [name, property] : properties_) visit(name, property);
}

bool Class::is(const Class& other) const { return this == &other || (super && super->is(other)); }

Value Class::get(const Value& key) const {
    if (key == Value("__init")) return init_;
    if (key == Value("__delete")) return delete_;
    if (key == Value("super")) return super;
    if (key == Value("New")) {
        return make<Function>([type = Ref<Class>(const_cast<Class*>(this))](Args arguments) {
            return Value(type->New(arguments));
        });
    }
    return member(key);
}

void Class::set(const Value& key, Value value) {
    if (key == Value("__init")) return void(init_ = std::move(value));
    if (key == Value("__delete")) return void(delete_ = std::move(value));
    members_->set(key, std::move(value));
}

void Class::each(const std::function<void(const Value& key, const Value& value)>& visit) const {
    for (auto [key, value] : *members_) visit(key, value);
}

}
