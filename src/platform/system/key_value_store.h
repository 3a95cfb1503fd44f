#pragma once

#include "core/game.h"

namespace quest {

/// Small values that outlast the run, each under a key: texts, numbers, booleans and tables of these.
class KeyValueStore : public Object {
public:
    KeyValueStore();

    /// Nothing where there is no entry.
    Value value(std::string_view key) const { return deepCopy(entries_->get(key)); }
    // An entry that is absent, or of another type, reads as the empty text, 0 or false.
    std::string text(std::string_view key) const { return std::string(entries_->get(key).text()); }
    double number(std::string_view key) const { return entries_->get(key).number(); }
    int64_t integer(std::string_view key) const { return entries_->get(key).integer(); }
    bool boolean(std::string_view key) const { return entries_->get(key).boolean(); }

    /// Nothing removes the entry.
    void set(std::string_view key, const Value& value) { entries_->set(key, deepCopy(value)); }
    /// Keeps the number in single precision.
    void setFloat(std::string_view key, double number) { entries_->set(key, static_cast<float>(number)); }

    /// Writes everything. If the program or the power fails meanwhile, the next start finds the entries as
    /// they were or as they are now. Answers whether it worked; a failure goes to the log too.
    bool flush() const;

private:
    std::string file_;
    Ref<Table> entries_ = make<Table>();
};

inline KeyValueStore& theStore() {
    return Game::current().the<KeyValueStore>();
}

}
