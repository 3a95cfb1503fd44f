#pragma once

#include "core/game.h"

namespace quest {

/// The phone that the client runs on, asked through the app's native layer. Without one, texts are empty and
/// numbers -1.
namespace device {

// Ask the native layer by the name of a command.
std::string callFunc(std::string_view command, std::string_view first_text = {}, double first_number = 0,
                     double second_number = 0, std::string_view second_text = {});
/// "sdkExit" ends the game.
double sdkCallFunc(std::string_view command, std::string_view first_text = {}, double first_number = 0,
                   double second_number = 0, std::string_view second_text = {});

/// Brand, device and model, such as "xiaomi_sakura(Redmi 6 Pro)".
std::string getDeviceName();
/// "yes" when the native layer knows of a notch.
std::string hasNotchInScreen();
/// The size of the memory.
std::string sysTotalSize();
/// The advertising identifier.
std::string getIdFa();
std::string getuiId();
bool isWifiState();
/// The distribution channel of the installed app, such as "p802".
std::string getChannel();
/// The number of the payment route; the native layer tells it as a text.
Value getChannelPayId();
double getBatteryLevel();

}

void publishDevice(Names& names);

}
