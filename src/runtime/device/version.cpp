/*
 * Answers questions about the running build, mostly from the constants of the build, the key-value
 * store, the device's channel and the current login. The update check is the part that uses the
 * network: check_min_ver builds an address, sends the request and passes the answer to its
 * callback together with now_ver. The mourning switch lives in an object of the current game,
 * which isQingmingShield and setQingmingShield share. publishVersion offers the functions by name
 * to features.
 */
#include "runtime/device/version.h"

#include "core/build_globals.h"
#include "core/clock.h"
#include "core/constants.h"
#include "core/log.h"
#include "core/modules.h"
#include "core/translation.h"
#include "platform/system/http.h"
#include "platform/system/key_value_store.h"
#include "runtime/device/device.h"
#include "services/feature_functions.h"
#include "services/features.h"
#include "services/native_layer.h"

#include <array>
#include <charconv>
#include <cmath>

namespace quest {

namespace {

struct Mourning : Object {
    bool is_qingming_shield = false;
};

// The whole text, apart from blanks around it, must be one finite number: " 12\n" gives 12, while
// "12a", "inf", "+12" and an empty text give nothing.
std::optional<double> readNumber(std::string_view text) {
    const size_t start = text.find_first_not_of(" \t\r\n");
    if (start == text.npos) return std::nullopt;
    text = text.substr(start, text.find_last_not_of(" \t\r\n") + 1 - start);
    double number;
    const auto [end, problem] = std::from_chars(text.data(), text.data() + text.size(), number);
    const bool is_number =
        problem == std::errc() && end == text.data() + text.size() && std::isfinite(number);
    return is_number ? std::optional(number) : std::nullopt;
}

std::string lowestVersionAddress() {
    const std::string file = theStore().boolean("is_enter_try_srv") ? "/min_tryver.txt" : "/min_version2.txt";
    // The time keeps caches from answering.
    return toText(Value(build().URL_PATH)["update"]) + file + "?ts=" + toText(std::floor(theClock().wall()));
}

// From 0 to count - 1, as both bounds of the distribution are included; count must be at least 1.
int random(int count) {
    return std::uniform_int_distribution(0, count - 1)(constants().random);
}

// The second test draws anew, so a capital comes up in 1/3 of cases, a small letter in 2/3 * 1/3 =
// 2/9 and a digit in the remaining 4/9.
char randomLetterOrDigit() {
    if (random(3) == 0) return static_cast<char>('A' + random(26));
    if (random(3) == 0) return static_cast<char>('a' + random(26));
    return static_cast<char>('0' + random(10));
}

}

bool isHandedOut(std::string_view platform_name) {
    return platform_name == "demo" || platform_name == "release" || platform_name == "release2";
}

// The higher one counts, so a stored number left from before a newer build was installed doesn't
// hold it back: 105 in the store and 110 in the build give 110.
double now_ver() {
    return std::max<double>(theStore().integer("local_version"), build().NOW_VERSION);
}

// The last digit is dropped: 123 gives 123 / 100 = 1 and 23 / 10 = 2, so "1.2"; 1050 gives "10.5".
std::string getVersionDesc() {
    const int version = build().MAIN_VERSION;
    return std::to_string(version / 100) + "." + std::to_string(version % 100 / 10);
}

bool check_min_ver(std::function<void(double, std::optional<double>)> callback, bool force) {
    const bool skips = (build().isDesktop() && !build().WIN_UPDATE) || build().UPDATE_SKIP;
    if (skips && !force) return false;
    const std::string address = lowestVersionAddress();
    game_print("get_min_ver_url==>\t" + address);
    httpGet(address, [callback = std::move(callback)](const HttpAnswer& answer) {
        // A good answer whose body isn't a number still runs the callback, with an empty lowest
        // version. now_ver is read when the answer is handled, not when the request is sent.
        if (answer.ok() && callback) callback(now_ver(), readNumber(answer.body));
    });
    return true;
}

std::string signProto(std::string_view text) {
    return GameLibrary::getInstance().logsign(build().SIGNING_PREFIX + std::string(text));
}

bool isVestPackage() {
    constexpr std::array<std::string_view, 7> CHANNELS = {"46_1", "47_9", "16_30", "59_1",
                                                          "60_1", "61_1", "63_1"};
    // This flag decides alone; otherwise both the union SDK and a channel from the list are
    // needed.
    if (build().IS_SPECIAL_UNION_CHANNEL) return true;
    return build().IS_QX_UNION_SDK && std::ranges::count(CHANNELS, device::getChannel());
}

bool canAddScannig() {
    if (build().CAN_ADD_SCANNING != Value(true)) return false;
    const auto login = LoginController::getInstance().getModel().getLoginData();
    if (!login || login->usrName.empty()) return false;
    const Table* codes = config("QrcodeData");
    // Without the configuration, allowed stays empty and the account is refused.
    const Value allowed = codes ? codes->get("data_acc")[Value(login->usrName)] : Value();
    Debug::info(toText(allowed));
    return allowed == Value(TRUE);
}

// While the switch is on, each call that isn't quiet shows the message, so code that asks
// repeatedly should pass true.
bool isQingmingShield(bool quiet) {
    const bool is_on = Game::current().the<Mourning>().is_qingming_shield;
    if (is_on && !quiet) message(TI18N("功能維護中，暫時關閉，請諒解"));
    return is_on;
}

void setQingmingShield(bool on) {
    Game::current().the<Mourning>().is_qingming_shield = on;
}

std::string getRandomSaveName() {
    // The two letters count towards the 14, so 12 random characters follow.
    std::string name = "qx";
    while (name.size() < 14) name += randomLetterOrDigit();
    return name;
}

void publishVersion(Names& names) {
    names.variable("is_qingming_shield", Game::current().the<Mourning>().is_qingming_shield);
    names.function("now_ver", now_ver);
    names.function("getVersionDesc", getVersionDesc);
    // A check that wasn't sent reaches features as an empty value, not as false.
    names.function("check_min_ver",
                   [](std::function<void(double, std::optional<double>)> callback, bool force) {
                       return check_min_ver(std::move(callback), force) ? Value(true) : Value();
                   });
    names.function("signProto", signProto);
    // A fixed answer, as for needMourning below; neither looks at the mourning switch.
    names.function("checkUserProto", [] { return false; });
    names.function("isVestPackage", isVestPackage);
    names.function("canAddScannig", canAddScannig);
    names.function("isQingmingShield", isQingmingShield);
    names.function("setQingmingShield", setQingmingShield);
    names.function("needMourning", [] { return false; });
    names.function("getRandomSaveName", getRandomSaveName);
}

}
