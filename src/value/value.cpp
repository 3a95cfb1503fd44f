#include "value/value.h"

#include "value/error.h"
#include "value/table.h"

#include <charconv>
#include <cmath>
#include <cstring>
#include <new>

namespace quest {

namespace {

const Value NOTHING;

size_t mix(uint64_t bits) {
    bits ^= bits >> 32;
    bits *= 0x9E3779B97F4A7C15ull;
    return bits ^ (bits >> 29);
}

}

Text::Text(std::string_view text) : size_(static_cast<uint32_t>(text.size())) {
    std::memcpy(reinterpret_cast<char*>(this + 1), text.data(), text.size());
}

Ref<Text> Text::make(std::string_view text) {
    if (text.size() > UINT32_MAX) error("a text is longer than 4 GB");
    void* memory = ::operator new(sizeof(Text) + text.size());
    return Ref<Text>::adopt(new (memory) Text(text));
}

size_t Text::hash() const {
    if (!hash_) hash_ = static_cast<uint32_t>(std::hash<std::string_view>()(view())) | 0x80000000u;
    return hash_;
}

Value::Value(std::string_view text) : Value(Text::make(text)) {}
Value::Value(Ref<Text> text) {
    if (!text) return;
    kind_ = Kind::TEXT;
    payload_.text = text.leak();
}
Value::Value(Ref<Table> table) {
    if (!table) return;
    kind_ = Kind::TABLE;
    payload_.table = table.leak();
}
Value::Value(Ref<Function> function) {
    if (!function) return;
    kind_ = Kind::FUNCTION;
    payload_.function = function.leak();
}
Value::Value(Object* object) {
    if (!object) return;
    if (object->isOwnedByParent()) {
        kind_ = Kind::HANDLE;
        payload_.handle = &object->handleBlock();
    } else {
        kind_ = Kind::OBJECT;
        payload_.object = object;
    }
    retain();
}

void Value::retain() const {
    switch (kind_) {
    case Kind::TEXT: return payload_.text->ref();
    case Kind::TABLE: return payload_.table->ref();
    case Kind::FUNCTION: return payload_.function->ref();
    case Kind::OBJECT: return payload_.object->ref();
    case Kind::HANDLE: return payload_.handle->ref();
    default: return;
    }
}

void Value::release() const {
    switch (kind_) {
    case Kind::TEXT: return payload_.text->unref();
    case Kind::TABLE: return payload_.table->unref();
    case Kind::FUNCTION: return payload_.function->unref();
    case Kind::OBJECT: return payload_.object->unref();
    case Kind::HANDLE: return payload_.handle->unref();
    default: return;
    }
}

Value::Type Value::type() const {
    if (kind_ == Kind::HANDLE) return payload_.handle->object ? Type::OBJECT : Type::NOTHING;
    return static_cast<Type>(kind_);
}

Object* Value::object() const {
    if (kind_ == Kind::OBJECT) return payload_.object;
    return kind_ == Kind::HANDLE ? payload_.handle->object : nullptr;
}

int64_t Value::integer(int64_t fallback) const {
    if (!isNumber() || std::isnan(payload_.number)) return fallback;
    constexpr double LIMIT = 9223372036854774784.0; // the largest double below 2^63
    return static_cast<int64_t>(std::clamp(payload_.number, -LIMIT, LIMIT));
}

Value Value::operator[](const Value& key) const {
    if (const Table* table = this->table()) return table->get(key);
    if (const Object* object = this->object()) return object->get(key);
    return {};
}

Value Value::operator[](std::string_view key) const {
    if (const Table* table = this->table()) return table->get(key);
    if (const Object* object = this->object()) return object->get(Value(key));
    return {};
}

Value Value::call(Args arguments) const {
    if (!function()) error("attempt to call a " + std::string(typeName(type())) + " value");
    const Value keep = *this; // the callee may drop the last other reference to itself
    return keep.function()->call(arguments);
}

bool Value::operator==(const Value& other) const {
    const Type type = this->type();
    if (type != other.type()) return false;
    switch (type) {
    case Type::NOTHING: return true;
    case Type::BOOLEAN: return payload_.boolean == other.payload_.boolean;
    case Type::NUMBER: return payload_.number == other.payload_.number;
    case Type::TEXT: return payload_.text == other.payload_.text || text() == other.text();
    case Type::TABLE: return payload_.table == other.payload_.table;
    case Type::FUNCTION: return payload_.function == other.payload_.function;
    case Type::OBJECT: return object() == other.object();
    }
    return false;
}

size_t Value::hash() const {
    switch (kind_) {
    case Kind::NOTHING: return 0;
    case Kind::BOOLEAN: return payload_.boolean ? 1 : 2;
    case Kind::NUMBER: {
        const double number = payload_.number + 0.0; // 0 and -0 are one key
        uint64_t bits;
        std::memcpy(&bits, &number, sizeof bits);
        return mix(bits);
    }
    case Kind::TEXT: return payload_.text->hash();
    default: return mix(reinterpret_cast<uintptr_t>(payload_.table));
    }
}

const Value& Args::operator[](size_t index) const {
    return index < size() ? span::operator[](index) : NOTHING;
}

std::string_view typeName(Value::Type type) {
    constexpr std::string_view NAMES[] = {"nothing", "boolean", "number", "text", "table", "function", "object"};
    return NAMES[static_cast<size_t>(type)];
}

std::string toText(const Value& value) {
    if (value.isText()) return std::string(value.text());
    if (value.type() == Value::Type::BOOLEAN) return value ? "true" : "false";
    if (!value.isNumber()) return std::string(typeName(value.type()));
    char digits[32];
    const auto end = std::to_chars(digits, std::end(digits), value.number(), std::chars_format::general, 14).ptr;
    return std::string(digits, end);
}

}
