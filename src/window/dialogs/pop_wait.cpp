/*
 * Lays a touch-catching layer over the screen during a wait, with a turning icon unless it is
 * transparent. show attaches it to a parent; dismiss marks it as gone at once and removes it a
 * little later. The mark is never reset, so another wait needs a new PopWait.
 */
#include "window/dialogs/pop_wait.h"

#include "platform/scene/action.h"
#include "runtime/device/display.h"
#include "runtime/helpers/factories.h"
#include "runtime/helpers/timing.h"
#include "services/path_tool.h"

namespace quest {

namespace {

constexpr int ORDER = 19;
constexpr uint8_t DIMMED = 125;
constexpr double TURN_SECONDS = 2;

}

PopWait::PopWait(bool transparent)
    : ColourLayer({0, 0, 0, transparent ? uint8_t(0) : DIMMED}, display().size) {
    setTouchEnabled(true);
    if (transparent) return;
    const auto icon = createSprite({.image = PathTool::getTargetRes("common", "common_waiting"),
                                    .x = display().cx,
                                    .y = display().cy,
                                    .parent = this,
                                    .load_type = LOADTEXT_TYPE});
    icon->runAction(act::repeatForever(act::rotateBy(TURN_SECONDS, 360)));
}

Ref<PopWait> PopWait::show(Node& parent) {
    parent.addChild(this, ORDER);
    // Cancels the parent's own offset, so the layer starts at the screen's origin wherever the
    // parent is.
    setPosition(parent.toLocal({}));
    return this;
}

void PopWait::dismiss() {
    // Further calls do nothing, so one removal is scheduled at most.
    if (std::exchange(_dismiss, true)) return;
    delayOnce(whileAlive(this, [this] { removeFromParent(); }), 0);
}

void publishPopWait(Names& names) {
    names.type<PopWait, ColourLayer>("PopWait")
        .constructor<bool>()
        .method("show", &PopWait::show)
        .method("isShow", &PopWait::isShow)
        .method("dismiss", &PopWait::dismiss);
}

}
