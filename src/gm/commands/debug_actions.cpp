#include "gm/commands/debug_actions.h"

#include "core/build_globals.h"
#include "core/constants.h"
#include "core/log.h"
#include "core/modules.h"
#include "core/timers.h"
#include "core/translation.h"
#include "gm/commands/gm_cmd.h"
#include "gm/inspectors/debug_ui_helper.h"
#include "gm/inspectors/debug_ui_var.h"
#include "gm/scripting/script.h"
#include "platform/scene/screen.h"
#include "platform/scene/touch.h"
#include "platform/system/files.h"
#include "runtime/device/device.h"
#include "runtime/device/display.h"
#include "runtime/device/native_calls.h"
#include "runtime/diagnostics/frame_rate.h"
#include "runtime/helpers/factories.h"
#include "runtime/helpers/spines.h"
#include "runtime/resources/resources_cache.h"
#include "runtime/view_manager.h"
#include "services/battle_services.h"
#include "services/feature_functions.h"
#include "services/features.h"
#include "services/game_net.h"
#include "services/sys_env.h"
#include "window/dialogs/common_alert.h"

#include <algorithm>

namespace quest {

namespace {

constexpr const char* FIRST_RESOURCES[] = {
    "spine/E88888",
    "spine/H99999",
    "spine/E51006",
    "spine/E65004",
    "spine/E65012",
    "spine/E31316",
    "spine/E20986",
    "spine/E50094",
    "spine/E51008",
    "spine/E50130",
    "fonts/",
    "csb/",
    "shaders/",
    "sound/",
    "resource/platform/",
    "resource/item/",
    "resource/headicon/",
    "resource/strongericon/",
    "resource/headcircle/",
    "resource/skillicon/",
    "resource/bufficon/",
    "resource/campicon/",
    "resource/bigbg/txt_cn_bigbg_20.png",
    "resource/bigbg/bigbg_3.png",
    "resource/functionicon/",
    "resource/honor",
};

int countNodes(const Node& node) {
    int count = 1;
    for (const Ref<Node>& child : node.children()) count += countNodes(*child);
    return count;
}

/// The first share goes to scene 1, the next to scene 0, and so on.
int nextScene() {
    Names& names = Game::current().names;
    const int scene = names.get("wx_scene") == Value(1) ? 0 : 1;
    names.set("wx_scene", scene);
    return scene;
}

void reloadAll(const std::vector<std::string>& paths) {
    for (const std::string& path : paths) theModules().reload(path);
}

}

using Do = DebugActions;
const std::vector<Do::Action> Do::LIST = {
    {"軟重啟", "restart", &Do::nothing},
    {"ui", "ui", &Do::ui},
    {"紋理信息", "dumpTextureInfo", &Do::dumpTextureInfo},
    {"熱更遊戲", "hot_fix", &Do::hot_fix},
    {"輸出", "output", &Do::showOutput},
    {"關閉GM", "closeMe", &Do::closeMe},
    {"刪網絡層", "stopNet", &Do::nothing},
    {"開網絡層", "restartNet", &Do::nothing},
    {"只是斷網", "disconnect", &Do::disconnect},
    {"請求網絡", "reconnect", &Do::reconnect},
    {"戰鬥調試", "battle_debug", &Do::battle_debug},
    {"UI調試", "ui_debug", &Do::ui_debug},
    {"內存變量", "ui_var", &Do::ui_var},
    {"清空版本", "clearVerFile", &Do::clearVerFile},
    {"清除紋理", "takePhoto", &Do::takePhoto},
    {"打印紋理", "dumpCachedTextureInfo", &Do::dumpCachedTextureInfo},
    {"亂點", "random_click", &Do::random_click},
    {"打印內存", "showSysSize", &Do::showSysSize},
    {"退出戰鬥", "exitbattle", &Do::exitbattle},
    {"FPS", "closeFPS", &Do::closeFPS},
    {"網絡ping", "net_ping", &Do::net_ping},
    {"wx_share", "wx_share", &Do::wx_share},
    {"wx_share_url", "wx_share_url", &Do::wx_share_url},
    {"savePhoto", "savePhoto", &Do::savePhoto},
    {"time_ticket", "time_ticket", &Do::nothing},
    {"加qq群", "join_qq", &Do::join_qq},
    {"模塊UI文件重載", "reload_modules", &Do::reloadModules},
    {"輸出新手資源", "saveResourcesList", &Do::saveResourcesList},
    {"貝塞爾曲線", "showBezierPos", &Do::showBezierPos},
    {"監測模擬器", "checkInEmulator", &Do::checkInEmulator},
    {"當前節點數", "getNodeTotal", &Do::getNodeTotal},
    {"代金券", "testPerfer", &Do::testPerfer},
    {"自定義頭像", "openCustomWindow", &Do::openCustomWindow},
};

void DebugActions::dumpCachedTextureInfo() {
    const size_t kilobytes = Game::current().the<Script>().collectGarbage() / 1024;
    print(theTextures().description() + "\nscript memory: " + std::to_string(kilobytes / 1024) + "mb");
}

void DebugActions::showSysSize() {
    message("當前內存為:" + device::sysTotalSize() + "       " + toText(build().EQUIPMENT_QUALITY));
}

void DebugActions::getNodeTotal() {
    const int total = countNodes(*ViewManager::getInstance().getBaseLayout());
    const int tools = getButtonNodeTotal();
    print("當前實際節點數:" + std::to_string(total - tools) + ", 當前總節點:" + std::to_string(total) +
          ", 當前GM命令節點:" + std::to_string(tools));
}

int DebugActions::getButtonNodeTotal() {
    return countNodes(*GmCmd::getInstance().open_button);
}

void DebugActions::checkInEmulator() {
    const std::string answer = device::callFunc("inEmulator");
    if (answer.empty()) return message(TI18N("舊版本一律認為是模擬器"));
    const char* kind = answer[0] == '1' ? "模擬器登錄  " : "手機登錄  ";
    CommonAlert::show(
        {.message = TI18N(kind) + answer, .confirm_label = TI18N("確定"), .cancel_label = TI18N("取消")});
}

void DebugActions::saveResourcesList() {
    auto& settings = SysEnv::getInstance();
    Ref<Table> list = settings.loadResourcesFile();
    if (!list) list = make<Table>();
    const auto add = [&](const Value& path) {
        for (auto [position, known] : *list)
            if (known == path) return;
        list->append(path);
    };
    for (const char* path : FIRST_RESOURCES) add(path);
    for (auto [path, same] : *ResourcesCacheMgr::getInstance().getLoadRes()) add(path);
    for (auto [name, same] : *Game::current().the<SpineLists>().down_spine_list) add("spine/" + toText(name));
    settings.saveResourcesFile(list);
}

void DebugActions::ui() {
    Node& layer = ViewManager::getInstance().getLayerByTag(ViewMgrTag::UI_TAG);
    layer.setVisible(!layer.isVisible());
}

void DebugActions::closeMe() {
    Button& button = *GmCmd::getInstance().open_button;
    button.setVisible(!button.isVisible());
}

void DebugActions::closeFPS() {
    is_auto = !is_auto;
    showFrameRate(is_auto);
}

void DebugActions::random_click() {
    GmCmd& gm = GmCmd::getInstance();
    auto& timers = GlobalTimeTicket::getInstance();
    gm.gm_editbox->setVisible(start_click_time.has_value());
    if (start_click_time) {
        timers.remove(*start_click_time);
        return start_click_time.reset();
    }
    gm.panel.hide();
    start_click_time = timers.add(
        [] {
            const Size frame = theScreen().frameSize();
            const auto somewhere = [](double length) {
                return std::floor(std::uniform_real_distribution(0.0, length)(constants().random));
            };
            theTouches().tap(theScreen().toWorld({somewhere(frame.width), somewhere(frame.height)}));
        },
        0.2);
}

void DebugActions::takePhoto() {
    Display::removeUnusedTextures();
}

std::optional<std::string> DebugActions::captureScreen() {
    const std::string path = theFiles().writablePath() + "CaptureScreenTest.png";
    const Bitmap& frame = theScreen().frame(); // empty before the first frame
    const std::string picture = frame.isEmpty() ? "" : frame.png();
    if (!picture.empty() && writeFile(path, picture)) return path;
    message("=====aaaaa");
    return std::nullopt;
}

void DebugActions::savePhoto() {
    if (const auto picture = captureScreen()) saveImageToPhoto(*picture);
}

void DebugActions::wx_share() {
    if (const auto picture = captureScreen())
        wxSharePhoto("title", "content", *picture, *picture, nextScene());
}

void DebugActions::wx_share_url() {
    const auto picture = captureScreen();
    Names& names = Game::current().names;
    if (Node* before = names.get("wx_image").object<Node>()) before->removeFromParent();
    theTextures().remove(picture.value_or(""));
    const auto preview = createImage(
        {.parent = GmCmd::getInstance().root_wnd.get(), .image = picture.value_or(""), .x = 100, .y = 100});
    preview->setScale(0.2);
    names.set("wx_image", preview);
    if (picture) wxShareUrl("title", "content", build().SHARE_TEST_URL, *picture, nextScene());
}

void DebugActions::hot_fix() {
    std::vector<std::string> paths;
    for (auto [key, value] : *theModules().loaded) {
        const std::string path = toText(key);
        const auto has = [&](const char* part) { return path.find(part) != std::string::npos; };
        if (has("config") || has("game") || has("common")) paths.push_back(path);
    }
    reloadAll(paths);
    message("熱更遊戲完成");
}

void DebugActions::reloadModules() {
    std::vector<std::string> paths;
    for (auto [name, path] : *theModules().files)
        if (theModules().loaded->get(path)) paths.push_back(toText(path));
    reloadAll(paths);
}

void DebugActions::clearVerFile() {
    FeatureFunctions::getInstance().restart([] { Game::current().names.set("__clear_ver_file", true); });
}

void DebugActions::disconnect() {
    GameNet::getInstance().DisconnectByClient(false);
}
void DebugActions::reconnect() {
    GameNet::getInstance().Connect();
}
void DebugActions::net_ping() {
    GmCmd::getInstance().messages.net_ping();
}

void DebugActions::ui_debug() {
    theModules().require("common/debug_ui_helper");
    DebugUIHelper::getInstance(GmCmd::getInstance().open_button.get()).open();
    GmCmd::getInstance().panel.hide();
}

void DebugActions::ui_var() {
    theModules().require("common/debug_ui_var");
    DebugUIVar::getInstance().open();
    GmCmd::getInstance().panel.hide();
}

void DebugActions::showBezierPos() {
    theModules().require("common/adjust_bezier_panel");
    if (!bezierPanel || bezierPanel->isClosed()) bezierPanel = make<AdjustBezierPanel>();
    if (!bezierPanel->isOpen()) bezierPanel->open();
}

void DebugActions::battle_debug() {
    constexpr std::string_view MODULE = "game/battle/battle_debug";
    if (!theModules().has(MODULE)) return;
    theModules().require(MODULE);
    const Value debugger = Game::current().names.get("BattleDebug");
    debugger["getInstance"](debugger);
}

void DebugActions::exitbattle() {
    BattleController::getInstance().csFightExit();
}
void DebugActions::openCustomWindow() {
    MainuiController::getInstance().openCustomHeadImgWin(true);
}
void DebugActions::testPerfer() {
    FeatureFunctions::getInstance().sdkPerfer_prize();
}

void DebugActions::join_qq() {
    Names& names = Game::current().names;
    if (names.get("QQ_GROUP_LIST").isNothing()) names.set("QQ_GROUP_LIST", build().CHAT_GROUPS);
    FeatureFunctions::getInstance().joinQQGroup();
}

void DebugActions::lj() {
    if (filtered_.empty()) return void(filtered_ = FeatureFunctions::getInstance().filterTest());
    for (const Ref<Node>& node : std::exchange(filtered_, {})) node->removeFromParent();
}

}
