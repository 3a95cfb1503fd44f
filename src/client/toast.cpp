/*
 * Shows a text in a box on the message layer, where it rises, waits, fades and removes itself. A
 * handle to the latest box lets the next text take its place.
 */
#include "client/toast.h"

#include "core/build_globals.h"
#include "platform/scene/action.h"
#include "runtime/helpers/factories.h"
#include "runtime/view_manager.h"
#include "services/feature_functions.h"

namespace quest {

namespace {

constexpr double MOST_WIDTH = 560;
constexpr Size MARGIN = {60, 24};

/// The toast that shows now.
struct Toast : Object {
    Handle<Node> node;
};

void show(std::string_view text) {
    Handle<Node>& last = Game::current().the<Toast>().node;
    if (last) last->removeFromParent();

    const auto label = createLabel({.font_size = 24, .text = std::string(text), .anchor = {0.5, 0.5}});
    // The limit comes before the size is read, as the box is fitted to the wrapped text: a label
    // of 300 by 30 gets a box of 360 by 54.
    label->setMaxWidth(MOST_WIDTH);
    label->setAlignment(HorizontalAlign::CENTRE);
    const Size size = {label->contentSize().width + MARGIN.width,
                       label->contentSize().height + MARGIN.height};
    const auto toast = createScale9Sprite("common_1056", build().SCREEN_WIDTH / 2, build().SCREEN_HEIGHT / 2);
    toast->setContentSize(size);
    // Without this the label would not fade with its box.
    toast->setCascadeOpacity(true);
    label->setPosition({size.width / 2, size.height / 2});
    toast->addChild(label);
    ViewManager::getInstance().addToLayerByTag(toast, ViewMgrTag::MSG_TAG);
    toast->runAction(act::sequence({act::moveBy(0.3, {0, 80}, ease::sineOut), act::delay(1.2),
                                    act::fadeOut(0.3), act::removeFromParent()}));
    last = toast;
}

}

void installToast() {
    FeatureFunctions::getInstance().message = show;
}

}
