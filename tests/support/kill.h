#pragma once

#include <functional>

namespace quest::test {

/// Runs the action in a process of its own, which is killed as soon as it writes a file beyond that many
/// bytes. Answers whether that happened.
bool killedWhileWriting(size_t bytes, const std::function<void()>& action);

}
