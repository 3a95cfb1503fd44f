/*
 * Asks the app's native layer about the phone by sending it named commands, one path for texts and
 * one for numbers. The named questions are thin calls on these two paths, and a few cases are
 * answered here without the native layer. Scripts get the same functions, both as globals and in
 * the device table.
 */
#include "runtime/device/device.h"

#include "core/build_globals.h"
#include "core/clock.h"
#include "services/native_layer.h"

namespace quest {

namespace {

constexpr double WIFI = 3;

// An unknown or empty channel gets 101.
int payIdOf(std::string_view channel) {
    if (channel == "p802") return 102;
    if (channel == "tam") return 103;
    if (channel == "zu") return 104;
    return 101;
}

/// What the slots of a native call hold that were not given.
struct Slots {
    std::string first_text;
    double first_number = 0;
    double second_number = 0;
    std::string second_text;
    template<class Visit>
    void members(Visit&& visit) {
        visit("first_text", first_text), visit("first_number", first_number);
        visit("second_number", second_number), visit("second_text", second_text);
    }
};

}

namespace device {

std::string callFunc(std::string_view command, std::string_view first_text, double first_number,
                     double second_number, std::string_view second_text) {
    // An empty command is answered here and never reaches the native layer.
    if (command.empty()) return {};
    return DeviceObject::getInstance().callText(command, first_text, first_number, second_number,
                                                second_text);
}

double sdkCallFunc(std::string_view command, std::string_view first_text, double first_number,
                   double second_number, std::string_view second_text) {
    // Handled before anything else: it ends the clock and answers 0 without asking the native
    // layer.
    if (command == "sdkExit") return theClock().end(), 0;
    if (command.empty()) return -1;
    return DeviceObject::getInstance().callNumber(command, first_text, first_number, second_number,
                                                  second_text);
}

std::string getDeviceName() {
    return callFunc("getDeviceName");
}
std::string hasNotchInScreen() {
    return callFunc("hasNotchInScreen");
}
std::string sysTotalSize() {
    return callFunc("sysTotalSize");
}
std::string getIdFa() {
    return callFunc("idfa");
}
std::string getuiId() {
    return callFunc("getuiId");
}
bool isWifiState() {
    // The -1 that stands for no answer differs from this state, so it counts as no Wi-Fi.
    return sdkCallFunc("wifiState") == WIFI;
}
double getBatteryLevel() {
    return sdkCallFunc("batteryLevel");
}

std::string getChannel() {
    // On Windows the channel comes from the build's settings, and is empty if they name none.
    if (build().PLATFORM == BuildGlobals::WINDOWS) return build().APP_ROUTE.value_or("");
    return callFunc("channel");
}

Value getChannelPayId() {
    // A number on Windows, worked out from the channel, but a text elsewhere, hence the return
    // type. Callers must cope with both: "tam" gives the number 103 on Windows.
    if (build().PLATFORM == BuildGlobals::WINDOWS) return payIdOf(getChannel());
    return callFunc("payChannel");
}

}

void publishDevice(Names& names) {
    // A missing command becomes an empty one, which callFunc answers with an empty text. Slots
    // that weren't given keep the defaults of the struct.
    const auto call_text = makeFunction([](std::optional<std::string> command, const Slots& slots) {
        return device::callFunc(command.value_or(""), slots.first_text, slots.first_number,
                                slots.second_number, slots.second_text);
    });
    const auto call_number = makeFunction([](std::optional<std::string> command, const Slots& slots) {
        return device::sdkCallFunc(command.value_or(""), slots.first_text, slots.first_number,
                                   slots.second_number, slots.second_text);
    });
    names.set("callFunc", call_text);
    names.set("sdkCallFunc", call_number);
    // The table is filled once, with the platform as it is at this moment; the functions ask anew
    // at each call.
    names.set("device", Table::record({{"platform_os", build().PLATFORM},
                                       {"callFunc", call_text},
                                       {"sdkCallFunc", call_number},
                                       {"getDeviceName", makeFunction(device::getDeviceName)},
                                       {"hasNotchInScreen", makeFunction(device::hasNotchInScreen)},
                                       {"sysTotalSize", makeFunction(device::sysTotalSize)},
                                       {"getIdFa", makeFunction(device::getIdFa)},
                                       {"getuiId", makeFunction(device::getuiId)},
                                       {"isWifiState", makeFunction(device::isWifiState)},
                                       {"getChannel", makeFunction(device::getChannel)},
                                       {"getChannelPayId", makeFunction(device::getChannelPayId)},
                                       {"getBatteryLevel", makeFunction(device::getBatteryLevel)}}));
}

}
