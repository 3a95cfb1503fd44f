/*
 * Walks the layers of the ViewManager from each root down, hands each node to a visitor and prints
 * a total per layer. childNum and showAll share this walk and differ only in the visitor: one
 * prints crowded nodes, the other makes leaves visible.
 */
#include "runtime/diagnostics/node_counts.h"

#include "core/log.h"
#include "platform/nodes/label.h"
#include "runtime/helpers/factories.h"
#include "runtime/view_manager.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>

namespace quest {

namespace {

constexpr size_t MANY = 100;

/// The class of a node.
std::string getCCName(const Node& node) {
    // __cxa_demangle allocates with malloc, so free must release the name. A failure gives null,
    // and then an empty name.
    const std::unique_ptr<char, decltype(&std::free)> name(
        abi::__cxa_demangle(typeid(node).name(), nullptr, nullptr, nullptr), std::free);
    const std::string_view full = name ? name.get() : "";
    // quest::Label becomes Label; without a colon rfind gives npos, and npos + 1 is 0, so the
    // whole name stays.
    return std::string(full.substr(full.rfind(':') + 1));
}

using Visit = std::function<void(Node&)>;

/// How many nodes lie below.
size_t count(Node& node, const Visit& visit) {
    visit(node);
    size_t total = node.children().size();
    // A root with two children, one of which has three, gives 2 + 3 = 5; the root is visited but
    // not counted.
    for (const Ref<Node>& child : node.children()) total += count(*child, visit);
    return total;
}

void countLayers(const Visit& visit) {
    const ViewManager& views = ViewManager::getInstance();
    const std::initializer_list<std::pair<const char*, Node*>> layers = {
        {"scene_layer ", views.scene_layer.get()}, {"effect_layer", views.effect_layer.get()},
        {"ui_layer    ", views.ui_layer.get()},    {"top_layer   ", views.top_layer.get()},
        {"msg_layer   ", views.msg_layer.get()},   {"gm_layer    ", views.gm_layer.get()}};
    for (const auto& [label, layer] : layers) {
        if (!layer) continue;
        // An empty layer counts itself.
        const size_t total = std::max<size_t>(count(*layer, visit), 1);
        print(std::string(label) + "層孩子數:" + std::to_string(total));
    }
}

void logCrowd(Node& node) {
    // Exactly 100 children are still passed over.
    if (node.children().size() <= MANY) return;
    const auto* label = dynamic_cast<Label*>(&node);
    print("all_child\t" + std::to_string(node.children().size()) + "\t" + getCCName(node) + "\tfalse" +
          (label ? "\t" + label->text() : ""));
}

void reveal(Node& node) {
    if (!node.children().empty()) return;
    node.setVisible(true);
    // A node that is no Layout gives null, which showLayoutRect ignores.
    showLayoutRect(dynamic_cast<Layout*>(&node));
}

}

void childNum() {
    countLayers(logCrowd);
}
void showAll() {
    countLayers(reveal);
}

void publishNodeCounts(Names& names) {
    names.function("getCCName", [](Node* node) { return node ? getCCName(*node) : ""; });
    names.function("childNum", childNum);
    names.function("showAll", showAll);
}

}
