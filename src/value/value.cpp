/*
 * Implements the parts of a value that reach beyond its eight bytes: making, comparing and freeing
 * what it points to, and reading it as one type or another. A value owns one count of its text,
 * table, function, object or handle block, and the last release of a counted block other than an
 * object ends in destroy(). Texts keep their characters in the same allocation, right behind the
 * Text itself. Reads of the wrong type give a fallback, null or nothing, while calling something
 * that is no function raises an error.
 */
#include "value/value.h"

#include "value/depth.h"
#include "value/error.h"
#include "value/table.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>

namespace quest {

namespace {

const Value NOTHING;

// Copies the bytes because a word inside a text may start at any address, where reading through a
// cast pointer would be undefined.
template<class Word>
uint64_t load(const char* bytes) {
    Word word;
    std::memcpy(&word, bytes, sizeof word);
    return word;
}

}

// Needs room for the characters behind the object, which only make() allocates.
Text::Text(std::string_view text) : size_(static_cast<uint32_t>(text.size())) {
    std::ranges::copy(text, reinterpret_cast<char*>(this + 1));
}

Ref<Text> Text::make(std::string_view text) {
    if (text.size() > UINT32_MAX) error("a text is longer than 4 GB");
    return Ref<Text>::adopt(new (allocateSmall(sizeof(Text) + text.size())) Text(text));
}

// A destroying delete, since the size of the block depends on size_, which must be read before the
// memory goes.
void Text::operator delete(Text* text, std::destroying_delete_t) {
    freeSmall(text, sizeof(Text) + text->size_);
}

// Names are short: a few whole words, which may overlap, beat a call or a loop over bytes.
uint32_t Text::hash(std::string_view text) {
    const char* start = text.data();
    const size_t size = text.size();
    uint64_t hash = size;
    if (size >= 8) {
        // Stops before the last 1 to 8 bytes, which the load below takes. With 17 bytes it mixes
        // those at 0 and 8, then the last word starts at 9 and overlaps.
        for (size_t place = 0; place + 8 < size; place += 8)
            hash = mixBits(hash ^ load<uint64_t>(start + place));
        hash ^= load<uint64_t>(start + size - 8);
    } else if (size >= 4) {
        hash ^= load<uint32_t>(start) << 32 | load<uint32_t>(start + size - 4);
    } else if (size > 0) {
        hash ^= load<uint8_t>(start) << 24 | load<uint8_t>(start + size / 2) << 16 |
                load<uint8_t>(start + size - 1) << 8;
    }
    // The top bit keeps the result from being 0, which hash() in Text takes as not yet computed.
    return static_cast<uint32_t>(mixBits(hash)) | 0x80000000u;
}

bool Text::is(std::string_view text) const {
    if (size_ != text.size()) return false;
    const char* mine = characters();
    const char* other = text.data();
    if (size_ > 16) return std::memcmp(mine, other, size_) == 0;
    // Two words cover 8 to 16 bytes: with 11, they compare bytes 0 to 7 and 3 to 10.
    if (size_ >= 8) {
        const size_t last = size_ - 8;
        return load<uint64_t>(mine) == load<uint64_t>(other) &&
               load<uint64_t>(mine + last) == load<uint64_t>(other + last);
    }
    if (size_ >= 4) {
        const size_t last = size_ - 4;
        return load<uint32_t>(mine) == load<uint32_t>(other) &&
               load<uint32_t>(mine + last) == load<uint32_t>(other + last);
    }
    return size_ == 0 || (mine[0] == other[0] && mine[size_ / 2] == other[size_ / 2] &&
                          mine[size_ - 1] == other[size_ - 1]);
}

Value::Value(std::string_view text) : Value(Text::make(text)) {}
// leak() hands the reference's count to the value, as the private constructor adds none.
Value::Value(Ref<Text> text) : Value(text.leak(), Kind::TEXT) {}
Value::Value(Ref<Table> table) : Value(table.leak(), Kind::TABLE) {}
Value::Value(Ref<Function> function) : Value(function.leak(), Kind::FUNCTION) {}
Value::Value(Object* object) {
    if (!object) return;
    // An object owned by its parent is held through its handle block, so the value doesn't keep it
    // alive and reads as nothing once it is gone.
    if (object->isOwnedByParent())
        *this = Value(Ref<HandleBlock>(&object->handleBlock()).leak(), Kind::HANDLE);
    else
        *this = Value(Ref<Object>(object).leak(), Kind::OBJECT);
}

// Objects don't come here, as release() leaves them to unref().
void Value::destroy() const {
    switch (kind()) {
    case Kind::TEXT:
        delete pointer<Text>();
        break;
    case Kind::TABLE:
        deleteInTurn(pointer<Table>());
        break;
    case Kind::FUNCTION:
        deleteInTurn(pointer<Function>());
        break;
    case Kind::HANDLE:
        delete pointer<HandleBlock>();
        break;
    default:
        break;
    }
}

Value::Type Value::type() const {
    if (kind() == Kind::HANDLE) return pointer<HandleBlock>()->object ? Type::OBJECT : Type::NOTHING;
    // Works because Kind lists its members in the order of Type, with HANDLE behind them.
    return static_cast<Type>(kind());
}

Object* Value::object() const {
    if (kind() == Kind::OBJECT) return pointer<Object>();
    return kind() == Kind::HANDLE ? pointer<HandleBlock>()->object : nullptr;
}

int64_t Value::integer(int64_t fallback) const {
    // NaN marks any other type, so a value that is itself NaN gives the fallback too.
    const double number = this->number(std::numeric_limits<double>::quiet_NaN());
    if (std::isnan(number)) return fallback;
    constexpr double LIMIT = 9223372036854774784.0; // the largest double below 2^63
    // Casting a double outside the range would be undefined, so 1e300 becomes 9223372036854774784
    // first.
    return static_cast<int64_t>(std::clamp(number, -LIMIT, LIMIT));
}

Value Value::operator[](const Value& key) const {
    if (const Table* table = this->table()) return table->get(key);
    if (const Object* object = this->object()) return object->get(key);
    return {};
}

Value Value::operator[](std::string_view key) const {
    if (const Table* table = this->table()) return table->get(key);
    if (const Object* object = this->object()) return object->getNamed(key);
    return {};
}

Value Value::call(Args arguments) const {
    if (!function()) error("attempt to call a " + std::string(typeName(type())) + " value");
    checkStack();
    const Value keep = *this; // the callee may drop the last other reference to itself
    return keep.function()->call(arguments);
}

// Reached only when the bits differ and neither side is a number, so two different tables or
// functions end up unequal here.
bool Value::equals(const Value& other) const {
    if (isText() && other.isText()) return pointer<Text>()->is(other.text());
    return isNothing() && other.isNothing(); // a handle whose object is gone
}

const Value& Args::operator[](size_t index) const {
    return index < size() ? span::operator[](index) : NOTHING;
}

std::string_view typeName(Value::Type type) {
    constexpr std::string_view NAMES[] = {"nothing", "boolean",  "number", "text",
                                          "table",   "function", "object"};
    return NAMES[static_cast<size_t>(type)];
}

std::string toText(const Value& value) {
    if (value.isText()) return std::string(value.text());
    if (value.type() == Value::Type::BOOLEAN) return value ? "true" : "false";
    if (!value.isNumber()) return std::string(typeName(value.type()));
    const int64_t whole = value.integer();
    // A fraction fails the first test: 3.5 gives 3, which differs. From 10^14 on, a whole number
    // needs more than 14 digits and goes on to the general format, which writes 1e+14.
    if (Value(whole) == value && std::abs(whole) < 100000000000000) return std::to_string(whole);
    char digits[32];
    const auto end =
        std::to_chars(digits, std::end(digits), value.number(), std::chars_format::general, 14).ptr;
    return std::string(digits, end);
}

}
