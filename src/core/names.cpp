/*
 * Looks up entries by name and asks the resolve hook, where one is set, for those that are
 * missing. The global table builds on this: a shared name holds a mark in the entries, and its
 * reads and writes go to a property instead. C++ classes are entered here too, base before
 * derived, so that an object can be matched with its nearest published class.
 */
#include "core/names.h"

namespace quest {

Value LazyTable::get(const Value& name) const {
    const Value& value = entries_->get(name);
    return value.isNothing() && resolve ? resolve(name) : value;
}

Value LazyTable::getNamed(std::string_view name) const {
    const Value& value = entries_->get(name);
    return value.isNothing() && resolve ? resolve(name) : value;
}

void LazyTable::set(const Value& name, Value value) {
    entries_->set(name, std::move(value));
}

void LazyTable::each(const std::function<void(const Value& name, const Value& value)>& visit) const {
    for (auto [name, value] : *entries_) visit(name, value);
}

Names::Names() : shared_mark_(make<Function>([](Args) { return Value(); })) {}

Value Names::get(const Value& name) const {
    const Value value = LazyTable::get(name);
    if (value.function() != shared_mark_.get()) return value;
    return shared_.at(name).read(const_cast<Names&>(*this));
}

Value Names::getNamed(std::string_view name) const {
    const Value value = LazyTable::getNamed(name);
    return value.function() == shared_mark_.get() ? get(Value(name)) : value;
}

void Names::set(const Value& name, Value value) {
    const auto shared = shared_.find(name);
    if (shared == shared_.end()) return LazyTable::set(name, std::move(value));
    if (!shared->second.write) error("the name " + std::string(name.text()) + " cannot be assigned");
    shared->second.write(*this, value);
}

void Names::each(const std::function<void(const Value& name, const Value& value)>& visit) const {
    LazyTable::each([&](const Value& name, const Value& value) {
        const Value current = value.function() == shared_mark_.get() ? get(name) : value;
        // A shared name may read as nothing at the moment; it is then passed over like a missing
        // entry.
        if (!current.isNothing()) visit(name, current);
    });
}

void Names::share(std::string_view name, Property property) {
    shared_[name] = std::move(property);
    // Goes past Names::set, which would find the property just entered and try to write the mark
    // through it.
    LazyTable::set(name, shared_mark_);
}

void Names::computed(std::string_view name, std::function<Value()> read) {
    share(name, {[read = std::move(read)](Object&) { return read(); }, nullptr});
}

void Names::clear() {
    for (const Ref<Class>& type : classes) type->clear();
    shared_.clear();
    LazyTable::clear();
}

Ref<Class> Names::publish(std::string_view name, std::type_index type, std::type_index base,
                          Matches matches) {
    // Publishing a type again, even under another name, yields the same class, so its members add
    // up there.
    if (const auto known = types_.find(type); known != types_.end()) return known->second.type;
    const auto super = types_.find(base);
    if (super == types_.end() && base != typeid(Object))
        error("the base of " + std::string(name) + " is not published");
    const auto made = make<Class>(super == types_.end() ? nullptr : super->second.type);
    made->construct = [name = std::string(name)](Args) -> Ref<Object> {
        error("the class " + name + " makes no instances by name");
    };
    types_[type] = {made, matches};
    classes.push_back(made);
    // Cached answers, null ones included, may be out of date once a nearer class exists.
    found_.clear();
    return made;
}

Class* Names::typeOf(const Object& object) const {
    const auto [found, isNew] = found_.try_emplace(typeid(object));
    if (!isNew) return found->second;
    // The map has no useful order, so a match replaces the one before only if it derives from it.
    // With B published on base A, an object of B that meets A first moves on to B; if it meets B
    // first, A does not replace it.
    for (const auto& [type, published] : types_)
        if (published.matches(object) && (!found->second || published.type->is(*found->second)))
            found->second = published.type.get();
    return found->second;
}

void addMethod(Class& type, std::string_view name, Ref<Function> method) {
    type.set(name == "DeleteMe" ? "__delete" : name, std::move(method));
}

}
