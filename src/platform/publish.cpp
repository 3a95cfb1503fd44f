/*
 * Enters node classes and the shared services of the view under text names, so that code can reach
 * them by name. Each type entry gives the class, its base if it names one, and then a chain of
 * constructors, properties, fields and methods. The texts are the interface: renaming a C++ member
 * leaves its users alone, while changing a text breaks whoever looks it up. Nothing here holds
 * state; all of it goes into the Names object passed along.
 */
#include "platform/publish.h"

#include "platform/graphics/sheets.h"
#include "platform/nodes/button.h"
#include "platform/nodes/check_box.h"
#include "platform/nodes/clipping_node.h"
#include "platform/nodes/edit_box.h"
#include "platform/nodes/page_view.h"
#include "platform/nodes/progress_bar.h"
#include "platform/nodes/shapes.h"
#include "platform/nodes/slider.h"
#include "platform/scene/scheduler.h"
#include "platform/scene/screen.h"
#include "platform/scene/touch.h"

namespace quest {

namespace {

void publishNode(Names& names) {
    // Properties with a single accessor, such as boundingBox and children, are given no setter.
    // Node sets both scales in one call, so the lambdas for scaleX and scaleY hand back the other
    // axis as it is: setting scaleX to 2 on a node scaled 1 by 3 calls setScale(2, 3). The lambdas
    // for removal fix those calls to no arguments.
    names.type<Node>("Node")
        .constructor<>()
        .property("name", &Node::name, &Node::setName)
        .property("tag", &Node::tag, &Node::setTag)
        .property("order", &Node::order, &Node::setOrder)
        .property("globalOrder", &Node::globalOrder, &Node::setGlobalOrder)
        .property("position", &Node::position, &Node::setPosition)
        .property("contentSize", &Node::contentSize, &Node::setContentSize)
        .property("anchor", &Node::anchor, &Node::setAnchor)
        .property("scaleX", &Node::scaleX,
                  [](Node& node, double scale) { node.setScale(scale, node.scaleY()); })
        .property("scaleY", &Node::scaleY,
                  [](Node& node, double scale) { node.setScale(node.scaleX(), scale); })
        .property("rotation", &Node::rotation, &Node::setRotation)
        .property("boundingBox", &Node::boundingBox)
        .property("isVisible", &Node::isVisible, &Node::setVisible)
        .property("isShown", &Node::isShown)
        .property("opacity", &Node::opacity, &Node::setOpacity)
        .property("cascadesOpacity", &Node::cascadesOpacity, &Node::setCascadeOpacity)
        .property("colour", &Node::colour, &Node::setColour)
        .property("cascadesColour", &Node::cascadesColour, &Node::setCascadeColour)
        .property("isEnabled", &Node::isEnabled, &Node::setEnabled)
        .property("takesTouches", &Node::takesTouches, &Node::setTouchEnabled)
        .property("swallowsTouches", &Node::swallowsTouches, &Node::setSwallowTouches)
        .property("isRunning", &Node::isRunning)
        .property("parent", &Node::parent)
        .property("children", &Node::children)
        .field("on_enter", &Node::on_enter)
        .field("on_exit", &Node::on_exit)
        .method("addChild", &Node::addChild)
        .method("removeFromParent", [](Node& node) { node.removeFromParent(); })
        .method("removeAllChildren", [](Node& node) { node.removeAllChildren(); })
        .method("childByName", &Node::childByName)
        .method("childByTag", &Node::childByTag)
        .method("descendant", &Node::descendant)
        .method("toWorld", &Node::toWorld)
        .method("toLocal", &Node::toLocal)
        .method("stopAllActions", &Node::stopAllActions);
    // No constructor is entered, so a scene is something to get hold of, for instance through the
    // scene property of Screen, and not to make by this entry.
    names.type<Scene, Node>("Scene");
    names.type<ClippingNode, Node>("ClippingNode")
        .constructor<>()
        .method("setStencil", &ClippingNode::setStencil);
}

void publishPictures(Names& names) {
    // Default arguments aren't part of a constructor's parameter types, so both types are spelled
    // out.
    names.type<ColourLayer, Node>("ColourLayer").constructor<Colour, Size>();
    names.type<DrawingNode, Node>("DrawingNode")
        .constructor<>()
        .method("clear", &DrawingNode::clear)
        .method("line", &DrawingNode::line)
        .method("outline", &DrawingNode::outline)
        .method("polygon", &DrawingNode::polygon);
    // A sprite is made empty and gets its picture afterwards, by frame name from the sheets or by
    // path from the textures. Both ways end in setImage, so the sprite's size follows the rules
    // there.
    names.type<Sprite, Node>("Sprite")
        .constructor<>()
        .method("showFrame",
                [](Sprite& sprite, std::string_view name) { sprite.setImage(theSheets().frame(name)); })
        .method("showFile",
                [](Sprite& sprite, std::string_view path) { sprite.setImage(theTextures().load(path)); });
    names.type<ProgressBar, Sprite>("ProgressBar")
        .property("percent", &ProgressBar::percent, &ProgressBar::setPercent);
    names.type<Label, Node>("Label")
        .constructor<std::string_view, double, std::string_view>()
        .property("text", &Label::text, &Label::setText)
        .property("fontName", &Label::fontName, &Label::setFont)
        .property("fontSize", &Label::fontSize, &Label::setFontSize)
        .property("textColour", &Label::textColour, &Label::setTextColour)
        .property("maxWidth", &Label::maxWidth, &Label::setMaxWidth)
        .property("lineCount", &Label::lineCount);
}

// Layout alone gets a constructor here; the other entries serve to work with widgets that exist
// already. Layout comes before ScrollView, and that before PageView, so each base is entered ahead
// of the types that name it.
void publishWidgets(Names& names) {
    names.type<Layout, Node>("Layout")
        .constructor<Size>()
        .property("isClipping", &Layout::isClipping, &Layout::setClipping)
        .method("setBackgroundColour", &Layout::setBackgroundColour);
    names.type<ScrollView, Layout>("ScrollView")
        .property("content", &ScrollView::content)
        .property("innerSize", &ScrollView::innerSize, &ScrollView::setInnerSize)
        .field("on_scroll", &ScrollView::on_scroll)
        .method("scrollToPercentVertical",
                [](ScrollView& view, double percent, std::optional<double> seconds) {
                    // The seconds may be left out, which then passes 0.
                    view.scrollToPercentVertical(percent, seconds.value_or(0));
                })
        .method("scrollToPercentHorizontal",
                [](ScrollView& view, double percent, std::optional<double> seconds) {
                    view.scrollToPercentHorizontal(percent, seconds.value_or(0));
                });
    names.type<PageView, ScrollView>("PageView")
        .property("currentPage", &PageView::currentPage)
        .property("pageCount", &PageView::pageCount)
        .field("on_turn", &PageView::on_turn)
        .method("scrollToPage", [](PageView& view, size_t position, std::optional<double> seconds) {
            // Here the seconds fall back to 0.3, unlike the plain scrolling methods of ScrollView,
            // which fall back to 0.
            view.scrollToPage(position, seconds.value_or(0.3));
        });
    names.type<Button, Node>("Button")
        .property("title", &Button::title)
        .property("isBright", &Button::isBright, &Button::setBright);
    names.type<CheckBox, Node>("CheckBox")
        .property("isSelected", &CheckBox::isSelected, &CheckBox::setSelected)
        .field("on_change", &CheckBox::on_change);
    // Setting percent by name goes through setPercent: 140 becomes 100, and on_slide isn't called.
    names.type<Slider, Node>("Slider")
        .property("percent", &Slider::percent, &Slider::setPercent)
        .field("on_slide", &Slider::on_slide);
    names.type<EditBox, Layout>("EditBox")
        .property("text", &EditBox::text, &EditBox::setText)
        .property("placeholder", &EditBox::placeholder)
        .method("focus", &EditBox::focus);
}

// The types come first, then the computed names whose values point to objects of these types.
void publishView(Names& names) {
    names.type<Screen>("Screen")
        .property("scene", &Screen::scene)
        .property("frameSize", &Screen::frameSize)
        .property("designSize", &Screen::designSize)
        .property("visibleArea", &Screen::visibleArea);
    // ActionRunner multiplies its seconds by this scale too, so a change made by name also slows
    // or speeds up the actions of nodes.
    names.type<Scheduler>("Scheduler").property("timeScale", &Scheduler::timeScale, &Scheduler::setTimeScale);
    names.type<Textures>("Textures")
        .method("description", &Textures::description)
        .method("removeUnused", &Textures::removeUnused);
    names.type<Touches>("Touches").method("tap", &Touches::tap);
    // The accessor is called when the lambda runs, not while the names are being entered. The
    // value wraps a pointer, so users work on the one shared object and not on a copy.
    names.computed("theScreen", [] { return Value(&theScreen()); });
    names.computed("theScheduler", [] { return Value(&theScheduler()); });
    names.computed("theTextures", [] { return Value(&theTextures()); });
    names.computed("theTouches", [] { return Value(&theTouches()); });
}

}

// publishNode goes first because the pictures and widgets name Node as their base.
void publishPlatform(Names& names) {
    publishNode(names);
    publishPictures(names);
    publishWidgets(names);
    publishView(names);
}

}
