/*
 * Looks members up through the properties of the class, then the object's own fields, then the
 * class itself, while writing stops at the first two. The field table is made at the first write
 * that no property takes. Handles share one block per object, made on demand, and that block is
 * emptied before the object is freed.
 */
#include "value/object.h"

#include "value/class.h"
#include "value/depth.h"
#include "value/error.h"
#include "value/table.h"

namespace quest {

Object::~Object() {
    // Needed again after destroy: a derived destructor may have asked for the first handle
    // meanwhile.
    endHandles();
}

void Object::endHandles() {
    if (handle_) handle_->object = nullptr;
}

void Object::destroy() {
    endHandles();
    refs_ = 1; // a reference taken and dropped in the destructor must not free the object again
    deleteInTurn(this);
}

HandleBlock& Object::handleBlock() const {
    if (!handle_) {
        handle_ = make<HandleBlock>();
        handle_->object = const_cast<Object*>(this);
    }
    return *handle_;
}

Class* Object::type() const {
    // A search that finds no class is not remembered, so the next call searches again.
    if (!type_ && find_type) type_ = find_type(*this);
    return type_.get();
}

void Object::setType(Ref<Class> type, bool sees_members) {
    type_ = std::move(type);
    sees_members_ = sees_members;
}

Value Object::get(const Value& key) const {
    Class* type = this->type();
    if (const Property* property = type ? type->property(key) : nullptr) {
        Value value = property->read(const_cast<Object&>(*this));
        // A property that reads as nothing lets a field with the same key answer.
        if (!value.isNothing()) return value;
    }
    if (fields_) {
        const Value& field = fields_->get(key);
        if (!field.isNothing()) return field;
    }
    if (!type) return {};
    // Every instance has these two of its own, so no member of its class hides them.
    if (key.text() == "_class_type") return type;
    if (key.text() != "DeleteMe") return sees_members_ ? type->member(key) : Value();
    return make<Function>([](Args self) {
        if (Object* object = self[0].object()) Class::DeleteMe(*object);
        return Value();
    });
}

Value Object::getNamed(std::string_view name) const {
    return get(name);
}

void Object::set(const Value& key, Value value) {
    Class* type = this->type();
    const Property* property = type ? type->property(key) : nullptr;
    if (property && !property->write) error("the member " + std::string(key.text()) + " cannot be assigned");
    if (property) return property->write(*this, value);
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
    // The walk holds the table and its keys, so visit may write fields; those added meanwhile are
    // not met.
    for (auto [key, value] : *fields_) visit(key, value);
}

}
