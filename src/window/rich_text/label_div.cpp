/*
 * Turns a run of text into what the line breaker needs: pieces to break at, a way to measure a
 * stretch and a way to make a node from it. The attributes of the element are laid over the
 * label's defaults once, and the resulting style is shared by measuring and drawing. No node is
 * made here; that waits until the two stored functions are called with a stretch of the text.
 */
#include "platform/graphics/font.h"
#include "runtime/helpers/factories.h"
#include "window/rich_text/label_handlers.h"

#include <algorithm>

namespace quest {

namespace {

// A text may come from another player and say anything.
constexpr double LARGEST_FONT = 200;
// Holds in both directions, since a shadow may lie to the left or below.
constexpr double LARGEST_EFFECT = 50;

struct RunStyle {
    std::string font;
    TextStyle text;
};

/// The parts of a value such as `1,#000000`; none unless there are as many as that.
std::vector<std::string> fields(const Value& value, size_t count) {
    std::vector<std::string> fields = RichLabel::split(value.text(), ",");
    if (fields.size() != count) fields.clear();
    return fields;
}

// Gives 80 as 50 and -80 as -50.
double effectSize(std::string_view field) {
    return std::clamp(labelparser::parseValue(field).number(), -LARGEST_EFFECT, LARGEST_EFFECT);
}

// A colour that cannot be read becomes a default Colour, so the effect itself is kept.
Colour effectColour(const Value& value) {
    return RichLabel::convertColor(value).value_or(Colour());
}

RunStyle styleOf(const Table& attributes, const RichLabelStyle& defaults) {
    RunStyle style = {std::string(attributes["fontname"].text(defaults.fontName)), {}};
    const double size = attributes["fontsize"].number();
    // A missing size or one below 1 falls back to the default, and 300 becomes 200. The default is
    // not capped.
    style.text.size = size >= 1 ? std::min(size, LARGEST_FONT) : defaults.fontSize;
    style.text.colour = RichLabel::convertColor(attributes["fontcolor"]).value_or(defaults.fontColor);
    // With `2,-1,3,#000000` the offset is (2, -1), the third size is 3 and the colour is black.
    if (const auto shadow = fields(attributes["shadow"], 4); !shadow.empty())
        style.text.shadow = {
            effectColour(shadow[3]), {effectSize(shadow[0]), effectSize(shadow[1])}, effectSize(shadow[2])};
    if (const auto outline = fields(attributes["outline"], 2); !outline.empty()) {
        // effectSize lets negative numbers through, which a width cannot use: -3 becomes 0.
        style.text.outline = std::max(0.0, effectSize(outline[0]));
        style.text.outline_colour = effectColour(outline[1]);
    }
    // A colour such as 249003 has been parsed to a number, so both kinds count as given.
    if (const Value& glow = attributes["glow"]; glow.isText() || glow.isNumber())
        style.text.glow = effectColour(glow);
    return style;
}

Ref<Node> createRun(std::string_view text, const RunStyle& style) {
    if (text.empty()) return nullptr;
    const auto node = createWithSystemFont(text, style.font, style.text.size);
    node->setTextColour(style.text.colour);
    node->setShadow(style.text.shadow);
    node->setOutline(style.text.outline_colour, style.text.outline);
    node->setGlow(style.text.glow);
    node->set("info", Table::record({{"text", text},
                                     {"fontName", style.font},
                                     {"fontSize", style.text.size},
                                     {"fontColor", toValue(style.text.colour)}}));
    // Taken before this code has given the node a position, so it tells the size and not the place
    // in the label.
    node->set("b_size", toValue(node->boundingBox()));
    return node;
}

}

void label_div(RichLabel&, LabelElement& element, const RichLabelStyle& defaults) {
    const RunStyle style = styleOf(*element.attributes, defaults);
    // A `div` that closes itself has no content and is treated as an empty text.
    element.charlist = RichLabel::stringToChars(element.content.value_or(""));
    // The font is held by a Ref, as the function outlives this call. Font and size must match
    // those of createRun, or lines would break at the wrong width.
    element.measure = [font = Ref(&Game::current().the<Fonts>().get(style.font)),
                       size = style.text.size](std::string_view text) { return font->width(text, size); };
    element.create_node = [style](std::string_view text) { return createRun(text, style); };
}

}
