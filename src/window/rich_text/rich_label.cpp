/*
 * Shows a text in markup as a node with three layers: underlines, a touch area and the runs and
 * images. Setting a text translates it, parses it into elements and lays them out: handlers
 * prepare the elements, RichLines breaks and places them, and underlines are drawn from the
 * finished boxes. The elements stay in the label, where touches are later matched against their
 * nodes and attributes. They view the label's current text, so text and elements have to change
 * together. The end of the code offers the label by name.
 */
#include "window/rich_text/rich_label.h"

#include "core/build_globals.h"
#include "core/paths.h"
#include "core/strings.h"
#include "core/translation.h"
#include "platform/graphics/sheets.h"
#include "platform/scene/touch.h"
#include "platform/system/files.h"
#include "services/tips_format.h"
#include "value/utf8.h"
#include "window/rich_text/label_handlers.h"
#include "window/rich_text/rich_lines.h"

#include <algorithm>
#include <charconv>
#include <numbers>

namespace quest {

namespace {

constexpr size_t LONGEST_NUMBER = 20; // digits that stay together
constexpr double TAP = 20;            // how far the finger may move on either axis
constexpr std::string_view DEBUG_DRAWING = "richlabel.debug.drawnodes";

// Length in bytes of the next piece that a line break may not split. A number stays whole up to 20
// digits, so one of 25 gives pieces of 20 and 5; otherwise it is a single character. The text must
// not be empty.
size_t pieceLength(std::string_view text) {
    const std::string_view start = text.substr(0, LONGEST_NUMBER);
    const size_t digits = std::min(start.find_first_not_of("0123456789"), start.size());
    if (digits > 0) return digits;
    size_t length = 0;
    nextCharacter(text, length);
    return length;
}

/// Two hexadecimal digits.
std::optional<uint8_t> colourPart(std::string_view digits) {
    uint8_t part = 0;
    // The caller must provide two readable characters. Comparing the end as well refuses `1g`,
    // where reading stops after one digit.
    const auto [end, fault] = std::from_chars(digits.data(), digits.data() + 2, part, 16);
    if (fault != std::errc() || end != digits.data() + 2) return std::nullopt;
    return part;
}

std::vector<Point> dot(Point middle, double radius) {
    constexpr int CORNERS = 12;
    std::vector<Point> corners;
    for (int corner = 0; corner < CORNERS; ++corner) {
        const double angle = 2 * std::numbers::pi * corner / CORNERS;
        corners.push_back(middle + Point{std::cos(angle), std::sin(angle)} * radius);
    }
    return corners;
}

// The edges count as inside.
bool isOn(const Rect& area, Point point) {
    return point.x >= area.x && point.x <= area.right() && point.y >= area.y && point.y <= area.top();
}

}

RichLabel::RichLabel(const RichLabelStyle& style) : _default(style) {
    setCascadeOpacity(true);
    setCascadeColour(true);
    // The layers must cascade too, or the label's opacity and colour would stop at them and not
    // reach the runs.
    for (const Ref<Node>& layer : {Ref<Node>(_drawLineNode), _clickNode, _containerNode}) {
        layer->setCascadeOpacity(true);
        layer->setCascadeColour(true);
        addChild(layer);
    }
}

void RichLabel::setString(std::string_view text) {
    std::string translated = TI18N(text);
    // Compares after translation. An unchanged text keeps its nodes and is not laid out again.
    if (translated == _currentText) return;
    // Must come before the parse, since the elements point into this string and not into a
    // temporary one.
    _currentText = std::move(translated);
    _parsedtable = labelparser::parse(_currentText);
    layout_();
}

// Without relayout the width waits for the next layout, which setting the same text again does not
// bring about.
void RichLabel::setMaxWidth(double width, bool relayout) {
    _default.maxWidth = width;
    if (relayout) layout_();
}

// Builds the nodes anew from the parsed elements, so a change of style needs no new parse. The
// order matters: nodes are prepared, broken into lines, placed, and only then underlined.
void RichLabel::layout_() {
    init_nodes_();
    _containerNode->removeAllChildren();
    RichLines lines(_default.maxWidth);
    for (LabelElement& element : _parsedtable) {
        lines.add(element);
        // A run's nodes must be there once its element has been added to the lines, because they
        // become children right here.
        for (const Ref<Node>& node : element.nodes) _containerNode->addChild(node);
    }
    const Size size = lines.place(_default.lineSpace);
    setContentSize(size);
    // The touch area takes the size of the text, so it has to follow each layout.
    _clickNode->setContentSize(size);
    _drawLineNode->setContentSize(size);
    draw_underline_();
}

void RichLabel::init_nodes_() {
    for (LabelElement& element : _parsedtable) {
        // label_img appends its node, so without this a second layout would show images twice.
        element.nodes.clear();
        if (const LabelHandler* handler = loadLabelParser_(element.labelname))
            handler->prepare(*this, element, _default);
    }
}

// Reads the boxes of placed nodes, so it must run after the lines are placed. A link broken over
// three lines has three nodes and gets three underlines.
void RichLabel::draw_underline_() {
    _drawLineNode->clear();
    for (const LabelElement& element : _parsedtable) {
        if (!element.attribute("href")) continue;
        const Colour colour = convertColor(element.attribute("fontcolor")).value_or(_default.fontColor);
        for (const Ref<Node>& node : element.nodes) {
            const Rect box = node->boundingBox();
            // A box at (10, 20) that is 50 wide gets a line from (10, 19) to (61, 19).
            _drawLineNode->line({box.x, box.y - 1}, {box.right() + 1, box.y - 1}, 2, colour);
        }
    }
}

// The listener is called at the end of a touch even if no link was hit or the finger moved away.
// It has to look at the flag and the tap argument itself. A later call of this or of
// addTouchEventListener replaces it.
void RichLabel::addTouchLinkListener(LinkListener listener, const Flags& flags) {
    _clickNode->setTouchEnabled(true);
    // Lets what lies below, such as a list that scrolls, have the touch as well.
    _clickNode->setSwallowTouches(false);
    _clickNode->on_touch =
        whileAlive(this, [this, listener = std::move(listener), flags](Node&, Touch& touch) {
            if (touch.phase == Touch::BEGAN) touch_began = touch.position;
            if (touch.phase != Touch::ENDED || !listener) return;
            // The nodes' boxes are in the container's coordinates, so the touch is converted
            // first.
            const Link link = isClickByFlag(_containerNode->toLocal(touch.position), flags);
            const Point way = touch.position - touch.start;
            // A way of (10, -20) is still a tap, one of (21, 0) is not.
            const bool is_tap = std::abs(way.x) <= TAP && std::abs(way.y) <= TAP;
            listener(link.flag, link.value, *this, touch.position, is_tap);
        });
}

void RichLabel::addTouchEventListener(std::function<void(Node&)> listener) {
    _clickNode->setTouchEnabled(true);
    _clickNode->on_touch = [listener = std::move(listener)](Node& touch_area, Touch& touch) {
        if (touch.phase == Touch::ENDED && listener) listener(touch_area);
    };
}

// Takes a point in the container's coordinates. Elements are tried in the order of the text, and
// for an element with several of the flags the one listed first wins. An attribute whose value is
// false does not count. Without a hit the link is empty.
RichLabel::Link RichLabel::isClickByFlag(Point position, const Flags& flags) const {
    for (const LabelElement& element : _parsedtable) {
        const auto flag = std::ranges::find_if(
            flags, [&](const std::string& name) { return bool(element.attribute(name)); });
        if (flag == flags.end()) continue;
        for (const Ref<Node>& node : element.nodes)
            if (isOn(node->boundingBox(), position)) return {*flag, element.attribute(*flag)};
    }
    return {};
}

std::optional<std::vector<Ref<Node>>> RichLabel::getElementsWithGroup(size_t index) const {
    // Counts from 1. Zero must be refused, as the subtraction below would wrap around.
    if (index < 1 || index > _parsedtable.size()) return std::nullopt;
    return _parsedtable[index - 1].nodes;
}

// Cuts `第12關` into `第`, `12`, `關` and an empty piece. The pieces are views into the text.
std::vector<std::string_view> RichLabel::stringToChars(std::string_view text) {
    std::vector<std::string_view> pieces;
    // Three bytes is the usual length of a Chinese character in UTF-8; two more leave room for the
    // empty piece at the end.
    pieces.reserve(text.size() / 3 + 2);
    for (; !text.empty(); text.remove_prefix(pieces.back().size()))
        pieces.push_back(text.substr(0, pieceLength(text)));
    // What is left is empty by now, so even an empty text gives one piece.
    pieces.push_back(text);
    return pieces;
}

// Reads the last six characters, so `249003`, `#249003` and `0xff249003` all give red 36, green
// 144 and blue 3. Shorter forms such as `#fff` give nothing, and callers then use their default.
std::optional<Colour> RichLabel::convertColor(const Value& value) {
    if (!value.isText() && !value.isNumber()) return std::nullopt;
    const std::string text = toText(value);
    if (text.size() < 6) return std::nullopt;
    const std::string_view digits = std::string_view(text).substr(text.size() - 6);
    const auto red = colourPart(digits), green = colourPart(digits.substr(2)),
               blue = colourPart(digits.substr(4));
    if (!red || !green || !blue) return std::nullopt;
    return Colour{*red, *green, *blue};
}

std::vector<std::string> RichLabel::split(std::string_view text, std::string_view separator) {
    // An empty separator gives no parts, not even the text itself.
    return separator.empty() ? std::vector<std::string>() : Split(text, separator);
}

Ref<Sprite> RichLabel::getSprite(const std::string& name) {
    // A frame in a loaded sheet goes before a file of the same name.
    if (theSheets().has(name)) return make<Sprite>(theSheets().frame(name));
    // The name may come straight from markup, so staysInside is asked before the file is looked up
    // or loaded. Null if neither source has it.
    return staysInside(name) && theFiles().exists(name) ? make<Sprite>(theTextures().load(name)) : nullptr;
}

void RichLabel::debugDraw(int level) {
    constexpr Colour RED = {255, 0, 0, 128}, GREEN = {0, 255, 0, 128}, BLUE = {0, 0, 255, 128};
    const auto drawingOn = [](Node& layer) -> DrawingNode& {
        // Takes away the drawing of an earlier call, so that outlines do not pile up.
        layer.removeChild(layer.childByName(DEBUG_DRAWING));
        const auto drawing = make<DrawingNode>();
        drawing->setName(DEBUG_DRAWING);
        layer.addChild(drawing);
        return *drawing;
    };
    const Size size = contentSize();
    drawingOn(*_drawLineNode).outline({0, 0, size.width, size.height}, 1, BLUE);
    drawingOn(*_clickNode).outline({0, 0, size.width, size.height}, 1, GREEN);
    DrawingNode& own = drawingOn(*this);
    own.outline({0, 0, size.width, size.height}, 1, RED);
    own.polygon(dot({anchor().x * size.width, anchor().y * size.height}, 5), RED);
    // Made before the level is tested, so a call with level 1 also clears the boxes that a higher
    // level drew.
    DrawingNode& nodes = drawingOn(*_containerNode);
    if (level <= 1) return;
    for (const LabelElement& element : _parsedtable) {
        for (const Ref<Node>& node : element.nodes) {
            nodes.outline(node->boundingBox(), 1, BLUE);
            nodes.polygon(dot(node->position(), 2), BLUE);
        }
    }
}

// The label starts without a text. Anchor and position are set apart because the style does not
// hold them.
Ref<RichLabel> createRichLabel(const RichLabelOptions& options) {
    const auto label = make<RichLabel>(RichLabelStyle{.fontName = build().DEFAULT_FONT,
                                                      .fontSize = options.font_size,
                                                      .fontColor = options.colour.rgb(),
                                                      .lineSpace = options.line_spacing,
                                                      .maxWidth = options.max_width});
    label->setAnchor(options.anchor);
    label->setPosition(options.position);
    return label;
}

void publishRichLabel(Names& names) {
    names.type<RichLabel, Node>("RichLabel")
        .constructor<RichLabelStyle>()
        .field("_default", &RichLabel::_default)
        .property("_maxWidth", [](RichLabel& label) { return label._default.maxWidth; })
        .property("_currentText", &RichLabel::getString)
        .property("_currentWidth", [](RichLabel& label) { return label.getSize().width; })
        .property("_currentHeight", [](RichLabel& label) { return label.getSize().height; })
        .property(
            "_parsedtable", [](RichLabel & label) -> const auto& { return label._parsedtable; })
        .field("_drawLineNode", &RichLabel::_drawLineNode)
        .field("touch_began", &RichLabel::touch_began)
        .field("_clickNode", &RichLabel::_clickNode)
        .field("_containerNode", &RichLabel::_containerNode)
        .method("setString",
                [](RichLabel& label, const Value& text) { label.setString(text ? toText(text) : ""); })
        .method("getString", &RichLabel::getString)
        .method("getSize", &RichLabel::getSize)
        .method("setMaxWidth", &RichLabel::setMaxWidth)
        .method("setLineSpace", &RichLabel::setLineSpace)
        .method(
            "addTouchLinkListener",
            [](RichLabel& label, RichLabel::LinkListener listener, std::optional<RichLabel::Flags> flags) {
                // By name the flags may be left out.
                label.addTouchLinkListener(std::move(listener), flags.value_or(RichLabel::LINK_FLAGS));
            })
        .method("addTouchEventListener",
                [](RichLabel& label, std::function<void(Value, Value, Node*)> listener) {
                    label.addTouchEventListener([listener](Node& area) {
                        // The listener by name expects the touched node as its third argument, so
                        // two empty values go first.
                        if (listener) listener({}, {}, &area);
                    });
                })
        .method("isClickByFlag", &RichLabel::isClickByFlag)
        .method("getElementsWithGroup", &RichLabel::getElementsWithGroup)
        .method("convertColor", [](RichLabel&, const Value& value) { return RichLabel::convertColor(value); })
        .method("stringToChars",
                [](RichLabel&, std::string_view text) { return RichLabel::stringToChars(text); })
        .method("split",
                [](RichLabel&, std::string_view text, std::string_view separator) {
                    // By name an empty separator gives false, where the C++ function gives an
                    // empty list.
                    return separator.empty() ? Value(false) : toValue(RichLabel::split(text, separator));
                })
        .method("getSprite", [](RichLabel&, const std::string& name) { return RichLabel::getSprite(name); })
        .method("printf", [](RichLabel&, std::string_view format,
                             Args values) { return "RichLabel# " + tipsFormat(format, values); })
        .method("debugDraw",
                [](RichLabel& label, std::optional<int> level) { label.debugDraw(level.value_or(2)); })
        .method("DeleteMe", [](RichLabel&) {});
    names.function("createRichLabel", createRichLabel);
}

}
