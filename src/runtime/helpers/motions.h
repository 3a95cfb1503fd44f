#pragma once

#include "platform/scene/node.h"

namespace quest {

// Highlights that go on until the node's actions are stopped. Times are in seconds.

/// Fades in and out.
void breatheShineAction(Node* node, double fade_in = 0.7, double fade_out = 0.4);
/// The same with pauses, first while it is invisible.
void breatheShineAction2(Node* node, double pause_before = 10, double pause_after = 5, double fade_in = 0.7,
                         double fade_out = 0.4);
/// Swells and shrinks.
void breatheShineAction3(Node* node, double scale = 1.05, double time = 0.6);
/// Goes down and up.
void breatheShineAction4(Node* node, double time = 0.5, double distance = 10);

// How panels open, in the middle of the design's width.

/// From its left edge.
void commonOpenActionLeftMove(Node* node);
/// From its right edge.
void commonOpenActionRightMove(Node* node);
/// Grows where it is.
void commonOpenActionCentreScale(Node* node);

void publishMotions(Names& names);

}
