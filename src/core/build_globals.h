#pragma once

#include "core/game.h"

namespace quest {

/// What an edition of the client is built with. Start-up fills these before anything else runs; afterwards
/// they are read, by type or under the same names in the global table.
struct BuildGlobals : Object {
    /// Values of PLATFORM.
    enum { WINDOWS, LINUX, MAC, ANDROID, IPHONE, IPAD };

    // The edition.
    int PLATFORM = LINUX;
    /// "demo" is the test server's build, "release" and "release2" are shipping builds.
    std::string PLATFORM_NAME = "local";
    std::optional<std::string> APP_ROUTE;
    std::string GAME_CODE = "questline";
    int NOW_VERSION = 100;
    int MAIN_VERSION = 100;
    bool IS_IOS_PLATFORM = false;
    bool IS_VERIFYIOS_AUDIO = false;
    bool IS_SPECIAL_UNION_CHANNEL = false;
    bool IS_QX_UNION_SDK = false;
    /// Only true itself offers the scan feature, and only to these accounts.
    Value CAN_ADD_SCANNING = false;
    std::vector<std::string> SCAN_ACCOUNTS;
    bool CAN_USE_CAMERA = false;
    /// Under this switch views report their opening and no content is downloaded.
    bool MAKELIFEBETTER = false;

    // The screen.
    Ref<Table> CC_DESIGN_RESOLUTION =
        Table::record({{"width", 720}, {"height", 1280}, {"autoscale", "FIXED_WIDTH"}});
    double SCREEN_WIDTH = 720;
    double SCREEN_HEIGHT = 1280;
    bool CC_SHOW_FPS = false;
    std::string DEFAULT_FONT = "font/house.ttf";
    /// 3 draws every animation with textures of full quality.
    int EQUIPMENT_QUALITY = 3;
    /// Whether texts are translated.
    bool Lang_en = false;

    // Servers and updates. No address of a server can be changed by name.
    /// `update` is the base address of the update server.
    Ref<Table> URL_PATH = make<Table>();
    bool WIN_UPDATE = false;
    bool UPDATE_SKIP = false;
    std::optional<std::string> LOG_URL;
    bool CONF_IDFA_WEB = false;

    // Content that is downloaded while the player plays.
    bool IS_REQUIRE_RES_GY = false;
    /// The manifest and the list of files to fetch first.
    Ref<Table> ALL_DOWNLOAD_RES_FILE;
    std::string CDN_ALL_RES_FILE;
    std::string CDN_RES_GY_URL;
    bool AUTO_DOWN_RES = false;
    int RESOURCES_DOWNLOAD_PRO = 3;
    int RESOURCES_DOWNLOAD_PRO_MAX = 5;
    bool GAME_INITED = false;

    // For developers.
    bool SHOW_GM = false;
    bool DATA_DEBUG = false;
    bool SHOW_ERROR = false;
    bool debugger = false;

    // Words that a player types behind "@" in the chat: they show the game-master button, switch the frame
    // rate on the screen, and start anew without the stored version.
    std::string GM_BUTTON_CODE = "gmdoor";
    std::string FRAME_RATE_CODE = "showfps";
    std::string VERSION_CLEAR_CODE = "clearstoredversion";

    /// The name that one more phone with a notch gives itself, beside those that the client knows.
    std::string PHONE_WITH_NOTCH;
    /// What a test of sharing links to.
    std::string SHARE_TEST_URL = "https://example.com/share";
    /// The players' chat groups, each with the links `ios` and `android` that join it.
    Ref<Table> CHAT_GROUPS = make<Table>();

    // Keys, as hexadecimal text. None is built in, and none can be read by name.
    /// The key that this client signs protocol texts with.
    std::string SIGNING_KEY;
    /// The public key of whoever may send code to this client.
    std::string SERVER_PUBLIC_KEY;
    std::string SIGNING_PREFIX;
    std::string VOICE_APP_KEY;
    std::string VOICE_APP_SECRET;

    bool isDesktop() const { return PLATFORM == WINDOWS || PLATFORM == MAC; }
};

inline BuildGlobals& build() {
    return Game::current().the<BuildGlobals>();
}

/// Sets globals from lines such as `PLATFORM_NAME = "demo"`; keys are set this way too. An unknown
/// name or a value of the wrong type raises an error with line and column.
void readBuildSettings(std::string_view text, const std::string& file = {});

void publishBuildGlobals(Names& names);

}
