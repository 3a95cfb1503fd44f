/*
 * Puts a filter on a node, or takes it away. The setters for grey, blur, dark and frozen only
 * describe a filter; they meet in one helper that turns "off" into no filter, and
 * setAllChildFilter then walks the tree. The outline is the exception: it is set on a single
 * sprite and does not go down to the children. A node's filter is replaced and not combined with
 * the one before.
 */
#include "runtime/helpers/node_filters.h"

#include "platform/nodes/sprite.h"

namespace quest {

namespace {

/// By the names that the path service has for them.
Filter::Kind kindOf(std::string_view shader) {
    if (shader == "blur_shader") return Filter::BLUR;
    if (shader == "darkness_shader") return Filter::DARK;
    if (shader == "frozen_shader") return Filter::FROZEN;
    // An unknown or empty name falls back to grey.
    return shader == "stroke_shader" ? Filter::OUTLINE : Filter::GREY;
}

void setFilter(bool on, Node* node, Filter filter) {
    // Switching off clears the filter whatever its kind: setChildBlurShader(false, node) also
    // removes a grey one.
    setAllChildFilter(node, on ? std::optional(filter) : std::nullopt);
}

}

void setAllChildFilter(Node* node, const std::optional<Filter>& filter) {
    if (!node) return;
    node->setFilter(filter);
    // Only children present at the time of the call are reached; one added later needs a call of
    // its own.
    for (const Ref<Node>& child : node->children()) setAllChildFilter(child.get(), filter);
}

void setChildUnEnabled(bool on, Node* node, std::optional<Colour> colour) {
    setFilter(on, node, {.kind = Filter::GREY, .colour = colour.value_or(Colour())});
}

void setChildBlurShader(bool on, Node* node) {
    setFilter(on, node, {.kind = Filter::BLUR});
}

void setChildDarkShader(bool on, Node* node, std::optional<Colour> colour) {
    setFilter(on, node, {.kind = Filter::DARK, .colour = colour.value_or(Colour())});
}

void setChildFrozenShader(bool on, Node* node, std::optional<Colour> colour) {
    setFilter(on, node, {.kind = Filter::FROZEN, .colour = colour.value_or(Colour())});
}

void setOutlineStatus(bool on, Node* node, double width, PaletteColour colour) {
    // The cast also gives null for a null node, so one test covers both a missing node and one
    // that is not a sprite.
    auto* picture = dynamic_cast<Sprite*>(node);
    if (!picture) return;
    picture->setFilter(
        on ? std::optional(Filter{.kind = Filter::OUTLINE, .colour = colour.rgb(), .width = width})
           : std::nullopt);
}

void publishNodeFilters(Names& names) {
    names.function("setAllChildFilter",
                   [](Node* node, bool on, std::string_view shader, std::optional<Colour> colour) {
                       setFilter(on, node, {.kind = kindOf(shader), .colour = colour.value_or(Colour())});
                   });
    names.function("setChildUnEnabled", setChildUnEnabled);
    names.function("setChildBlurShader", setChildBlurShader);
    names.function("setChildDarkShader", setChildDarkShader);
    names.function("setChildFrozenShader", setChildFrozenShader);
    names.function("setOutlineStatus", [](std::optional<bool> on, Node* node, std::optional<double> width,
                                          std::optional<PaletteColour> colour) {
        // A call by name that leaves out the switch turns the outline on. The width and colour
        // repeat the header's defaults.
        setOutlineStatus(on.value_or(true), node, width.value_or(0.8), colour.value_or(169));
    });
}

}
