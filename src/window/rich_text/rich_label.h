#pragma once

#include "platform/nodes/shapes.h"
#include "platform/nodes/sprite.h"
#include "runtime/helpers/colours.h"
#include "window/rich_text/labelparser.h"

namespace quest {

struct RichLabelStyle {
    std::string fontName = "Arial";
    double fontSize = 20;
    Colour fontColor;
    /// Between two lines.
    double lineSpace = 0;
    /// Lines break there; with 0 they end only at line feeds.
    double maxWidth = 100;
    template<class Visit>
    void members(Visit&& visit) {
        visit("fontName", fontName), visit("fontSize", fontSize), visit("fontColor", fontColor);
        visit("lineSpace", lineSpace), visit("maxWidth", maxWidth);
    }
};

/// Shows a text in markup, see labelparser.h: runs of text in their own styles, links, and images in the
/// line. Runs break between any two characters, but never inside a number.
class RichLabel : public Node {
public:
    explicit RichLabel(const RichLabelStyle& style = {});

    /// Translates the text. Setting the same one again costs next to nothing.
    void setString(std::string_view text);
    /// The text as it was translated.
    const std::string& getString() const { return _currentText; }
    Size getSize() const { return contentSize(); }
    void setMaxWidth(double width, bool relayout = false);
    /// Counts from the next layout on.
    void setLineSpace(double space) { _default.lineSpace = space; }

    struct Link {
        /// The attribute that makes the element a link, and its value; both are empty texts where there is
        /// none.
        std::string flag;
        Value value = "";
        template<class Visit>
        void members(Visit&& visit) {
            visit("flag", flag), visit("value", value);
        }
    };
    using Flags = std::vector<std::string>;
    static inline const Flags LINK_FLAGS = {"href", "click"};
    /// A touch has ended at that point of the world, perhaps on a link. It is a tap unless the finger moved
    /// away.
    using LinkListener = std::function<void(std::string_view flag, const Value& value, RichLabel& label,
                                            Point position, bool is_tap)>;
    /// The touch goes on to what lies below.
    void addTouchLinkListener(LinkListener listener, const Flags& flags = LINK_FLAGS);
    /// A touch has ended anywhere on the text. Takes the place of the link listener, and the other way round.
    void addTouchEventListener(std::function<void(Node& touch_area)> listener);
    /// The link at a point of the container.
    Link isClickByFlag(Point position, const Flags& flags) const;

    /// The nodes that show an element, counted from 1.
    std::optional<std::vector<Ref<Node>>> getElementsWithGroup(size_t index) const;
    /// Draws the outlines of the label and, from level 2 on, of every node in it.
    void debugDraw(int level = 2);

    // For the handlers of elements, see label_handlers.h.
    /// The pieces that stay together in a line, and an empty one behind them.
    static std::vector<std::string_view> stringToChars(std::string_view text);
    /// Reads the last six characters as hexadecimal digits.
    static std::optional<Colour> convertColor(const Value& value);
    /// None for an empty separator.
    static std::vector<std::string> split(std::string_view text, std::string_view separator);
    /// A frame of a loaded sprite sheet or else an image among the game's resources; null if there is
    /// neither.
    static Ref<Sprite> getSprite(const std::string& name);

    /// Where the last touch for the link listener began, in the world.
    std::optional<Point> touch_began;

private:
    friend void publishRichLabel(Names& names);

    void layout_();
    void init_nodes_();
    void draw_underline_();

    RichLabelStyle _default;
    std::string _currentText;
    std::vector<LabelElement> _parsedtable; // points into the text

    // From back to front.
    Ref<DrawingNode> _drawLineNode = make<DrawingNode>();
    Ref<Node> _clickNode = make<Node>();
    Ref<Node> _containerNode = make<Node>();
};

struct RichLabelOptions {
    double font_size = 20;
    PaletteColour colour = Colour();
    Point anchor;
    Point position;
    double line_spacing = 0;
    /// Characters always stand side by side.
    double character_spacing = 0;
    double max_width = 300;
    template<class Visit>
    void members(Visit&& visit) {
        visit("font_size", font_size), visit("colour", colour), visit("anchor", anchor);
        visit("position", position), visit("line_spacing", line_spacing);
        visit("character_spacing", character_spacing), visit("max_width", max_width);
    }
};
/// In the house font.
Ref<RichLabel> createRichLabel(const RichLabelOptions& options = {});

void publishRichLabel(Names& names);

}
