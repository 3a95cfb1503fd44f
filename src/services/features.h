#pragma once

#include "platform/scene/node.h"
#include "services/operation.h"

namespace quest {

// The controllers of the game's features, as far as the rooms below call them. A feature takes its place by
// assigning the operations that it supplies.

/// The player's own role.
struct RoleVo {
    std::string srv_id;
    std::string main_srv_id;
    std::string name;
    template<class Visit>
    void members(Visit&& visit) {
        visit("srv_id", srv_id), visit("main_srv_id", main_srv_id), visit("name", name);
    }
};

struct RoleController : Singleton<RoleController> {
    Operation<std::optional<RoleVo>()> getRoleVo;
    /// Whether a server is the player's own.
    Operation<bool(std::string_view srv_id)> isTheSameSvr;
    Operation<void()> tellServerCustomSuccess;
    /// The result of the real-name check.
    Operation<void(double result)> sender10395;
};

struct LoginData {
    std::string usrName;
    template<class Visit>
    void members(Visit&& visit) {
        visit("usrName", usrName);
    }
};

struct LoginModel : Singleton<LoginModel> {
    Operation<std::optional<LoginData>()> getLoginData;
};

struct LoginController : Singleton<LoginController> {
    LoginModel& getModel() { return LoginModel::getInstance(); }
    /// The view that covers the screen while a missing file is fetched.
    Operation<void(bool open)> openDownLoadView;
};

struct MainuiController : Singleton<MainuiController> {
    /// The picture that the player took for the own head.
    Operation<void(std::string_view picture)> updateCustomHeadImg;
    /// The tip mark of a function icon.
    Operation<void(int icon, bool shown)> setFunctionTipsStatus;
    /// Whether the main interface runs its story battle.
    Operation<bool()> checkIsInDramaUIFight;
    Operation<void(bool open)> openCustomHeadImgWin;
};

struct MainScene : Singleton<MainScene> {
    /// The hour that the scene shows: 1 by day.
    Operation<int()> getCurTimeType;
};

struct MainSceneController : Singleton<MainSceneController> {
    MainScene& getMainScene() { return MainScene::getInstance(); }

    Operation<void(bool shown)> handleSceneStatus;
    Operation<void(int hour)> changeMainCityTimeType;
};

struct HomeworldController : Singleton<HomeworldController> {
    Operation<void(int hour)> changeHomeTimeType;
};

struct GuideController : Singleton<GuideController> {
    Operation<void(bool start, double guide, bool at_once)> startPlayGuide;
};

/// A panel that sends one message by hand.
struct DebugProtocal : Singleton<DebugProtocal> {
    Operation<Ref<Node>(int command)> create;
};

// Social features.

struct TeamController : Singleton<TeamController> {
    Operation<void(double rid, std::string_view srv_id)> send_13209;
    Operation<void()> send_13210;
    Operation<void(double rid, std::string_view srv_id)> send_13211;
    Operation<void()> send_13213;
    Operation<void(double rid, std::string_view srv_id)> send_13214;
    Operation<void()> send_13217;
    Operation<void()> send_13226;
    Operation<void()> send_13256;
    Operation<void(std::string_view srv_id, double rid)> send_13294;
};

struct GuildController : Singleton<GuildController> {
    /// Positions are 1 leader, 2 vice-leader, 3 member.
    Operation<void(double rid, std::string_view srv_id, int position)> changeMemberPosition;
    Operation<void(double rid, std::string_view srv_id)> requestKickOutMember;
    Operation<void()> requestExitGuild;
};

struct FriendController : Singleton<FriendController> {
    Operation<void(bool open)> openFriendFindWindow;
    Operation<void(bool open)> openFriendWindow;
    Operation<void(bool open)> openFriendCheckPanel;
};

/// Another player, as a contact panel or a menu is given one.
struct Contact {
    double rid = 0;
    std::string srv_id;
    template<class Visit>
    void members(Visit&& visit) {
        visit("rid", rid), visit("srv_id", srv_id);
    }
};

struct ContactController : Singleton<ContactController> {
    /// The kind is one of ContactTypeConst, the group one of FriendGroupType.
    Operation<void(int kind, const Contact& contact, int group)> openContactPanel;
};

struct ChatHelp : Singleton<ChatHelp> {
    /// The name of a recorded voice message's file.
    Operation<std::string(std::string_view name)> formatFileName;
};

struct ChatController : Singleton<ChatController> {
    /// The size at which an animated face stands in a line of text.
    Operation<Size(std::string_view face)> getFaceSpineSize{{60, 60}};
    Operation<void()> closeChatUseAction;
};

// Windows that the window stack closes, and what single windows ask for. `open...` with false closes.

struct BackpackModel : Singleton<BackpackModel> {
    Operation<double(double item)> getBackPackItemNumByBid;
};

struct BackpackController : Singleton<BackpackController> {
    BackpackModel& getModel() { return BackpackModel::getInstance(); }
};

struct PartnersummonController : Singleton<PartnersummonController> {
    /// Tells the server that the player shared a summon.
    Operation<void()> send23203;
    Operation<void(bool open)> openSummonGainWindow;
    Operation<void(bool open)> openSummonGainShowWindow;
};

struct SeerpalaceController : Singleton<SeerpalaceController> {
    Operation<void(bool open, double id, int kind)> openSeerpalacePreviewWindow;
};

struct VipController : Singleton<VipController> {
    /// The tab is one of VIPTABCONST.
    Operation<void(bool open, std::optional<int> tab)> openVipMainWindow;
};

struct TipsManager : Singleton<TipsManager> {
    Operation<void()> hideTips;
    Operation<void(bool open)> showBackPackCompTips;
};

struct ArenaController : Singleton<ArenaController> {
    Operation<void()> openArenaChampionTop3Window;
};

struct HeroController : Singleton<HeroController> {
    Operation<void(bool open)> openEquipTips;
};

struct BattleDramaController : Singleton<BattleDramaController> {
    Operation<void(bool open)> openDramHookRewardView;
};

struct LevupgradeController : Singleton<LevupgradeController> {
    Operation<void(bool open)> openMainWindow;
};

struct ActionController : Singleton<ActionController> {
    Operation<void(bool open)> openFirstChargeView;
    Operation<void(bool open)> openActionMainPanel;
};

struct WelfareController : Singleton<WelfareController> {
    Operation<void(bool open)> openMainWindow;
};

struct HallowsController : Singleton<HallowsController> {
    Operation<void(bool open)> openHallowsTips;
};

struct OnlineGiftController : Singleton<OnlineGiftController> {
    Operation<void(bool open)> openOnlineGiftView;
};

struct Endless_trailController : Singleton<Endless_trailController> {
    Operation<void(bool open, const Value& data, bool at_once)> openEndlessBuffView;
};

// Returning players and pictures of their own.

struct ReturnActionModel : Singleton<ReturnActionModel> {
    /// Seconds left of the event for returning players.
    Operation<double()> getLessTime;
};

struct ReturnActionController : Singleton<ReturnActionController> {
    ReturnActionModel& getModel() { return ReturnActionModel::getInstance(); }
};

struct CloudStorage : Singleton<CloudStorage> {
    /// Calls back with the local path of the downloaded picture.
    Operation<void(std::string_view address, double version, std::function<void(std::string)> callback)>
        downLoadHeadFile;
};

}
