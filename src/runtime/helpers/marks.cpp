/*
 * Hangs a red dot on a node and lines one node up beside another. The dot is made on the first
 * call that wants it shown and is kept in the node's "red_point" entry, so later calls find it
 * there and only switch its visibility. Hiding a dot that was never shown makes nothing.
 */
#include "runtime/helpers/marks.h"

#include "platform/graphics/sheets.h"
#include "platform/nodes/sprite.h"
#include "services/path_tool.h"

namespace quest {

namespace {

constexpr double SMALL_DOT = 5.0 / 7;
constexpr int LARGE = 2;

Ref<Sprite> makeRedPoint(const Node& node, const RedPointOptions& options) {
    const auto dot = make<Sprite>(theSheets().frame(PathTool::getResFrame("common", "common_1014")));
    // The dot's own upper right corner is the anchor, so with offsets of 0 it lies inside the
    // node's corner.
    dot->setAnchor({1, 1});
    dot->setPosition({node.contentSize().width + options.x, node.contentSize().height + options.y});
    dot->setScale(options.kind == LARGE ? 1 : SMALL_DOT);
    return dot;
}

}

void addRedPointToNodeByStatus(Node* node, bool shown, const RedPointOptions& options) {
    if (!node) return;
    Node* dot = node->get("red_point").object<Node>();
    if (!dot && shown) {
        const auto made = makeRedPoint(*node, options);
        node->addChild(made, options.depth);
        node->set("red_point", made);
        dot = made.get();
    }
    if (dot) dot->setVisible(shown);
}

void appendToTarget(Node* target, Node* node, double x, double y) {
    if (!target || !node) return;
    // Anchors and scale are left out of the sum: a target at 100 that is 40 wide, with x = 5, puts
    // the node at 145.
    node->setPosition({target->position().x + target->contentSize().width + x, target->position().y + y});
}

void publishMarks(Names& names) {
    names.function("addRedPointToNodeByStatus",
                   [](Node* node, const Value& shown, const RedPointOptions& options) {
                       addRedPointToNodeByStatus(node, shown == Value(true), options);
                   });
    names.function("appendToTarget",
                   [](Node* target, Node* node, std::optional<double> x, std::optional<double> y) {
                       appendToTarget(target, node, x.value_or(0), y.value_or(0));
                   });
}

}
