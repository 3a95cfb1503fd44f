/*
 * Keeps small entries on the device: "password" in the protected store, the others in the
 * key-value store. Writes are queued by `writeLocalData` and carried out by a timer within about a
 * second, or by the destructor if they still wait. Tables are stored as text, which
 * `readTableForKey` parses back. The plain readers ask the stores alone and so miss writes that
 * still wait; the hero stands look into the queue as well.
 */
#include "runtime/device/save_local_data.h"

#include "core/constants.h"
#include "core/log.h"
#include "core/timers.h"
#include "platform/system/key_value_store.h"
#include "platform/system/protected_store.h"
#include "value/error.h"
#include "value/literal.h"
#include "value/writer.h"

#include <algorithm>
#include <cmath>

namespace quest {

namespace {

constexpr std::string_view PASSWORD = "password";
constexpr std::string_view HERO_STAND = "hero_stand_data";
constexpr int DEEPEST = 100; // readers go no deeper

// Tells which values have a text that can be read back: finite numbers, texts, booleans, and
// tables above the depth limit. NaN, infinities and nothing are refused.
bool isWritten(const Value& value, int depth) {
    if (value.isNumber()) return std::isfinite(value.number());
    if (value.table()) return depth < DEEPEST;
    return value.isText() || value.type() == Value::Type::BOOLEAN;
}

// Writes the entries without the outer braces, which `readTableForKey` adds again: a table with a
// = true gives `["a"] = true,`. The depth serves as both indentation and nesting level.
std::string tableText(const Table& table, int depth) {
    const std::string indentation(static_cast<size_t>(depth), ' ');
    std::string text;
    for (const auto [key, value] : table) {
        // Keys are checked at the deepest level, so a table can't be a key. Entries that can't be
        // written are left out without a notice, and the rest is kept.
        if (!isWritten(key, DEEPEST) || !isWritten(value, depth)) continue;
        text += indentation + "[" + (key.isText() ? quoted(key.text()) : toText(key)) + "] = ";
        if (value.table())
            text += "{\n" + tableText(*value.table(), depth + 1) + indentation + "}";
        else
            text += value.isText() ? quoted(value.text()) : toText(value);
        text += ",\n";
        limitWritten(text);
    }
    return text;
}

/// Answers whether it is stored; a table may be too large for that.
bool store(const std::string& key, const Value& value) try {
    // A table turns into text here, when the write is carried out, and not when it is queued.
    const Value stored = value.table() ? Value(tableText(*value.table(), 0)) : value;
    // The protected store takes text, so the password loses its type; the number and boolean
    // readers parse it back.
    if (key == PASSWORD) return writeProtected(PASSWORD, toText(stored));
    if (stored.isNumber())
        theStore().setFloat(key, stored.number());
    else
        theStore().set(key, stored);
    return theStore().flush();
} catch (const Error&) {
    // The text of a table is made before the store is touched, so one that is too large leaves the
    // old entry as it was.
    return false;
}

// Joins server and role, such as "s1_25", read anew at each call so that entries follow a change
// of player.
Value currentPlayer() {
    const Value player = Game::current().names.get("player");
    return toText(player["srv_id"]) + "_" + toText(player["rid"]);
}

}

SaveLocalData::SaveLocalData() {
    theStore(); // made first, so that it outlasts the writes that wait
}

SaveLocalData::~SaveLocalData() {
    while (!waiting_.empty()) carryOut(waiting_.front().number);
}

// Returns at once, and drops values that can't be written. Nothing is among those, so it can't be
// used to clear an entry.
void SaveLocalData::writeLocalData(std::string_view key, const Value& value) {
    if (!isWritten(value, 0)) return;
    const int number = ++last_number_;
    waiting_.push_back({number, std::string(key), value});
    // 1 to 100 hundredths, so 37 waits 0.37 seconds. Writes may therefore come due in another
    // order than they were made; their numbers keep the true one.
    const int hundredths = std::uniform_int_distribution(1, 100)(constants().random);
    GlobalTimeTicket::getInstance().add(
        [self = Handle(this), number] {
            // The handle is empty once the object is gone; its destructor has carried out the
            // waiting writes by then.
            if (self) self->carryOut(number);
        },
        hundredths / 100.0, 1);
}

// Say writes 1 and 2 share a key. If 2 comes due first, both leave the queue, and the timer of 1
// finds nothing and returns. If 1 comes first, it is stored and 2 replaces it later.
void SaveLocalData::carryOut(int number) {
    const auto found = std::ranges::find(waiting_, number, &Write::number);
    if (found == waiting_.end()) return;
    // Copied, because the erasure below removes the element that was found.
    const Write write = *found;
    // Earlier writes of the entry would undo this one.
    std::erase_if(waiting_,
                  [&](const Write& other) { return other.key == write.key && other.number <= number; });
    // The write has left the queue already, so a failure is logged and not tried again. This also
    // lets the destructor's loop end when the store fails.
    if (!store(write.key, write.value)) game_print("can't save the entry " + write.key);
}

std::string SaveLocalData::readStringForKey(std::string_view key) const {
    return key == PASSWORD ? readProtected(PASSWORD) : theStore().text(key);
}
double SaveLocalData::readNumberForKey(std::string_view key) const {
    return key == PASSWORD ? tryReadLiteral(readProtected(PASSWORD)).number() : theStore().number(key);
}
bool SaveLocalData::readBooleanForKey(std::string_view key) const {
    return key == PASSWORD ? tryReadLiteral(readProtected(PASSWORD)).boolean() : theStore().boolean(key);
}

// Never answers null: an absent entry, one that isn't a table's text, and one that can't be parsed
// all give a new empty table.
Ref<Table> SaveLocalData::readTableForKey(std::string_view key) const {
    const std::string text = readStringForKey(key);
    const size_t start = text.find_first_not_of(" \n");
    // A table's text starts with a key. Others, such as a number, would read as a list.
    const bool is_table = start != text.npos && text[start] == '[';
    const Ref<Table> stored = is_table ? tryReadLiteral("{" + text + "}").table() : nullptr;
    return stored ? stored : make<Table>();
}

// Takes one field out of a stored table. An absent field gives 0; a present one is returned
// whatever its type.
Value SaveLocalData::readNumber(std::string_view key, const Value& field) const {
    const Value value = readTableForKey(key)->get(field);
    return value.isNothing() ? Value(0) : value;
}

std::string SaveLocalData::writeTableText(const Table& table, int indentation) {
    // A greater indentation leaves fewer levels for nested tables; at 100 they are all left out.
    return tableText(table, std::clamp(indentation, 0, DEEPEST));
}

// Stands still in the queue win over stored ones, the latest last. Without this, saving two
// players within a second would lose the first. Data of another version is ignored.
Ref<Table> SaveLocalData::heroStands() const {
    Ref<Table> stored = readTableForKey(HERO_STAND);
    for (const Write& write : waiting_)
        if (write.key == HERO_STAND && write.value.table()) stored = write.value.table();
    const Ref<Table> stands =
        stored->get("version").isText(vision) ? stored->get("data_list").table() : nullptr;
    return stands ? stands : make<Table>();
}

// Replaces the current player's part and writes the whole table again, so the other players'
// stands are kept.
void SaveLocalData::write_hero_stand_table(const Value& heroes) {
    const Ref<Table> stands = heroStands();
    stands->set(currentPlayer(), heroes);
    writeLocalData(HERO_STAND, Table::record({{"version", vision}, {"data_list", stands}}));
}

Ref<Table> SaveLocalData::read_hero_stand_table() const {
    const Ref<Table> heroes = heroStands()->get(currentPlayer()).table();
    return heroes ? heroes : make<Table>();
}

void publishSaveLocalData(Names& names) {
    const auto keys = make<Table>();
    // Each key is its own value, so a lookup by name gives the name to store under.
    for (const std::string_view key : SaveLocalData::key_value) keys->set(key, key);

    using Key = std::optional<std::string>;
    names.singleton<SaveLocalData>("SaveLocalData")
        .value("key_value", keys)
        .value("vision", SaveLocalData::vision)
        .property("user_default", [](SaveLocalData&) { return &theStore(); })
        .method("writeLocalData",
                [](SaveLocalData& data, const Key& key, const Value& value) {
                    // Without a key nothing is written, and the readers below answer nothing
                    // instead of a default.
                    if (key) data.writeLocalData(*key, value);
                })
        .method("readStringForKey",
                [](SaveLocalData& data, const Key& key) {
                    return key ? Value(data.readStringForKey(*key)) : Value();
                })
        .method("readNumberForKey",
                [](SaveLocalData& data, const Key& key) {
                    return key ? Value(data.readNumberForKey(*key)) : Value();
                })
        .method("readBooleanForKey",
                [](SaveLocalData& data, const Key& key) {
                    return key ? Value(data.readBooleanForKey(*key)) : Value();
                })
        .method("readTableForKey",
                [](SaveLocalData& data, const Key& key) {
                    return key ? Value(data.readTableForKey(*key)) : Value();
                })
        .method("readNumber", &SaveLocalData::readNumber)
        .method("writeTableText",
                [](SaveLocalData&, const Ref<Table>& table, std::optional<int> indentation) {
                    return table ? SaveLocalData::writeTableText(*table, indentation.value_or(0)) : "";
                })
        .method("write_hero_stand_table", &SaveLocalData::write_hero_stand_table)
        .method("read_hero_stand_table", &SaveLocalData::read_hero_stand_table);
}

}
