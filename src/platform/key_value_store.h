#pragma once

#include "core/game.h"

namespace quest {

/// Small values that outlast the run, each under a key. An entry that is absent, or of another type, reads as the
/// empty text, 0 or false.
class KeyValueStore : public Object {
public:
    KeyValueStore();

    std::string text(std::string_view key) const { return std::string(entries_->get(key).text()); }
    double number(std::string_view key) const { return entries_->get(key).number(); }
    int64_t integer(std::string_view key) const { return entries_->get(key).integer(); }
    bool boolean(std::string_view key) const { return entries_->get(key).boolean(); }

    void setText(std::string_view key, std::string_view text) { entries_->set(key, text); }
    /// Kept in single precision.
    void setNumber(std::string_view key, double number) { entries_->set(key, static_cast<float>(number)); }
    void setInteger(std::string_view key, int64_t number) { entries_->set(key, number); }
    void setBoolean(std::string_view key, bool boolean) { entries_->set(key, boolean); }
    void remove(std::string_view key) { entries_->set(key, {}); }

    /// Writes everything. If the program or the power fails meanwhile, the next start finds the entries as they
    /// were or as they are now. Answers whether it worked.
    bool flush() const;

private:
    std::string file_;
    Ref<Table> entries_ = make<Table>();
};

inline KeyValueStore& theStore() { return Game::current().the<KeyValueStore>(); }

}
