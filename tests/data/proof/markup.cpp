/*
 * Finds the first fault in a rich text by using the window's own label parser and handlers. Tags
 * without a partner are reported first, then each element is checked for its name, attributes and
 * colour, and for tags left over in its content.
 */
#include "data/proof/markup.h"

#include "window/rich_text/label_handlers.h"

#include <algorithm>

namespace quest::test {

namespace {

/// Such a value is filled in before the text is shown.
bool isPlaceholder(const Value& value) {
    return value.text().find('%') != std::string_view::npos;
}

std::string elementFault(const LabelElement& element) {
    const LabelHandler* handler = loadLabelParser_(element.labelname);
    if (!handler) return "unknown element <" + element.labelname + ">";
    // The handler's list decides which attributes exist, so a misspelt one is reported by name.
    for (const auto [name, value] : *element.attributes)
        if (std::ranges::find(handler->attributes, name.text()) == handler->attributes.end())
            return "<" + element.labelname + "> has no attribute " + toText(name);
    const Value& colour = element.attribute("fontcolor");
    // A placeholder can't be converted yet, so it is let through.
    if (colour && !isPlaceholder(colour) && !RichLabel::convertColor(colour))
        return toText(colour) + " is no colour";
    return {};
}

}

std::string markupFault(std::string_view text) {
    // Text without a tag needs no parsing.
    if (text.find('<') == text.npos) return {};
    if (const auto tags = labelparser::loneTags(text); !tags.empty())
        return std::string(tags.front()) + " has no partner";
    for (const LabelElement& element : labelparser::parse(text)) {
        if (const std::string fault = elementFault(element); !fault.empty()) return fault;
        const std::string_view content = element.content.value_or("");
        // A tag's start within the content means that the parser took it for plain text.
        for (const char* start : {"<div", "</", "<img"})
            if (content.find(start) != content.npos) return std::string(start) + " does not end";
    }
    return {};
}

}
