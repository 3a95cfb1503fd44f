#pragma once

#include <string_view>

namespace quest {

/// Does what a line of the command box says. The first of these marks that stands anywhere in it tells what
/// the line is, and the rest is taken from fixed places:
///
///     TC10399     the panel for one message       goto12,34         walk to a cell of the map
///     @code       run code                        play              slow everything down
///     #2          the speed of the game           /game/mail/mail   load a module again
///     ~101        a guide for new players
///
/// Without a mark it may name an animation to look at, `H99999 hurt`, or a message to send, `1198, {5}`.
/// Everything else is a command for the server.
void runCommandLine(std::string_view line);

/// Sends a command to the server.
void sendGmCommand(std::string_view command);

/// Turns the frame-rate display on or off.
void switchFrameRate();

}
