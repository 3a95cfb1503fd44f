/*
 * Puts a picture with a text in the place of an empty list and hides it again. The first call that
 * shows it builds a panel and stores panel and label on the parent as empty_con and empty_label.
 * Later calls find them there and change the visibility and the text, so a parent has one panel at
 * most.
 */
#include "window/lists/empty_icon.h"

#include "core/translation.h"
#include "runtime/helpers/factories.h"
#include "runtime/helpers/texture_loaders.h"

namespace quest {

namespace {

constexpr double SIDE = 200, ABOVE_MIDDLE = 10;
constexpr int DEPTH = 10;

/// Holds its file for as long as it is in the scene.
class Picture : public Sprite {
    void entered() override {
        Sprite::entered();
        loader_ = loadSpriteTextureFromCDN(this, PathTool::getPlistImgForDownLoad("bigbg", "bigbg_3"),
                                           ResourcesType::single);
    }
    void exited() override {
        // Pairs with the load in entered: a picture that leaves the scene and comes back loads its
        // file anew.
        if (loader_) loader_->DeleteMe();
        Sprite::exited();
    }

    Ref<ResourcesLoad> loader_;
};

void addPicture(Node& panel, double scale) {
    const auto picture = make<Picture>();
    picture->setAnchor({0.5, 0.5});
    picture->setPosition({SIDE / 2, SIDE / 2});
    picture->setScale(scale);
    panel.addChild(picture);
}

void create(Node& parent, const EmptyIconOptions& options) {
    const Size size = parent.contentSize();
    const auto panel = make<Node>();
    panel->setContentSize({SIDE, SIDE});
    panel->setAnchor({0.5, 0.5});
    // In a parent of 600 by 400 the default is (300, 210).
    panel->setPosition(options.pos.value_or(Point{size.width / 2, size.height / 2 + ABOVE_MIDDLE}));
    parent.addChild(panel, DEPTH);
    addPicture(*panel, options.scale);
    // Anchored at the middle of its lower edge, so an offset of -10 lets the text begin 10 below
    // the panel.
    const auto label = createLabel({.font_size = options.font_size,
                                    .text_colour = options.label_color,
                                    .x = SIDE / 2,
                                    .y = options.offset_y,
                                    .parent = panel.get(),
                                    .anchor = {0.5, 0}});
    parent.set("empty_con", panel);
    parent.set("empty_label", label);
}

}

void commonShowEmptyIcon(Node* parent, bool shown, const EmptyIconOptions& options) {
    if (!parent) return;
    // Hiding what was never shown builds nothing.
    if (shown && !parent->get("empty_con").object<Node>()) create(*parent, options);
    if (Node* panel = parent->get("empty_con").object<Node>()) panel->setVisible(shown);
    Label* label = parent->get("empty_label").object<Label>();
    // The default text stands in for a missing text, not for an empty one.
    if (shown && label) label->setText(options.text ? *options.text : TI18N("暫無數據"));
}

void publishEmptyIcon(Names& names) {
    names.function("commonShowEmptyIcon", commonShowEmptyIcon);
}

}
