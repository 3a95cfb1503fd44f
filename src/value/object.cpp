#include "value/object.h"

#include "value/class.h"
#include "value/table.h"

namespace quest {

Object::~Object() {
    if (handle_) handle_->object = nullptr;
}

void Object::destroy() {
    if (handle_) handle_->object = nullptr;
    delete this;
}

HandleBlock& Object::handleBlock() const {
    if (!handle_) {
        handle_ = make<HandleBlock>();
        handle_->object = const_cast<Object*>(this);
    }
    return *handle_;
}

Class* Object::type() const {
    if (!type_ && find_type) type_ = find_type(*this);
    return type_.get();
}

void Object::setType(Ref<Class> type) { type_ = std::move(type); }

Value Object::get(const Value& key) const {
    Class* type = this->type();
    if (const Property* property = type ? type->property(key) : nullptr) {
        Value value = property->read(const_cast<Object&>(*this));
        if (!value.isNothing()) return value;
    }
    if (fields_) {
        const Value& field = fields_->get(key);
        if (!field.isNothing()) return field;
    }
    return type ? type->member(key) : Value();
}

void Object::set(const Value& key, Value value) {
    Class* type = this->type();
    const Property* property = type ? type->property(key) : nullptr;
    if (property && property->write) return property->write(*this, value);
    if (!fields_) fields_ = make<Table>();
    fields_->set(key, std::move(value));
}

void Object::each(const std::function<void(const Value& key, const Value& value)>& visit) const {
    if (Class* type = this->type()) {
        type->eachProperty([&](const Value& key, const Property& property) {
            Value value = property.read(const_cast<Object&>(*this));
            if (!value.isNothing()) visit(key, value);
        });
    }
    if (!fields_) return;
    for (auto [key, value] : *fields_) visit(key, value);
}

}
