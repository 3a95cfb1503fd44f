/*
 * Gives nodes their drawing order from one count held by the current game, so that a node raised
 * later gets a higher order, and publishes these calls by name.
 */
#include "window/view/common_ui.h"

namespace quest {

namespace {

struct Raised : Object {
    int times = 0;
};

int& raised() {
    return Game::current().the<Raised>().times;
}

}

void CommonUI::setCommonUIZOrder(Node* node) {
    // Raised before use: the first node gets 1, the next 2. A null node leaves the count as it
    // was.
    if (node) node->setOrder(++raised());
}

int CommonUI::getCommonUIZOrder() {
    return raised();
}

void publishCommonUI(Names& names) {
    names.type<CommonUI>("CommonUI")
        .constructor<>()
        .value("close_panel", CommonUI::close_panel)
        .value("close_cur_panel", CommonUI::close_cur_panel)
        .value("close_all_panel", CommonUI::close_all_panel)
        .method("open", [] {})
        .method("setCommonUIZOrder", [](const Value&, Node* node) { CommonUI::setCommonUIZOrder(node); })
        .method("getCommonUIZOrder", [](const Value&) { return CommonUI::getCommonUIZOrder(); });
}

}
