#pragma once

#include "core/game.h"

namespace quest {

/// A bonus that the player's role holds for a while or for good, as the server told it. Every field of the
/// server's entry is kept, and reads by name like a member.
class BuffVo : public Object {
public:
    /// May run again with a newer entry; what that lacks stays.
    void initVo(const Ref<Table>& entry);

    /// Takes records of `key` and `val`.
    void setBuffEffect(const Ref<Table>& effects);
    int getEffectNum() const;
    double getBuffEffectByKey(std::string_view key) const;

    void setBuffValue(const Value& field, Value value) { fields_->set(field, std::move(value)); }
    const Value& getBuffValue(const Value& field) const { return fields_->get(field); }

    /// The buff's row in `Config.BuffData`.
    double bid() const { return getBuffValue("bid").number(); }
    /// When the buff ends, in server seconds.
    double duration() const { return getBuffValue("duration").number(); }
    double count() const { return getBuffValue("count").number(); }

    // A field never hides an operation, whatever the server calls it.
    Value get(const Value& key) const override;
    void set(const Value& key, Value value) override { setBuffValue(key, std::move(value)); }
    void each(const std::function<void(const Value& key, const Value& value)>& visit) const override;

private:
    Ref<Table> fields_ = Table::record({
        {"bid", 0},
        {"duration", 0},
        {"count", 0},
        {"effect", make<Table>()},
        {"exts", make<Table>()},
    });
};

void publishBuffVo(Names& names);

}
