#include "core/convert.h"

namespace quest {

void wrongType(std::string_view expected, const Value& value) {
    const size_t index = detail::ArgumentMark::current;
    const std::string place = index ? "bad argument #" + std::to_string(index) + ": " : "";
    error(place + std::string(expected) + " expected, got " + std::string(typeName(value.type())));
}

}
