#include "core/names.h"

namespace quest {

Value Names::get(const Value& name) const {
    if (const auto shared = shared_.find(name); shared != shared_.end())
        return shared->second.read(const_cast<Names&>(*this));
    const Value& value = entries_->get(name);
    if (!value.isNothing() || !resolve) return value;
    return resolve(name);
}

void Names::set(const Value& name, Value value) {
    const auto shared = shared_.find(name);
    if (shared == shared_.end()) return entries_->set(name, std::move(value));
    if (!shared->second.write) error("the name " + std::string(name.text()) + " cannot be assigned");
    shared->second.write(*this, value);
}

void Names::each(const std::function<void(const Value& name, const Value& value)>& visit) const {
    for (const auto& [name, shared] : shared_) visit(name, shared.read(const_cast<Names&>(*this)));
    for (auto [name, value] : *entries_) visit(name, value);
}

void Names::computed(std::string_view name, std::function<Value()> read) {
    shared_[name] = Property();
    shared_[name].read = [read = std::move(read)](Object&) { return read(); };
}

Ref<Class> Names::publish(std::string_view name, std::type_index type, std::type_index base,
                          std::function<bool(const Object&)> matches) {
    Published& published = types_[type];
    if (!published.type) {
        const auto super = types_.find(base);
        published = {make<Class>(super == types_.end() ? nullptr : super->second.type), std::move(matches)};
        found_.clear();
    }
    set(name, published.type);
    return published.type;
}

Class* Names::typeOf(const Object& object) const {
    const auto [found, isNew] = found_.try_emplace(typeid(object));
    if (!isNew) return found->second;
    for (const auto& [type, published] : types_)
        if (published.matches(object) && (!found->second || published.type->is(*found->second)))
            found->second = published.type.get();
    return found->second;
}

}
