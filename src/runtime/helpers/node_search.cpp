/*
 * Searches a node tree breadth first, with one queue walk shared by the searches by tag and by
 * name.
 */
#include "runtime/helpers/node_search.h"

#include <deque>

namespace quest {

namespace {

/// Level by level.
template<class Matches>
Node* find(Node* root, const Matches& matches) {
    std::deque<Node*> next;
    if (root) next.push_back(root);
    for (; !next.empty(); next.pop_front()) {
        Node* node = next.front();
        if (matches(*node)) return node;
        // Children queue up behind the rest of the current level, so a nearer match is found
        // first, and among equally near ones the earlier in the queue.
        for (const Ref<Node>& child : node->children()) next.push_back(child.get());
    }
    return nullptr;
}

}

Node* findNodeByTag(Node* root, int tag) {
    return find(root, [tag](const Node& node) { return node.tag() == tag; });
}

Node* findNodeByName(Node* root, std::string_view name) {
    return find(root, [name](const Node& node) { return node.name() == name; });
}

void publishNodeSearch(Names& names) {
    names.function("findNodeByTag", findNodeByTag);
    names.function("findNodeByName", findNodeByName);
}

}
