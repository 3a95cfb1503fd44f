/*
 * Checks what a build may do and how it learns that it is too old. The version check asks a local
 * web server for a small text file and reports the current and the lowest allowed version through
 * a callback once loading is finished. The remaining tests set build values, device answers or
 * login data and look at what follows from them: signatures, package kinds, scanning rights,
 * closed features and guest names.
 */
#include "runtime/fixture.h"

#include "core/build_globals.h"
#include "core/modules.h"
#include "platform/system/key_value_store.h"
#include "platform/system/signature.h"
#include "runtime/device/version.h"
#include "services/feature_functions.h"
#include "services/features.h"
#include "support/recording_device.h"
#include "support/web_server.h"

using namespace quest;

namespace {

struct VersionTest : RuntimeTest {
    // The server is a member and so already running when this body asks for its address.
    VersionTest() { build().URL_PATH->set("update", server.address()); }

    std::string check() {
        // "none" survives when the callback is never called, which tells a failed request from an
        // answer without a number, "130 nothing". The callback writes to this local, so
        // finishLoading() must come before the return.
        std::string answer = "none";
        EXPECT_TRUE(check_min_ver([&](double current, std::optional<double> lowest) {
            answer = toText(current) + " " + toText(lowest);
        }));
        finishLoading();
        return answer;
    }

    test::WebServer server;
};

}

TEST_F(VersionTest, TheUpdateServerTellsTheLowestVersion) {
    theClock().setWall(5000.5);
    server.put("/min_version2.txt", {"120\n"});
    build().NOW_VERSION = 125;
    EXPECT_EQ(check(), "125 120");
    // The wall clock's 5000.5 goes into the address as whole seconds.
    EXPECT_EQ(server.asked(), std::vector<std::string>{"/min_version2.txt?ts=5000"});
    theStore().set("local_version", 130);
    EXPECT_EQ(check(), "130 120");

    server.put("/min_version2.txt", {"<html>"});
    EXPECT_EQ(check(), "130 nothing");
    server.put("/min_version2.txt", {"120", 404});
    EXPECT_EQ(check(), "none");
    // Two bytes arrive where three were announced. Taken at face value this would be version 12,
    // so a cut-off answer must count as no answer.
    server.put("/min_version2.txt", {.body = "12", .announced = 3});
    EXPECT_EQ(check(), "none") << "an answer that broke off";
    // The flag switches to another file; the 120 of the usual one plays no part any more.
    theStore().set("is_enter_try_srv", true);
    server.put("/min_tryver.txt", {"99"});
    EXPECT_EQ(check(), "130 99");
}

TEST_F(VersionTest, DesktopsAreOnlyCheckedWhenToldTo) {
    build().PLATFORM = BuildGlobals::WINDOWS;
    EXPECT_FALSE(check_min_ver(nullptr));
    EXPECT_TRUE(check_min_ver(nullptr, true));
    build().WIN_UPDATE = true;
    EXPECT_TRUE(check_min_ver(nullptr));
    // UPDATE_SKIP outweighs WIN_UPDATE, which is still set.
    build().UPDATE_SKIP = true;
    EXPECT_FALSE(check_min_ver(nullptr));
    build().MAIN_VERSION = 209;
    EXPECT_EQ(getVersionDesc(), "2.0");
    // The checks that returned true have started requests; they end here, before the fixture is
    // torn down.
    finishLoading();
}

TEST(ProtocolSigning, UsesTheKeyOfTheBuild) {
    Game game;
    EXPECT_EQ(signProto("text"), "") << "without a key";
    Game other;
    const SigningKeys keys = makeSigningKeys();
    build().SIGNING_KEY = keys.secret;
    build().SIGNING_PREFIX = "ab_client_";
    // The signature covers the prefix and the text together, so it verifies for "ab_client_text"
    // and not for "text" alone.
    EXPECT_TRUE(isSignedBy("ab_client_text", signProto("text"), keys.open));
}

// Both conditions are needed: the channel 60_1 without the union flag isn't enough, and neither is
// the flag with 60_2.
TEST_F(VersionTest, PackagesAndAccountsHaveTheirRights) {
    test::RecordingDevice phone;
    phone.texts["channel"] = "60_1";
    EXPECT_FALSE(isVestPackage());
    build().IS_QX_UNION_SDK = true;
    EXPECT_TRUE(isVestPackage());
    phone.texts["channel"] = "60_2";
    EXPECT_FALSE(isVestPackage());
}

TEST_F(VersionTest, OffersScanningOnlyToTheAccountsOfTheDeployment) {
    readBuildSettings(R"(SCAN_ACCOUNTS = {"1234567", "ABCDEF"})");
    std::string account = "1234567";
    LoginModel::getInstance().getLoginData = [&] { return LoginData{account}; };
    EXPECT_FALSE(canAddScannig());
    // The number 1 doesn't count as true here; the switch has to be a boolean.
    readBuildSettings("CAN_ADD_SCANNING = 1");
    EXPECT_FALSE(canAddScannig());
    readBuildSettings("CAN_ADD_SCANNING = true");
    EXPECT_TRUE(canAddScannig());
    // Reloading the module must not lose the accounts read from the build settings.
    theModules().reload("config/qrcode_data");
    EXPECT_TRUE(canAddScannig());
    // Accounts are compared as exact texts: a leading zero, a trailing space or a change of case
    // makes another account. The login handler reads account by reference, so each assignment
    // changes who is logged in.
    for (const std::string_view other : {"", "01234567", "1234567 ", "abcdef"}) {
        account = other;
        EXPECT_FALSE(canAddScannig()) << other;
    }
    EXPECT_THROW(readBuildSettings("SCAN_ACCOUNTS = {1234567}"), Error); // a name is a text, digits or not
}

TEST_F(VersionTest, MourningShutsFeatures) {
    int toasts = 0;
    FeatureFunctions::getInstance().message = [&](std::string_view) { ++toasts; };
    EXPECT_FALSE(isQingmingShield());
    game.names.get("setQingmingShield")(true);
    EXPECT_EQ(game.names.get("is_qingming_shield"), Value(true));
    // Passing true asks without telling the player, so the toast count stays at 0 until the plain
    // call.
    EXPECT_TRUE(isQingmingShield(true));
    EXPECT_EQ(toasts, 0);
    EXPECT_TRUE(isQingmingShield());
    EXPECT_EQ(toasts, 1);
}

TEST_F(VersionTest, GuestsGetRandomNames) {
    const std::string name = getRandomSaveName();
    // The length is the prefix "qx" and 12 more characters.
    EXPECT_EQ(name.size(), 14);
    EXPECT_TRUE(name.starts_with("qx"));
    EXPECT_NE(name, getRandomSaveName());
}
