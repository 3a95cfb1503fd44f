#include "core/build_globals.h"

namespace quest {

void publishBuildGlobals(Names& names) {
    BuildGlobals& globals = build();
    names.variable("PLATFORM", globals.PLATFORM);
    names.variable("PLATFORM_NAME", globals.PLATFORM_NAME);
    names.variable("APP_ROUTE", globals.APP_ROUTE);
    names.variable("GAME_CODE", globals.GAME_CODE);
    names.variable("NOW_VERSION", globals.NOW_VERSION);
    names.variable("MAIN_VERSION", globals.MAIN_VERSION);
    names.variable("IS_IOS_PLATFORM", globals.IS_IOS_PLATFORM);
    names.variable("IS_VERIFYIOS_AUDIO", globals.IS_VERIFYIOS_AUDIO);
    names.variable("IS_SPECIAL_UNION_CHANNEL", globals.IS_SPECIAL_UNION_CHANNEL);
    names.variable("IS_QX_UNION_SDK", globals.IS_QX_UNION_SDK);
    names.variable("CAN_ADD_SCANNING", globals.CAN_ADD_SCANNING);
    names.variable("CAN_USE_CAMERA", globals.CAN_USE_CAMERA);
    names.variable("MAKELIFEBETTER", globals.MAKELIFEBETTER);
    names.variable("CC_DESIGN_RESOLUTION", globals.CC_DESIGN_RESOLUTION);
    names.variable("SCREEN_WIDTH", globals.SCREEN_WIDTH);
    names.variable("SCREEN_HEIGHT", globals.SCREEN_HEIGHT);
    names.variable("CC_SHOW_FPS", globals.CC_SHOW_FPS);
    names.variable("DEFAULT_FONT", globals.DEFAULT_FONT);
    names.variable("EQUIPMENT_QUALITY", globals.EQUIPMENT_QUALITY);
    names.variable("Lang_en", globals.Lang_en);
    names.variable("URL_PATH", globals.URL_PATH);
    names.variable("WIN_UPDATE", globals.WIN_UPDATE);
    names.variable("UPDATE_SKIP", globals.UPDATE_SKIP);
    names.variable("LOG_URL", globals.LOG_URL);
    names.variable("CONF_IDFA_WEB", globals.CONF_IDFA_WEB);
    names.variable("IS_REQUIRE_RES_GY", globals.IS_REQUIRE_RES_GY);
    names.variable("ALL_DOWNLOAD_RES_FILE", globals.ALL_DOWNLOAD_RES_FILE);
    names.variable("CDN_ALL_RES_FILE", globals.CDN_ALL_RES_FILE);
    names.variable("CDN_RES_GY_URL", globals.CDN_RES_GY_URL);
    names.variable("AUTO_DOWN_RES", globals.AUTO_DOWN_RES);
    names.variable("RESOURCES_DOWNLOAD_PRO", globals.RESOURCES_DOWNLOAD_PRO);
    names.variable("RESOURCES_DOWNLOAD_PRO_MAX", globals.RESOURCES_DOWNLOAD_PRO_MAX);
    names.variable("GAME_INITED", globals.GAME_INITED);
    names.variable("SHOW_GM", globals.SHOW_GM);
    names.variable("DATA_DEBUG", globals.DATA_DEBUG);
    names.variable("SHOW_ERROR", globals.SHOW_ERROR);
    names.variable("debugger", globals.debugger);
}

}
