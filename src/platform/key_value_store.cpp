#include "platform/key_value_store.h"

#include "platform/files.h"
#include "value/literal.h"
#include "value/quoted.h"

#include <cmath>

namespace quest {

namespace {

/// Every number comes back exactly.
std::string entryText(const Value& value) {
    if (value.isText()) return quoted(value.text());
    if (!value.isNumber()) return value ? "true" : "false";
    char number[32];
    std::snprintf(number, sizeof number, "%.17g", std::isfinite(value.number()) ? value.number() : 0);
    return number;
}

}

KeyValueStore::KeyValueStore() : file_(theFiles().writablePath() + "store.data") {
    const auto stored = readFile(file_);
    if (!stored) return;
    if (const Ref<Table> entries = tryReadLiteral("{" + *stored + "}").table())
        entries_ = entries;
    else
        Files::rename(file_, file_ + ".damaged"); // for whoever wants to rescue it; never written over
}

bool KeyValueStore::flush() const {
    std::string text;
    for (auto [key, value] : *entries_) text += "[" + quoted(key.text()) + "] = " + entryText(value) + ",\n";
    return writeFile(file_, text);
}

}
