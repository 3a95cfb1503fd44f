#pragma once

#include "core/game.h"

namespace quest {

// What depends on the build, its version, the device and the account.

/// Whether a build of that platform name is handed out, to testers or to players.
bool isHandedOut(std::string_view platform_name);

/// That of the build, or a higher one that downloaded updates have reached.
double now_ver();
/// As players see it, such as "1.2".
std::string getVersionDesc();
/// Asks the update server for the lowest version that may play. Answers whether it was asked: some builds
/// only do with force. Without a proper answer the callback doesn't run; the lowest version may be missing in
/// one.
bool check_min_ver(std::function<void(double current, std::optional<double> lowest)> callback,
                   bool force = false);

/// The signature that goes with a protocol text.
std::string signProto(std::string_view text);

/// Whether the app is sold under another name.
bool isVestPackage();
/// Whether the account may log in by scanning a code.
bool canAddScannig();

// A day of mourning shuts some features.
/// Tells the player, unless asked quietly.
bool isQingmingShield(bool quiet = false);
void setQingmingShield(bool on);

/// A name for the saved game of a guest.
std::string getRandomSaveName();

void publishVersion(Names& names);

}
