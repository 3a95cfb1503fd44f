#pragma once

#include "platform/scene/touch.h"

namespace quest {

// How a tap looks, sounds and counts, for every button and icon.

/// The sound of a tap.
constexpr int REGISTER_BUTTON_SOUND_BUTTON_TYPY = 1;
constexpr int REGISTER_BUTTON_SOUND_CLOSED_TYPY = 2;
constexpr int REGISTER_BUTTON_SOUND_TAB_BUTTON_TYPY = 3;

struct TapOptions {
    /// Whether the node swells while it is pressed.
    bool animation = false;
    /// One of the kinds above; any other value is silent.
    Value sound = REGISTER_BUTTON_SOUND_BUTTON_TYPY;
    /// Handed to the callback.
    Value parameter;
    /// The node's usual scale.
    double scale = 1;
    /// Seconds during which a second tap is ignored.
    double interval = 0;
    /// Whether a tap that turned into a drag is ignored.
    bool ignore_drag = false;
    template<class Visit>
    void members(Visit&& visit) {
        visit("animation", animation), visit("sound", sound), visit("parameter", parameter);
        visit("scale", scale), visit("interval", interval), visit("ignore_drag", ignore_drag);
    }
};
using TapCallback = std::function<void(const Value& parameter, Node& sender, const Touch& touch)>;

/// Lets the node take touches, and calls back for each tap.
void registerButtonEventListener(Node* node, TapCallback callback, const TapOptions& options = {});
/// Calls back when a touch ends on the node, with nothing else.
void handleTouchEnded(Node* node, std::function<void()> callback);

// What a touch does to the looks of a node whose usual scale is given.
/// Swells while it is pressed.
void customClickAction(Node* node, const Touch& touch, double scale = 1);
/// Shrinks while it is pressed.
void customClickAction_2(Node* node, const Touch& touch, double scale = 1);
void customClickActionByXY(Node* node, const Touch& touch, double x = 1, double y = 1);

// Sounds that all screens share.
void playButtonSound();
void playButtonSound2();
void playTabButtonSound();
void playCloseSound();
void playPartnerSound(std::string_view name);
void playOtherSound(std::string_view name, std::optional<std::string_view> group = std::nullopt);

/// Stands in front of what costs gold; the server examines the cost.
void checkGoldIsEnough(double cost, const std::function<void()>& callback);

void publishButtons(Names& names);

}
