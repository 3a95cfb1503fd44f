/*
 * Builds the nodes of the interface: labels, sprites, scroll views, edit boxes and loading bars.
 * Apart from createWithSystemFont and createCSBNote, which attach nothing, the creators dress a
 * node and hand it to addTo, which attaches it if there is a parent. The node is also returned, so
 * without a parent the caller must keep and attach it. Pictures come through findImage, which
 * chooses between a texture and a frame of a sheet. publishFactories offers the functions to
 * scripts and fills in what they may leave out.
 */
#include "runtime/helpers/factories.h"

#include "core/log.h"
#include "platform/graphics/sheets.h"
#include "platform/nodes/layout_file.h"
#include "platform/nodes/sprite.h"

namespace quest {

namespace {

/// Only a node with both coordinates is placed.
void place(Node& node, std::optional<double> x, std::optional<double> y) {
    if (x && y) node.setPosition({*x, *y});
}

void addTo(Node* parent, const Ref<Node>& node, int depth = 0) {
    if (parent) parent->addChild(node, depth);
}

}

// Only LOADTEXT_TYPE takes the name as a texture of its own; every other value looks it up as a
// frame of the sheets.
Image findImage(std::string_view name, int load_type) {
    return load_type == LOADTEXT_TYPE ? theTextures().load(name) : theSheets().frame(name);
}

Ref<Label> createWithSystemFont(std::string_view text, std::string_view font, double font_size, Size box,
                                HorizontalAlign horizontal, VerticalAlign vertical) {
    const auto label = make<Label>(text, font_size, font);
    // A default Size means that no box was asked for, and the label keeps its own size.
    if (box != Size()) label->setContentSize(box);
    label->setAlignment(horizontal, vertical);
    return label;
}

Ref<Node> createCSBNote(std::string_view layout_path) {
    game_print("加载CSB： " + std::string(layout_path));
    const Ref<LayoutFile> layout = LayoutFile::load(layout_path);
    // A layout that doesn't load gives null, so callers must test the result.
    return layout ? layout->build() : nullptr;
}

Ref<Label> createLabel(const LabelOptions& options) {
    const auto label = make<Label>(options.text, options.font_size, options.font);
    label->setTextColour(options.text_colour.rgba());
    // The width counts only together with a colour.
    if (options.outline_colour) label->setOutline(options.outline_colour->rgba(), options.outline_width);
    label->setAnchor(options.anchor);
    place(*label, options.x, options.y);
    addTo(options.parent, label);
    return label;
}

Ref<Sprite> createImage(const ImageOptions& options) {
    const auto image =
        make<Sprite>(findImage(options.image, options.from_sheet ? LOADTEXT_TYPE_PLIST : LOADTEXT_TYPE));
    image->setNineSlice(options.nine_slice);
    image->setAnchor(options.anchor);
    place(*image, options.x, options.y);
    addTo(options.parent, image, options.depth);
    return image;
}

Ref<Sprite> createSprite(const SpriteOptions& options) {
    const auto sprite = make<Sprite>(findImage(options.image, options.load_type));
    // Unlike createImage, this always sets a position, while the anchor is touched only when one
    // is given.
    sprite->setPosition({options.x, options.y});
    if (options.anchor) sprite->setAnchor(*options.anchor);
    addTo(options.parent, sprite, options.depth);
    return sprite;
}

// No size is set here; a caller that wants the picture stretched sets it afterwards, as
// createLoadingBar does.
Ref<Sprite> createScale9Sprite(std::string_view image, std::optional<double> x, std::optional<double> y,
                               int load_type, Node* parent) {
    const auto sprite = make<Sprite>(findImage(image, load_type));
    sprite->setNineSlice(true);
    place(*sprite, x, y);
    addTo(parent, sprite);
    return sprite;
}

void loadSpriteTexture(Sprite* sprite, std::string_view image, int load_type) {
    // An empty name keeps the present picture.
    if (sprite && !image.empty()) sprite->setImage(findImage(image, load_type));
}

void loadScale9SpriteTexture(Sprite* sprite, std::string_view image, int load_type) {
    loadSpriteTexture(sprite, image, load_type);
    // Set even if the name was empty and the picture stayed.
    if (sprite) sprite->setNineSlice(true);
}

// The opacity is clamped before the cast, which would otherwise wrap: 300 gives 255 and not 44,
// and -5 gives 0.
void showLayoutRect(Layout* layout, int opacity) {
    if (layout)
        layout->setBackgroundColour(Colour{0, 0, 0, static_cast<uint8_t>(std::clamp(opacity, 0, 255))});
}

Ref<ScrollView> createScrollView(double width, double height, double x, double y, Node* parent,
                                 ScrollViewDir direction) {
    // Any direction but horizontal scrolls vertically.
    const bool is_horizontal = direction == ScrollViewDir::horizontal;
    const auto view =
        make<ScrollView>(Size{width, height}, is_horizontal ? ScrollView::HORIZONTAL : ScrollView::VERTICAL);
    view->setPosition({x, y});
    addTo(parent, view);
    return view;
}

Ref<EditBox> createEditBox(const EditBoxOptions& options) {
    const auto box = make<EditBox>(options.size, findImage(options.background, options.load_type));
    box->setFont(build().DEFAULT_FONT);
    box->setFontSize(options.font_size);
    // Edit boxes take rgb(), which reads another table of the palette than the rgba() of
    // createLabel, so one index can give two different colours.
    box->setTextColour(options.font_colour.rgb());
    box->placeholder().setFontSize(options.placeholder_size);
    box->placeholder().setTextColour(options.placeholder_colour.rgb());
    box->placeholder().setText(options.placeholder);
    if (options.position) box->setPosition(*options.position);
    // Without a maximum the limit of EditBox itself stays.
    if (options.max_length) box->setMaxLength(*options.max_length);
    box->setPassword(options.input_flag == InputFlag::PASSWORD);
    // Depth 10 puts the box above siblings at 0, the depth that addTo uses when none is named.
    addTo(options.parent, box, 10);
    return box;
}

LoadingBar createLoadingBar(const LoadingBarOptions& options) {
    const int load_type = options.from_sheet ? LOADTEXT_TYPE_PLIST : LOADTEXT_TYPE;
    const auto background =
        createScale9Sprite(options.background, options.x, options.y, load_type, options.parent);
    background->setContentSize(options.size);
    background->setAnchor(options.anchor);
    // Together with the same setting on the bar, this lets the whole thing fade when the
    // background's opacity changes.
    background->setCascadeOpacity(true);

    const auto bar = make<ProgressBar>(findImage(options.bar, load_type));
    bar->setNineSlice(options.nine_slice);
    // For a size of 200 by 20 the bar is 196 by 16. Held by its left middle at (1, 10), it leaves
    // 1 free on the left, 3 on the right, and 2 above and below.
    bar->setContentSize({options.size.width - 4, options.size.height - 4});
    bar->setAnchor({0, 0.5});
    bar->setPosition({1, options.size.height / 2});
    bar->setCascadeOpacity(true);
    background->addChild(bar);
    // The bar is a child of the background, so moving or removing the background takes it along.
    return {background, bar};
}

void publishFactories(Names& names) {
    names.function("createLabel", createLabel);
    // A missing text becomes empty, and the alignment falls back to left and top.
    names.function("createWithSystemFont",
                   [](std::optional<std::string> text, std::string_view font, double font_size,
                      const Value& box, std::optional<HorizontalAlign> horizontal,
                      std::optional<VerticalAlign> vertical) {
                       return createWithSystemFont(text.value_or(""), font, font_size, fromValue<Size>(box),
                                                   horizontal.value_or(HorizontalAlign::LEFT),
                                                   vertical.value_or(VerticalAlign::TOP));
                   });
    names.function("createCSBNote", createCSBNote);
    names.function("createImage", createImage);
    names.function("createSprite", createSprite);
    names.function("createScale9Sprite", [](std::optional<std::string> image, std::optional<double> x,
                                            std::optional<double> y, std::optional<int> load_type,
                                            Node* parent) {
        // Scripts get their picture from a sheet unless they pass another load type.
        return createScale9Sprite(image.value_or(""), x, y, load_type.value_or(LOADTEXT_TYPE_PLIST), parent);
    });
    // Both loaders take the same parameters, so one wrapper serves them. It copies the operation,
    // because the published function outlives this call. A missing image becomes an empty name,
    // which leaves the picture alone.
    const auto load = [&](std::string_view name, auto operation) {
        names.function(name, [operation](Sprite* sprite, std::optional<std::string> image,
                                         std::optional<int> load_type) {
            operation(sprite, image.value_or(""), load_type.value_or(LOADTEXT_TYPE_PLIST));
        });
    };
    load("loadSpriteTexture", loadSpriteTexture);
    load("loadScale9SpriteTexture", loadScale9SpriteTexture);
    // Without a value 216 of 255 is used, about 85 percent opaque.
    names.function("showLayoutRect", [](Layout* layout, std::optional<int> opacity) {
        showLayoutRect(layout, opacity.value_or(216));
    });
    names.function("createScrollView", [](double width, double height, double x, double y, Node* parent,
                                          std::optional<ScrollViewDir> direction) {
        return createScrollView(width, height, x, y, parent, direction.value_or(ScrollViewDir::vertical));
    });
    names.function("createEditBox", createEditBox);
    names.function("createLoadingBar", createLoadingBar);
}

}
