#include "services/sys_env.h"

#include "platform/system/key_value_store.h"

namespace quest {

namespace {

/// The store also holds entries of others under some of the same names.
std::string entry(std::string_view key) {
    return "setting." + std::string(key);
}

}

Value SysEnv::getValue(std::string_view key, const Value& unset) const {
    const Value value = theStore().value(entry(key));
    return value.isNothing() ? unset : value;
}

void SysEnv::setValue(std::string_view key, const Value& value) {
    theStore().set(entry(key), value);
    theStore().flush();
}

}
