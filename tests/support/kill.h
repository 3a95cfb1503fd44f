#pragma once

#include <functional>

namespace quest::test {

/// Runs the action in a process of its own. Answers whether that was killed before the action came to its
/// end. Raises an error while another thread runs, whose locks would stay held in the new process: what needs
/// threads starts them in the action.
bool killedDuring(const std::function<void()>& action);

/// The same for a process that is killed as soon as it writes a file beyond that many bytes.
bool killedWhileWriting(size_t bytes, const std::function<void()>& action);

}
