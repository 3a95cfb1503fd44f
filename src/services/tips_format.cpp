/*
 * Writes the three channels of a colour as lower-case hexadecimal text.
 */
#include "services/tips_format.h"

#include <cstdio>

namespace quest {

std::string c3bToStr(const Colour& colour) {
    char text[7];
    std::snprintf(text, sizeof text, "%02x%02x%02x", colour.r, colour.g, colour.b);
    return text;
}

}
