/*
 * Fills a printf-like format from a list of values. `formatText` looks for per cent signs,
 * `directiveLength` decides whether one begins a directive, and `formatValue` hands that piece to
 * `snprintf` with an argument of the type it expects.
 */
#include "core/format.h"

#include <cstdio>

namespace quest {

namespace {

/// The length of the directive that the text begins with; 0 for none.
size_t directiveLength(std::string_view text) {
    size_t end = text.find_first_not_of("-+ #0", 1);
    const auto skipDigits = [&] { // no more than two, so that no format asks for megabytes of blanks
        const size_t start = end;
        while (end < text.size() && text[end] >= '0' && text[end] <= '9') ++end;
        return end - start <= 2;
    };
    if (end == text.npos || !skipDigits()) return 0;
    // The comma steps over the point before the precision is read. "%5.3f" gives 5; "%123d" gives
    // 0 for its three digits and stays as text.
    if (end < text.size() && text[end] == '.' && (++end, !skipDigits())) return 0;
    return end < text.size() && std::string_view("sdiuxXcfFeEgG").find(text[end]) != text.npos ? end + 1 : 0;
}

template<class T>
std::string print(const std::string& directive, T value) {
    // The first call only measures. The second writes its closing zero onto the string's own
    // terminator.
    std::string text(static_cast<size_t>(std::snprintf(nullptr, 0, directive.c_str(), value)), '\0');
    std::snprintf(text.data(), text.size() + 1, directive.c_str(), value);
    return text;
}

std::string formatValue(std::string directive, const Value& value) {
    const char kind = directive.back();
    // A number directive that meets something else prints its plain text, without width or flags.
    if (directive == "%s" || (kind != 's' && !value.isNumber())) return toText(value);
    if (kind == 's') return print(directive, toText(value).c_str());
    if (kind == 'c') return print(directive, static_cast<int>(value.integer()));
    if (std::string_view("fFeEgG").find(kind) != std::string_view::npos)
        return print(directive, value.number());
    // The argument is a `long long`, so "%05d" must become "%05lld"; 42 then gives "00042".
    directive.insert(directive.size() - 1, "ll");
    return print(directive, static_cast<long long>(value.integer()));
}

}

std::string formatText(std::string_view format, Args values) {
    std::string text;
    size_t next = 0;
    for (size_t place; (place = format.find('%')) != format.npos;) {
        text += format.substr(0, place);
        format.remove_prefix(place);
        if (format.starts_with("%%")) {
            text += '%';
            format.remove_prefix(2);
        } else if (const size_t length = directiveLength(format)) {
            text += formatValue(std::string(format.substr(0, length)), values[next++]);
            format.remove_prefix(length);
        } else {
            // Only the sign is passed over, and the search goes on behind it: "5% off %d" with 3
            // gives "5% off 3".
            text += '%';
            format.remove_prefix(1);
        }
    }
    return text += format;
}

}
