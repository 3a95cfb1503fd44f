#pragma once

#include "core/names.h"

namespace quest {

class Node;

/// Calls back once, whoever asked for it may be gone by then. The delay is in seconds.
void delayOnce(std::function<void()> callback, double delay);
/// The same for as long as the node is there and its actions aren't stopped.
void delayRun(Node* node, double delay, std::function<void()> callback);

/// Runs the callback. What it raises is logged and reported, and goes no further.
void safeCallFunc(const std::function<void()>& callback);

void publishTiming(Names& names);

}
