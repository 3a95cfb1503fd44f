#pragma once

#include "core/build_globals.h"
#include "core/constants.h"
#include "platform/nodes/edit_box.h"
#include "platform/nodes/progress_bar.h"
#include "platform/nodes/scroll_view.h"
#include "runtime/helpers/colours.h"
#include "services/constants.h"

namespace quest {

// What screens are built from in code, with the defaults of the house. A node is added to its parent if that
// is there; otherwise it belongs to the caller.

/// An image file of its own, or a frame of a sprite sheet, by the load type.
Image findImage(std::string_view name, int load_type);

struct LabelOptions {
    double font_size = 20;
    PaletteColour text_colour;
    std::optional<PaletteColour> outline_colour;
    std::optional<double> x, y;
    std::string text;
    Node* parent = nullptr;
    double outline_width = 1;
    Point anchor;
    std::string font = build().DEFAULT_FONT;
    template<class Visit>
    void members(Visit&& visit) {
        visit("font_size", font_size), visit("text_colour", text_colour),
            visit("outline_colour", outline_colour);
        visit("x", x), visit("y", y), visit("text", text), visit("parent", parent);
        visit("outline_width", outline_width), visit("anchor", anchor), visit("font", font);
    }
};
Ref<Label> createLabel(const LabelOptions& options);
/// A label in any font; the text is laid out in the box if one is given.
Ref<Label> createWithSystemFont(std::string_view text, std::string_view font, double font_size, Size box = {},
                                HorizontalAlign horizontal = HorizontalAlign::LEFT,
                                VerticalAlign vertical = VerticalAlign::TOP);
/// The nodes of a layout file; null if there is none.
Ref<Node> createCSBNote(std::string_view layout_path);

struct ImageOptions {
    Node* parent = nullptr;
    std::string image;
    std::optional<double> x, y;
    Point anchor = {0.5, 0.5};
    bool from_sheet = false;
    int depth = 0;
    bool nine_slice = false;
    template<class Visit>
    void members(Visit&& visit) {
        visit("parent", parent), visit("image", image), visit("x", x), visit("y", y), visit("anchor", anchor);
        visit("from_sheet", from_sheet), visit("depth", depth), visit("nine_slice", nine_slice);
    }
};
Ref<Sprite> createImage(const ImageOptions& options);

struct SpriteOptions {
    std::string image;
    double x = 0, y = 0;
    Node* parent = nullptr;
    std::optional<Point> anchor;
    int load_type = LOADTEXT_TYPE_PLIST;
    int depth = 0;
    template<class Visit>
    void members(Visit&& visit) {
        visit("image", image), visit("x", x), visit("y", y), visit("parent", parent), visit("anchor", anchor);
        visit("load_type", load_type), visit("depth", depth);
    }
};
Ref<Sprite> createSprite(const SpriteOptions& options);
Ref<Sprite> createScale9Sprite(std::string_view image = {}, std::optional<double> x = std::nullopt,
                               std::optional<double> y = std::nullopt, int load_type = LOADTEXT_TYPE_PLIST,
                               Node* parent = nullptr);
/// Does nothing without a sprite or an image.
void loadSpriteTexture(Sprite* sprite, std::string_view image, int load_type = LOADTEXT_TYPE_PLIST);
void loadScale9SpriteTexture(Sprite* sprite, std::string_view image, int load_type = LOADTEXT_TYPE_PLIST);

/// Fills a layout with black, which dims what lies below.
void showLayoutRect(Layout* layout, int opacity = 216);

/// Touched, bouncing and without a scroll bar; as large inside as outside.
Ref<ScrollView> createScrollView(double width, double height, double x, double y, Node* parent,
                                 ScrollViewDir direction = ScrollViewDir::vertical);

/// What a phone's keyboard is told; only a password makes a difference here.
enum class InputFlag {
    PASSWORD,
    SENSITIVE,
    CAPITAL_WORDS,
    CAPITAL_SENTENCES,
    CAPITAL_CHARACTERS,
    LOWER_CASE
};
struct EditBoxOptions {
    Node* parent = nullptr;
    std::string background;
    Size size = {100, 30};
    PaletteColour font_colour;
    double font_size = 20;
    PaletteColour placeholder_colour = 5;
    double placeholder_size = 20;
    std::string placeholder;
    std::optional<Point> position;
    /// In characters.
    std::optional<size_t> max_length;
    int load_type = LOADTEXT_TYPE;
    /// A desktop has one kind of keyboard.
    Value input_mode;
    InputFlag input_flag = InputFlag::CAPITAL_WORDS;
    Value return_kind;
    template<class Visit>
    void members(Visit&& visit) {
        visit("parent", parent), visit("background", background), visit("size", size);
        visit("font_colour", font_colour), visit("font_size", font_size);
        visit("placeholder_colour", placeholder_colour), visit("placeholder_size", placeholder_size);
        visit("placeholder", placeholder), visit("position", position), visit("max_length", max_length);
        visit("load_type", load_type), visit("input_mode", input_mode), visit("input_flag", input_flag);
        visit("return_kind", return_kind);
    }
};
Ref<EditBox> createEditBox(const EditBoxOptions& options);

struct LoadingBarOptions {
    std::string background, bar;
    Size size;
    Node* parent = nullptr;
    Point anchor = {0.5, 0.5};
    double x = 0, y = 0;
    bool from_sheet = false;
    bool nine_slice = true;
    template<class Visit>
    void members(Visit&& visit) {
        visit("background", background), visit("bar", bar), visit("size", size), visit("parent", parent);
        visit("anchor", anchor), visit("x", x), visit("y", y);
        visit("from_sheet", from_sheet), visit("nine_slice", nine_slice);
    }
};
struct LoadingBar {
    Ref<Sprite> background;
    Ref<ProgressBar> bar;
    template<class Visit>
    void members(Visit&& visit) {
        visit("background", background), visit("bar", bar);
    }
};
LoadingBar createLoadingBar(const LoadingBarOptions& options);

void publishFactories(Names& names);

}
