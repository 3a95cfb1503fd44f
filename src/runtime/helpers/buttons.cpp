/*
 * Turns raw touches on a node into taps, with the animation, sound and limits that TapOptions asks
 * for. registerButtonEventListener installs a touch handler: each touch may go to the scale
 * animation, and the end of a touch goes to handleTap, which filters it, plays the sound and then
 * calls back. The node itself remembers the time of its last accepted tap. handleTouchEnded uses
 * the same handler slot, so the later of two registrations replaces the earlier one.
 */
#include "runtime/helpers/buttons.h"

#include "platform/scene/action.h"
#include "runtime/device/audio_manager.h"
#include "services/game_net.h"

#include <cmath>

namespace quest {

namespace {

constexpr double DRAG_DISTANCE = 20;

// Each axis is tested alone: a move from (100, 100) to (115, 115) is still a tap, one to (121,
// 100) is a drag.
bool isDrag(const Touch& touch) {
    return std::abs(touch.position.x - touch.start.x) > DRAG_DISTANCE ||
           std::abs(touch.position.y - touch.start.y) > DRAG_DISTANCE;
}

void playTapSound(const Value& kind) {
    if (kind == REGISTER_BUTTON_SOUND_BUTTON_TYPY) playButtonSound2();
    if (kind == REGISTER_BUTTON_SOUND_CLOSED_TYPY) playCloseSound();
    if (kind == REGISTER_BUTTON_SOUND_TAB_BUTTON_TYPY) playTabButtonSound();
}

void handleTap(Node& node, const Touch& touch, const TapCallback& callback, const TapOptions& options) {
    if (options.ignore_drag && isDrag(touch)) return;
    const double now = GameNet::getInstance().getTimeFloat();
    const Value last = node.get("last_time");
    // With an interval of 1 and taps at 10.0, 10.6 and 11.1, the first and the third count,
    // because an ignored tap doesn't move last_time. The absolute difference keeps a clock that
    // was set far back from blocking the node until it has caught up.
    if (options.interval > 0 && last.isNumber() && std::abs(now - last.number()) < options.interval) return;
    node.set("last_time", now);
    playTapSound(options.sound);
    if (callback) callback(options.parameter, node, touch);
}

/// Goes to one scale while pressed, and back over another one.
void press(Node* node, const Touch& touch, double pressed, double released, double x, double y) {
    if (!node || touch.phase == Touch::MOVED) return;
    // Otherwise a quick release would run against the scaling of the press. Actions that other
    // code started on the node stop as well.
    node->stopAllActions();
    if (touch.phase == Touch::BEGAN) return node->runAction(act::scaleTo(0.05, pressed * x, pressed * y));
    // Any phase but BEGAN and MOVED ends the press. With a scale of 2, customClickAction goes to
    // 2.2, then on release to 1.9 and back to 2.
    node->runAction(act::sequence({act::scaleTo(0.1, released * x, released * y), act::scaleTo(0.1, x, y)}));
}

void playCommonSound(std::string_view name) {
    AudioManager::getInstance().playEffect(AUDIO_TYPE::COMMON, name);
}

}

void registerButtonEventListener(Node* node, TapCallback callback, const TapOptions& options) {
    if (!node) return;
    node->setTouchEnabled(true);
    // The options are copied into the handler, so a caller's later changes don't reach it.
    node->on_touch = [callback = std::move(callback), options](Node& sender, Touch& touch) {
        if (options.animation) customClickAction(&sender, touch, options.scale);
        if (options.ignore_drag && touch.phase == Touch::BEGAN)
            sender.set("touch_began", toValue(touch.start));
        if (touch.phase == Touch::ENDED) handleTap(sender, touch, callback, options);
    };
}

void handleTouchEnded(Node* node, std::function<void()> callback) {
    if (!node) return;
    node->setTouchEnabled(true);
    node->on_touch = [callback = std::move(callback)](Node&, Touch& touch) {
        if (touch.phase == Touch::ENDED && callback) callback();
    };
}

void customClickAction(Node* node, const Touch& touch, double scale) {
    press(node, touch, 1.1, 0.95, scale, scale);
}
void customClickAction_2(Node* node, const Touch& touch, double scale) {
    press(node, touch, 0.95, 1.1, scale, scale);
}
// Keeps a scale for each axis, so a mirrored node with x = -1 stays mirrored.
void customClickActionByXY(Node* node, const Touch& touch, double x, double y) {
    press(node, touch, 0.95, 1.1, x, y);
}

void playButtonSound() {
    playCommonSound("c_002");
}
void playButtonSound2() {
    playCommonSound("c_button1");
}
void playTabButtonSound() {
    playCommonSound("c_002");
}
void playCloseSound() {
    playCommonSound("c_close");
}

void playPartnerSound(std::string_view name) {
    AudioManager::getInstance().playEffect(AUDIO_TYPE::DUBBING, name);
}

void playOtherSound(std::string_view name, std::optional<std::string_view> group) {
    AudioManager::getInstance().playEffect(group.value_or(AUDIO_TYPE::COMMON), name);
}

// The cost is not read, and the callback runs at once.
void checkGoldIsEnough(double, const std::function<void()>& callback) {
    if (callback) callback();
}

void publishButtons(Names& names) {
    names.set("REGISTER_BUTTON_SOUND_BUTTON_TYPY", REGISTER_BUTTON_SOUND_BUTTON_TYPY);
    names.set("REGISTER_BUTTON_SOUND_CLOSED_TYPY", REGISTER_BUTTON_SOUND_CLOSED_TYPY);
    names.set("REGISTER_BUTTON_SOUND_TAB_BUTTON_TYPY", REGISTER_BUTTON_SOUND_TAB_BUTTON_TYPY);
    names.function("registerButtonEventListener", registerButtonEventListener);
    names.function("handleTouchEnded", handleTouchEnded);
    // Scripts may call this name; nothing happens.
    names.function("touchPoint", [] {});
    // The default argument in the header doesn't belong to the function's type, so a scale that a
    // script leaves out is filled in here.
    names.function("customClickAction", [](Node* node, const Touch& touch, std::optional<double> scale) {
        customClickAction(node, touch, scale.value_or(1));
    });
    names.function("customClickAction_2", [](Node* node, const Touch& touch, std::optional<double> scale) {
        customClickAction_2(node, touch, scale.value_or(1));
    });
    names.function("customClickActionByXY",
                   [](Node* node, const Touch& touch, std::optional<double> x, std::optional<double> y) {
                       customClickActionByXY(node, touch, x.value_or(1), y.value_or(1));
                   });
    names.function("playButtonSound", playButtonSound);
    names.function("playButtonSound2", playButtonSound2);
    names.function("playTabButtonSound", playTabButtonSound);
    names.function("playCloseSound", playCloseSound);
    using Text = std::optional<std::string_view>;
    names.function("playPartnerSound", [](Text name) { playPartnerSound(name.value_or("")); });
    names.function("playOtherSound", [](Text name, Text group) { playOtherSound(name.value_or(""), group); });
    names.function("checkGoldIsEnough",
                   [](const Value&, std::function<void()> callback) { checkGoldIsEnough(0, callback); });
}

}
