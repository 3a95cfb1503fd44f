/*
 * Builds widgets from layout files and counts, for each layout name, how many are in use.
 * InitTemplateInfo loads a layout whose name is not yet in the table of the current game, builds a
 * root from it, adds one to the count and joins the parent. DeleteMe takes the root apart and
 * gives the count back, and the last one out drops the entry and the loaded layout. In between,
 * the setters act on root_wnd and do nothing without it.
 */
#include "window/view/ui_template.h"

namespace quest {

namespace {

struct Templates : Object {
    struct Entry {
        Ref<LayoutFile> prototype;
        // Widgets opened and not yet deleted. It is 0 for an entry that addTemplate has made until
        // the first widget is counted.
        int count = 0;
    };
    std::unordered_map<std::string, Entry> list;
};

auto& templates() {
    return Game::current().the<Templates>().list;
}

/// A node tells only its own kind how many owners it has.
struct Owners : Node {
    // C++ lets a derived class reach a protected member of its base only through its own type.
    // Named through Owners, the member pointer still has the type of the base that declares it, so
    // it can be applied to a plain Node.
    static uint32_t of(const Node& node) { return (node.*&Owners::refs)(); }
};

}

void UITemplate::InitTemplateInfo(Node* parent, std::string_view layout) {
    if (!layout.empty()) template_name = layout;
    // Must come before clone, which looks the name up with at() and would throw if it were absent.
    if (!isClone()) addTemplate(LayoutFile::load(template_name));
    root_wnd = clone();
    ++templates()[template_name].count;
    is_opening = true;
    // Done before setParent, so that an enter event caused by joining the parent already finds its
    // handler.
    registerNodeScriptHandler();
    setParent(parent);
}

bool UITemplate::isClone() const {
    // True means that the layout of this name is in the table, whether or not this widget has been
    // built.
    return templates().contains(template_name);
}

void UITemplate::addTemplate(Ref<LayoutFile> prototype) {
    if (!prototype) error("there is no layout " + template_name);
    // For a name already there, this swaps the prototype and keeps the count.
    templates()[template_name].prototype = std::move(prototype);
}

Ref<Node> UITemplate::clone() const {
    return templates().at(template_name).prototype->build();
}

void UITemplate::removeTemplate() {
    const auto entry = templates().find(template_name);
    // With two widgets, the first call goes from 2 to 1 and stops here; the second reaches 0 and
    // goes on to erase the entry.
    if (entry == templates().end() || --entry->second.count > 0) return;
    templates().erase(entry);
    LayoutFile::forget(template_name);
}

void UITemplate::DeleteMe() {
    // Clearing the flag while reading it makes a second call, or one before InitTemplateInfo, do
    // nothing, so a widget gives back its count only once.
    if (!std::exchange(is_opening, false)) return;
    root_wnd->removeAllChildren();
    root_wnd->removeFromParent();
    root_wnd = nullptr;
    // Finds the count by template_name, which therefore must not change between InitTemplateInfo
    // and here.
    removeTemplate();
}

void UITemplate::setParent(Node* parent) {
    if (!root_wnd) return;
    // A node has one parent at a time, so it leaves the old one first. With a null parent it stays
    // detached, held by root_wnd.
    root_wnd->removeFromParent();
    if (parent) parent->addChild(root_wnd);
}

void UITemplate::setEnabled(bool enabled) {
    if (!root_wnd || enabled_ == enabled) return;
    enabled_ = enabled;
    root_wnd->setEnabled(enabled);
}

void UITemplate::setVisible(bool visible) {
    if (!root_wnd || visible_ == visible) return;
    visible_ = visible;
    root_wnd->setVisible(visible);
    // Read from the root before the next line disables it. A widget that was disabled when hidden
    // is therefore still disabled when shown again.
    if (!visible) enabled_ = root_wnd->isEnabled();
    root_wnd->setEnabled(visible && enabled_);
}

void UITemplate::addChild(Ref<Node> child) {
    if (root_wnd) root_wnd->addChild(std::move(child));
}
void UITemplate::removeChild(Node* child) {
    if (root_wnd) root_wnd->removeChild(child);
}
void UITemplate::removeAllChildren() {
    if (root_wnd) root_wnd->removeAllChildren();
}
void UITemplate::setPosition(Point position) {
    if (root_wnd) root_wnd->setPosition(position);
}
Point UITemplate::getPosition() const {
    return root_wnd ? root_wnd->position() : Point();
}

void UITemplate::registerNodeScriptHandler() {
    if (!root_wnd) return;
    // The hook is looked at when the event comes, so it may be set after the widget was built.
    root_wnd->on_enter = whileAlive(this, [this] { runHook(*this, onEnter, "onEnter"); });
    root_wnd->on_exit = whileAlive(this, [this] { runHook(*this, onExit, "onExit"); });
}

uint32_t UITemplate::getReferenceCount() const {
    return root_wnd ? Owners::of(*root_wnd) : 0;
}

void publishUITemplate(Names& names) {
    auto type = names.type<UITemplate>("UITemplate");
    publishHook(type, "onEnter", &UITemplate::onEnter);
    publishHook(type, "onExit", &UITemplate::onExit);
    type.constructor<>()
        .field("template_name", &UITemplate::template_name)
        .field("root_wnd", &UITemplate::root_wnd)
        .field("is_opening", &UITemplate::is_opening)
        .method("InitTemplateInfo",
                [](UITemplate& widget, Node* parent, std::optional<std::string> layout) {
                    // A missing layout becomes an empty text, which leaves template_name as it is.
                    widget.InitTemplateInfo(parent, layout.value_or(""));
                })
        .method("setParent", &UITemplate::setParent)
        .method("setEnabled", &UITemplate::setEnabled)
        .method("getEnabled", &UITemplate::getEnabled)
        .method("setVisible", &UITemplate::setVisible)
        .method("getVisible", &UITemplate::getVisible)
        .method("addChild", &UITemplate::addChild)
        .method("removeChild", &UITemplate::removeChild)
        .method("removeAllChildren", &UITemplate::removeAllChildren)
        .method("setPosition", &UITemplate::setPosition)
        .method("getPosition", &UITemplate::getPosition)
        .method("registerNodeScriptHandler", &UITemplate::registerNodeScriptHandler)
        .method("getReferenceCount", &UITemplate::getReferenceCount)
        .method("addTemplate", &UITemplate::addTemplate)
        .method("removeTemplate", &UITemplate::removeTemplate)
        .method("__clone", &UITemplate::clone)
        .method("__isClone", &UITemplate::isClone)
        .method("DeleteMe", &UITemplate::DeleteMe);
}

}
