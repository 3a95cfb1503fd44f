/*
 * Turns the table of a layout file into a tree of parts once, and that tree into new nodes as
 * often as asked. Reading picks a kind for each table, which tells how its node is made, which
 * settings it knows and how it takes children. Settings are kept as pairs of a setter and a value
 * that isn't decoded yet. So a misspelt key is reported on reading, but an unknown choice, such as
 * an alignment, only when nodes are built. Files that were read stay stored by path until forget.
 */
#include "platform/nodes/layout_file.h"

#include "core/translation.h"
#include "platform/graphics/drawing_file.h"
#include "platform/graphics/sheets.h"
#include "platform/nodes/button.h"
#include "platform/nodes/check_box.h"
#include "platform/nodes/edit_box.h"
#include "platform/nodes/page_view.h"
#include "platform/nodes/progress_bar.h"
#include "platform/nodes/slider.h"

#include <algorithm>

namespace quest {

namespace {

using Set = void (*)(Node&, const Value&);

// The cast is unchecked. It holds because a setter is only listed for kinds whose node is a T or
// derives from it, so a row in KINDS must pair its lists with a fitting make.
template<class T>
T& as(Node& node) {
    return static_cast<T&>(node);
}

// A single number serves for both coordinates, so scale = 2 gives {2, 2}.
Point pointOf(const Value& value) {
    if (value.isNumber()) return {value.number(), value.number()};
    return {value[1].number(), value[2].number()};
}

Size sizeOf(const Value& value) {
    return {value[1].number(), value[2].number()};
}

Rect rectOf(const Value& value) {
    return {value[1].number(), value[2].number(), value[3].number(), value[4].number()};
}

// A channel that is left out becomes 255, so {40, 300, -5} gives 40, 255, 0, 255. Clamping comes
// before the cast, as a double outside the range of uint8_t has no defined conversion.
Colour colourOf(const Value& value) {
    const auto channel = [&](int index, double usual) {
        return static_cast<uint8_t>(std::clamp(value[index].number(usual), 0.0, 255.0));
    };
    return {channel(1, 255), channel(2, 255), channel(3, 255), channel(4, 255)};
}

/// A file, or the frame of a sheet.
Image imageOf(const Value& name) {
    if (name.isNothing()) return {};
    return name.text().find('/') != std::string_view::npos ? theTextures().load(name.text())
                                                           : theSheets().frame(name.text());
}

/// `true`, or the part that is stretched.
std::optional<Rect> centreOf(const Value& value) {
    return value.table() ? std::optional(rectOf(value)) : std::nullopt;
}

// Answers the place of the matching choice, counted from 0: "right" among left, centre and right
// gives 2. Callers cast that number to an enum, so the choices must stand in the enum's order.
template<class... Choices>
int choice(const Value& value, const Choices&... choices) {
    int index = 0, chosen = -1;
    ((value.text() == std::string_view(choices) ? chosen = index++ : index++), ...);
    if (chosen < 0) error("\"" + std::string(value.text()) + "\" is none of the choices");
    return chosen;
}

/// What can be said about a node, in the order in which it takes effect.
struct Detail {
    std::string_view name;
    Set set;
};
using Details = std::vector<Detail>;

// Every kind takes these. The name is listed although readPart also keeps it in the part, because
// the list decides which keys are known.
const Details NODE = {
    {"name", [](Node& node, const Value& value) { node.setName(value.text()); }},
    {"tag", [](Node& node, const Value& value) { node.setTag(static_cast<int>(value.integer())); }},
    {"size", [](Node& node, const Value& value) { node.setContentSize(sizeOf(value)); }},
    {"anchor", [](Node& node, const Value& value) { node.setAnchor(pointOf(value)); }},
    {"at", [](Node& node, const Value& value) { node.setPosition(pointOf(value)); }},
    {"scale", [](Node& node, const Value& value) { node.setScale(pointOf(value).x, pointOf(value).y); }},
    {"rotation", [](Node& node, const Value& value) { node.setRotation(value.number()); }},
    {"order", [](Node& node, const Value& value) { node.setOrder(static_cast<int>(value.integer())); }},
    {"visible", [](Node& node, const Value& value) { node.setVisible(value.boolean()); }},
    {"opacity", [](Node& node, const Value& value) { node.setOpacity(static_cast<int>(value.integer())); }},
    {"colour", [](Node& node, const Value& value) { node.setColour(colourOf(value)); }},
    {"touch", [](Node& node, const Value& value) { node.setTouchEnabled(value.boolean()); }},
    {"swallow", [](Node& node, const Value& value) { node.setSwallowTouches(value.boolean()); }},
    {"enabled", [](Node& node, const Value& value) { node.setEnabled(value.boolean()); }},
};

/// The text of a label, or the caption of a button.
template<Label& (*label)(Node&)>
Details textDetails() {
    // The accessor is a template argument because a lambda that captured it would no longer
    // convert to Set, a plain function pointer. The text is set last, after font and outline.
    return {
        {"font", [](Node& node, const Value& value) { label(node).setFont(value.text()); }},
        {"font_size", [](Node& node, const Value& value) { label(node).setFontSize(value.number()); }},
        {"text_colour", [](Node& node, const Value& value) { label(node).setTextColour(colourOf(value)); }},
        {"outline",
         [](Node& node, const Value& value) {
             // Written as {colour, width}; without a width it is 1, as in outline = {{0, 0, 0}}.
             label(node).setOutline(colourOf(value[1]), value[2].number(1));
         }},
        {"text", [](Node& node, const Value& value) { label(node).setText(value.text()); }},
    };
}

Label& itself(Node& node) {
    return as<Label>(node);
}
Label& caption(Node& node) {
    return as<Button>(node).title();
}
Label& placeholder(Node& node) {
    return as<EditBox>(node).placeholder();
}

const Details IMAGE = {
    {"image", [](Node& node, const Value& value) { as<Sprite>(node).setImage(imageOf(value)); }},
    {"nine_slice",
     [](Node& node, const Value& value) {
         as<Sprite>(node).setNineSlice(static_cast<bool>(value), centreOf(value));
     }},
};

const Details PANEL = {
    {"fill", [](Node& node, const Value& value) { as<Layout>(node).setBackgroundColour(colourOf(value)); }},
    {"image", [](Node& node, const Value& value) { as<Layout>(node).setBackgroundImage(imageOf(value)); }},
    {"clipping", [](Node& node, const Value& value) { as<Layout>(node).setClipping(value.boolean()); }},
};

const Details LABEL = {
    {"max_width", [](Node& node, const Value& value) { as<Label>(node).setMaxWidth(value.number()); }},
    {"line_spacing", [](Node& node, const Value& value) { as<Label>(node).setLineSpacing(value.number()); }},
    {"align",
     [](Node& node, const Value& value) {
         as<Label>(node).setAlignment(HorizontalAlign(choice(value, "left", "centre", "right")),
                                      VerticalAlign::CENTRE);
     }},
};

const Details BUTTON = {
    {"images",
     [](Node& node, const Value& value) {
         as<Button>(node).setImages(imageOf(value[1]), imageOf(value[2]), imageOf(value[3]));
     }},
    {"nine_slice",
     [](Node& node, const Value& value) {
         as<Button>(node).setNineSlice(static_cast<bool>(value), centreOf(value));
     }},
};

const Details CHECK_BOX = {
    {"images",
     [](Node& node, const Value& value) {
         as<CheckBox>(node).setImages(imageOf(value[1]), imageOf(value[2]));
     }},
    {"selected", [](Node& node, const Value& value) { as<CheckBox>(node).setSelected(value.boolean()); }},
};

const Details SLIDER = {
    {"images",
     [](Node& node, const Value& value) {
         as<Slider>(node).setImages(imageOf(value[1]), imageOf(value[2]), imageOf(value[3]));
     }},
    {"percent",
     [](Node& node, const Value& value) { as<Slider>(node).setPercent(static_cast<int>(value.integer())); }},
};

const Details BAR = {
    {"percent", [](Node& node, const Value& value) { as<ProgressBar>(node).setPercent(value.number()); }},
};

const Details EDIT_BOX = {
    {"max_length",
     [](Node& node, const Value& value) {
         as<EditBox>(node).setMaxLength(static_cast<size_t>(value.integer()));
     }},
    {"font_size", [](Node& node, const Value& value) { as<EditBox>(node).setFontSize(value.number()); }},
    {"text_colour", [](Node& node, const Value& value) { as<EditBox>(node).setTextColour(colourOf(value)); }},
    {"text", [](Node& node, const Value& value) { as<EditBox>(node).setText(value.text()); }},
    {"placeholder", [](Node& node, const Value& value) { placeholder(node).setText(value.text()); }},
};

const Details SCROLL = {
    {"direction",
     [](Node& node, const Value& value) {
         // The choices count from 0 but Direction starts at 1, so "both" is 2 + 1 = 3, which is
         // BOTH.
         as<ScrollView>(node).setDirection(
             ScrollView::Direction(choice(value, "vertical", "horizontal", "both") + 1));
     }},
    {"inner_size", [](Node& node, const Value& value) { as<ScrollView>(node).setInnerSize(sizeOf(value)); }},
    {"bounce", [](Node& node, const Value& value) { as<ScrollView>(node).setBounce(value.boolean()); }},
};

template<class T>
Ref<Node> makeNode() {
    return make<T>();
}

Details joined(std::initializer_list<Details> lists) {
    Details all;
    for (const Details& list : lists) all.insert(all.end(), list.begin(), list.end());
    return all;
}

}

// What reading and building need to know of one type. A row that gives no add puts children
// directly into the node.
struct LayoutFile::Kind {
    std::string_view type;
    Ref<Node> (*make)();
    Details details;
    void (*add)(Node& parent, Ref<Node> child) = [](Node& parent, Ref<Node> child) {
        parent.addChild(std::move(child));
    };

    static const Kind& of(std::string_view type);
};

// The table is built on the first call and never changes, so parts may keep pointers to its rows.
const LayoutFile::Kind& LayoutFile::Kind::of(std::string_view type) {
    // Children of a scroll view must go into its content, or they would stay put while it scrolls.
    // Pages go through addPage, which also places them.
    const auto intoContent = [](Node& view, Ref<Node> child) {
        as<ScrollView>(view).content().addChild(std::move(child));
    };
    const auto asPage = [](Node& view, Ref<Node> child) { as<PageView>(view).addPage(std::move(child)); };
    // Lists that stand first take effect first. An image gets its picture before a size from NODE,
    // and a scroll view has its size by the time inner_size is measured against it.
    static const std::vector<Kind> KINDS = {
        {"node", makeNode<Node>, NODE},
        {"panel", makeNode<Layout>, joined({PANEL, NODE})},
        {"image", makeNode<Sprite>, joined({IMAGE, NODE})},
        {"label", makeNode<Label>, joined({textDetails<itself>(), LABEL, NODE})},
        {"button", makeNode<Button>, joined({BUTTON, textDetails<caption>(), NODE})},
        {"check_box", makeNode<CheckBox>, joined({CHECK_BOX, NODE})},
        {"slider", makeNode<Slider>, joined({SLIDER, NODE})},
        {"bar", makeNode<ProgressBar>, joined({IMAGE, BAR, NODE})},
        {"edit_box", makeNode<EditBox>, joined({PANEL, EDIT_BOX, NODE})},
        {"scroll", makeNode<ScrollView>, joined({PANEL, NODE, SCROLL}), intoContent},
        {"pages", makeNode<PageView>, joined({PANEL, NODE}), asPage},
    };
    const auto found = std::ranges::find(KINDS, type, &Kind::type);
    if (found == KINDS.end()) error("\"" + std::string(type) + "\" is no type of node");
    return *found;
}

// One node as read, from which any number can be built. The settings hold only what the file
// gives, already in the order in which they take effect, so build needs no lookup by name.
struct LayoutFile::Part {
    const Kind* kind;
    std::string name;
    std::vector<std::pair<Set, Value>> settings;
    std::vector<Part> children;
};

namespace {

/// The layouts that were read, by path.
struct Layouts : Object {
    std::unordered_map<std::string, Ref<LayoutFile>> files;
};

}

// A missing file isn't remembered, so the next load looks for it again. Nor is one whose reading
// throws.
Ref<LayoutFile> LayoutFile::load(std::string_view path) {
    auto& files = Game::current().the<Layouts>().files;
    const std::string name(path);
    if (const auto known = files.find(name); known != files.end()) return known->second;
    const Value description = readDrawingFile(name, translate);
    if (description.isNothing()) return nullptr;
    // The file doesn't know its path until it is read, so the name for errors is passed here.
    const Ref<LayoutFile> file = namingFile(name, [&] { return read(description); });
    file->path_ = name;
    return files[name] = file;
}

void LayoutFile::forget(std::string_view path) {
    Game::current().the<Layouts>().files.erase(std::string(path));
}

Ref<LayoutFile> LayoutFile::read(const Value& description) {
    auto file = make<LayoutFile>();
    file->root_ = std::make_shared<Part>(readPart(description));
    // Needs root_, in which it looks up the nodes that the tracks name.
    file->readAnimations(description["animations"]);
    return file;
}

// Keys with names are settings; numbered ones are children, read in the same way. A description
// without a type becomes a plain "node".
LayoutFile::Part LayoutFile::readPart(const Value& description) {
    if (!description.table()) error("a node is described by a table");
    Part part = {
        &Kind::of(description["type"].text("node")), std::string(description["name"].text()), {}, {}};
    // Goes through the kind's list, not the table, so a label whose text is written before its
    // font_size still gets the font size first. What the file leaves out is never set.
    for (const Detail& detail : part.kind->details)
        if (const Value value = description[detail.name]; !value.isNothing())
            part.settings.emplace_back(detail.set, value);
    // This second pass catches what the first can't see: a key that the kind doesn't know, such as
    // a percent on a label.
    for (const auto& [key, value] : *description.table()) {
        if (key.isNumber())
            part.children.push_back(readPart(value));
        else if (key != Value("type") && key != Value("animations") &&
                 std::ranges::find(part.kind->details, key.text(), &Detail::name) == part.kind->details.end())
            error("a " + std::string(part.kind->type) + " has no \"" + std::string(key.text()) + "\"");
    }
    return part;
}

// Without a table of animations the set is empty, not null. A track for a node that isn't in the
// tree is an error at once, so a renamed node is noticed on reading.
void LayoutFile::readAnimations(const Value& animations) {
    const auto all = std::make_shared<LayoutAnimations>();
    if (animations.table())
        for (const auto& [name, description] : *animations.table()) {
            const auto& animation = (*all)[std::string(name.text())] = LayoutAnimation::read(description);
            for (const auto& track : animation.tracks)
                if (!find(*root_, track.node))
                    error("\"" + track.node + "\" is animated, but no node has that name");
        }
    animations_ = all;
}

// Searches depth first, a part before its children, so of several nodes with one name the first
// found wins.
const LayoutFile::Part* LayoutFile::find(const Part& part, std::string_view name) {
    if (part.name == name) return &part;
    for (const Part& child : part.children)
        if (const Part* found = find(child, name)) return found;
    return nullptr;
}

Ref<Node> LayoutFile::build() const {
    return namingFile(path_, [this] { return build(*root_); });
}

// An unknown name gives null. A part is built without its ancestors, but keeps the position it was
// given within them.
Ref<Node> LayoutFile::build(std::string_view name) const {
    const Part* part = find(*root_, name);
    return part ? namingFile(path_, [part] { return build(*part); }) : nullptr;
}

Ref<Node> LayoutFile::build(const Part& part) {
    Ref<Node> node = part.kind->make();
    // A window fades as a whole.
    node->setCascadeOpacity(true);
    // Settings come before children, so a parent has its size when they are added.
    for (const auto& [set, value] : part.settings) set(*node, value);
    for (const Part& child : part.children) part.kind->add(*node, build(child));
    return node;
}

Ref<Timeline> LayoutFile::timeline(Node& root) const {
    return make<Timeline>(root, animations_);
}

}
