#pragma once

#include "platform/scene/node.h"

namespace quest {

/// How panels and things in them move when they appear. Nothing happens to a node that is gone. Times are in
/// seconds.
struct ActionHelp {
    /// Goes to the target and hops there once.
    static void MoveAction(Node* node, Point target = {}, double time = 0.1,
                           std::function<void()> callback = nullptr);
    /// Swells and shrinks back.
    static void ScaleAction(Node* node, std::function<void()> callback = nullptr);
    /// Slides to where it is from that far to the left and below, and fades in.
    static void itemUpAction(Node* node, double x = 400, double y = 0, double time = 0.2);
    /// Grows from one scale to another, and fades in.
    static void itemScaleAction(Node* node, double from = 0.3, double to = 1, double time = 0.3);
    static void itemOpacityAction(Node* node, int from = 0, double time = 0.3);
};

void publishActionHelp(Names& names);

}
