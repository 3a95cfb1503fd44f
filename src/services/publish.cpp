/*
 * Makes C++ services, functions and constants reachable by name, all entered into one Names.
 * Reading an operation of a service gives a function that takes the service as first argument;
 * assigning to it supplies the body that C++ callers then run. Operations are found in the service
 * at the time of the call, whereas constants are entered as values when publishing. The groups run
 * one after another, and none reads a name that another has set. The strings are what callers by
 * name rely on, so they have to stay when a C++ member is renamed.
 */
#include "services/publish.h"

#include "core/modules.h"
#include "services/auto_id.h"
#include "services/back_pack_item.h"
#include "services/battle_services.h"
#include "services/binary_file.h"
#include "services/constants.h"
#include "services/event_ids.h"
#include "services/feature_functions.h"
#include "services/features.h"
#include "services/game_net.h"
#include "services/native_layer.h"
#include "services/path_tool.h"
#include "services/sys_env.h"
#include "services/time_tool.h"
#include "services/tips_format.h"

namespace quest {

namespace {

// Wraps what singleton() returns, because operation() belongs to PublishingService. It returns the
// wrapper, so operations can be chained; the inherited method() and field() follow them in the
// chains below.
template<class T>
PublishingService<T> service(Names& names, std::string_view name) {
    return PublishingService<T>(names.singleton<T>(name));
}

/// By name, only what the game ships, downloads and records can be read: its keys and the player's other
/// files lie in reach of typed code otherwise.
std::optional<std::string> readGameFile(std::string_view path) {
    const std::string name(path.substr(path.rfind('/') + 1));
    // The path must equal the folder plus the bare name. If the voice folder is /w/voice/, then
    // /w/voice/a.mp3 passes, while /w/voice/b/a.mp3 is compared with /w/voice/a.mp3 and fails.
    // Asking for the paths also makes the folders; the photo folder is asked for only if the first
    // comparison fails.
    const bool is_recorded = path == PathTool::getVoicePath(name) || path == PathTool::getPhotoPath() + name;
    // A refusal answers nothing, as readBinaryFile does for a file it can't give, so callers need
    // one check for both.
    if (path.starts_with('/') && !is_recorded) return std::nullopt;
    return readBinaryFile(path);
}

// Listing an operation doesn't supply it. Until a body is assigned, a call does nothing and
// answers the operation's absent value, so C++ callers don't depend on a feature being loaded
// first.
void publishFeatures(Names& names) {
    // The compiler checks the member pointer but not the string: a misspelt string builds, and the
    // member is then missing under the name that callers use. Argument and result types come from
    // the member's signature through accessTo, so changing it also changes the conversion by name.
    service<RoleController>(names, "RoleController")
        .operation("getRoleVo", &RoleController::getRoleVo)
        .operation("isTheSameSvr", &RoleController::isTheSameSvr)
        .operation("tellServerCustomSuccess", &RoleController::tellServerCustomSuccess)
        .operation("sender10395", &RoleController::sender10395);
    service<LoginModel>(names, "LoginModel").operation("getLoginData", &LoginModel::getLoginData);
    // A function can be assigned to openDownLoadView, as it is an operation; getModel is bound to
    // a member function with its body in C++.
    service<LoginController>(names, "LoginController")
        .operation("openDownLoadView", &LoginController::openDownLoadView)
        .method("getModel", &LoginController::getModel);
    service<MainuiController>(names, "MainuiController")
        .operation("updateCustomHeadImg", &MainuiController::updateCustomHeadImg)
        .operation("setFunctionTipsStatus", &MainuiController::setFunctionTipsStatus)
        .operation("checkIsInDramaUIFight", &MainuiController::checkIsInDramaUIFight)
        .operation("openCustomHeadImgWin", &MainuiController::openCustomHeadImgWin);
    service<MainScene>(names, "MainScene").operation("getCurTimeType", &MainScene::getCurTimeType);
    service<MainSceneController>(names, "MainSceneController")
        .operation("handleSceneStatus", &MainSceneController::handleSceneStatus)
        .operation("changeMainCityTimeType", &MainSceneController::changeMainCityTimeType)
        .method("getMainScene", &MainSceneController::getMainScene);
    service<HomeworldController>(names, "HomeworldController")
        .operation("changeHomeTimeType", &HomeworldController::changeHomeTimeType);
    service<GuideController>(names, "GuideController")
        .operation("startPlayGuide", &GuideController::startPlayGuide);
    service<DebugProtocal>(names, "DebugProtocal").operation("create", &DebugProtocal::create);
    service<TeamController>(names, "TeamController")
        .operation("send_13209", &TeamController::send_13209)
        .operation("send_13210", &TeamController::send_13210)
        .operation("send_13211", &TeamController::send_13211)
        .operation("send_13213", &TeamController::send_13213)
        .operation("send_13214", &TeamController::send_13214)
        .operation("send_13217", &TeamController::send_13217)
        .operation("send_13226", &TeamController::send_13226)
        .operation("send_13256", &TeamController::send_13256)
        .operation("send_13294", &TeamController::send_13294);
    service<GuildController>(names, "GuildController")
        .operation("changeMemberPosition", &GuildController::changeMemberPosition)
        .operation("requestKickOutMember", &GuildController::requestKickOutMember)
        .operation("requestExitGuild", &GuildController::requestExitGuild);
    service<FriendController>(names, "FriendController")
        .operation("openFriendFindWindow", &FriendController::openFriendFindWindow)
        .operation("openFriendWindow", &FriendController::openFriendWindow)
        .operation("openFriendCheckPanel", &FriendController::openFriendCheckPanel);
    service<ContactController>(names, "ContactController")
        .operation("openContactPanel", &ContactController::openContactPanel);
    service<ChatHelp>(names, "ChatHelp").operation("formatFileName", &ChatHelp::formatFileName);
    service<ChatController>(names, "ChatController")
        .operation("getFaceSpineSize", &ChatController::getFaceSpineSize)
        .operation("closeChatUseAction", &ChatController::closeChatUseAction);
    service<BackpackModel>(names, "BackpackModel")
        .operation("getBackPackItemNumByBid", &BackpackModel::getBackPackItemNumByBid);
    service<BackpackController>(names, "BackpackController")
        .method("getModel", &BackpackController::getModel);
    service<PartnersummonController>(names, "PartnersummonController")
        .operation("send23203", &PartnersummonController::send23203)
        .operation("openSummonGainWindow", &PartnersummonController::openSummonGainWindow)
        .operation("openSummonGainShowWindow", &PartnersummonController::openSummonGainShowWindow);
    service<SeerpalaceController>(names, "SeerpalaceController")
        .operation("openSeerpalacePreviewWindow", &SeerpalaceController::openSeerpalacePreviewWindow);
    service<VipController>(names, "VipController")
        .operation("openVipMainWindow", &VipController::openVipMainWindow);
    service<TipsManager>(names, "TipsManager")
        .operation("hideTips", &TipsManager::hideTips)
        .operation("showBackPackCompTips", &TipsManager::showBackPackCompTips);
    service<ArenaController>(names, "ArenaController")
        .operation("openArenaChampionTop3Window", &ArenaController::openArenaChampionTop3Window);
    service<HeroController>(names, "HeroController")
        .operation("openEquipTips", &HeroController::openEquipTips);
    service<BattleDramaController>(names, "BattleDramaController")
        .operation("openDramHookRewardView", &BattleDramaController::openDramHookRewardView);
    // WelfareController below has an openMainWindow too. The two don't collide: the property is
    // added to the class of its own service, and the lookup casts the first argument to that
    // class, so passing an unrelated service is reported as a wrong type.
    service<LevupgradeController>(names, "LevupgradeController")
        .operation("openMainWindow", &LevupgradeController::openMainWindow);
    service<ActionController>(names, "ActionController")
        .operation("openFirstChargeView", &ActionController::openFirstChargeView)
        .operation("openActionMainPanel", &ActionController::openActionMainPanel);
    service<WelfareController>(names, "WelfareController")
        .operation("openMainWindow", &WelfareController::openMainWindow);
    service<HallowsController>(names, "HallowsController")
        .operation("openHallowsTips", &HallowsController::openHallowsTips);
    service<OnlineGiftController>(names, "OnlineGiftController")
        .operation("openOnlineGiftView", &OnlineGiftController::openOnlineGiftView);
    service<Endless_trailController>(names, "Endless_trailController")
        .operation("openEndlessBuffView", &Endless_trailController::openEndlessBuffView);
    service<ReturnActionModel>(names, "ReturnActionModel")
        .operation("getLessTime", &ReturnActionModel::getLessTime);
    service<ReturnActionController>(names, "ReturnActionController")
        .method("getModel", &ReturnActionController::getModel);
    service<CloudStorage>(names, "CloudStorage")
        .operation("downLoadHeadFile", &CloudStorage::downLoadHeadFile);
}

void publishBattle(Names& names) {
    service<BattleModel>(names, "BattleModel")
        .operation("getTimeScale", &BattleModel::getTimeScale)
        .operation("getBattleSpineScale", &BattleModel::getBattleSpineScale)
        .operation("changeGroup", &BattleModel::changeGroup)
        .operation("getFightActionCount", &BattleModel::getFightActionCount)
        .operation("addReadySum", &BattleModel::addReadySum);
    // Note the similar names: addReadyNum is listed here for NormalBattleModel, addReadySum above
    // for BattleModel.
    service<NormalBattleModel>(names, "NormalBattleModel")
        .operation("addReadyNum", &NormalBattleModel::addReadyNum);
    service<BattleController>(names, "BattleController")
        .operation("isInFight", &BattleController::isInFight)
        .operation("getIsNoramalBattle", &BattleController::getIsNoramalBattle)
        .operation("handleBattleSceneStatus", &BattleController::handleBattleSceneStatus)
        .operation("closeBattleResultWindow", &BattleController::closeBattleResultWindow)
        .operation("csFightExit", &BattleController::csFightExit)
        .operation("getActTime", &BattleController::getActTime)
        .method("getModel", &BattleController::getModel)
        .method("getNormalModel", &BattleController::getNormalModel);
    service<ElfinModel>(names, "ElfinModel").operation("checkElfinIsOpen", &ElfinModel::checkElfinIsOpen);
    service<ElfinController>(names, "ElfinController").method("getModel", &ElfinController::getModel);

    // Entered under a global name instead of in a service, so callers reach it without passing
    // BattleField.
    names.variable("gridPosToScreenPos", BattleField::getInstance().gridPosToScreenPos);
    names.set("BATTLE_VIEW_TOP", BATTLE_VIEW_TOP);
    // Only the entries written out here can be read from these tables. A further enumerator has to
    // be added by hand, and the build doesn't notice a missing one.
    names.set("BattleObjectType",
              Table::record({{"Hallows", BattleObjectType::Hallows}, {"Elfin", BattleObjectType::Elfin}}));
    names.set("BattleGroupTypeConf",
              Table::record({{"TYPE_GROUP_ENEMY", BattleGroupTypeConf::TYPE_GROUP_ENEMY}}));
}

void publishNativeLayer(Names& names) {
    // DeviceObject has no constructor that fills these. Unless a body is assigned, callText
    // answers an empty string, callNumber answers -1 and speechRecognize does nothing.
    service<DeviceObject>(names, "DeviceObject")
        .operation("callText", &DeviceObject::callText)
        .operation("callNumber", &DeviceObject::callNumber)
        .operation("speechRecognize", &DeviceObject::speechRecognize);
    // The constructor of GameLibrary gives both speex operations a body, and logsign one if the
    // build has a signing key. Assigning a function by name replaces such a body; assigning
    // nothing clears it, after which speex_encode answers false and logsign an empty string.
    service<GameLibrary>(names, "GameLibrary")
        .operation("speex_encode", &GameLibrary::speex_encode)
        .operation("speex_decode", &GameLibrary::speex_decode)
        .operation("logsign", &GameLibrary::logsign);
    service<SoundRecorder>(names, "SoundRecorder")
        .operation("startRecord", &SoundRecorder::startRecord)
        .operation("stopRecord", &SoundRecorder::stopRecord);
    // The callback of download is the name of a global function, looked up when the fetch ends.
    // That function has to be among the names by then, and may be replaced while the fetch runs.
    service<DownloadThread>(names, "DownloadThread")
        .operation("startThread", &DownloadThread::startThread)
        .operation("download", &DownloadThread::download)
        .operation("stopThread", &DownloadThread::stopThread);
    service<SkeletonCache>(names, "SkeletonCache")
        .operation("disposeAllCache", &SkeletonCache::disposeAllCache)
        .operation("isPrefixExist", &SkeletonCache::isPrefixExist);
    service<CrashReport>(names, "CrashReport").operation("report", &CrashReport::report);
}

// PathTool goes out as a plain table of functions, not as a service: its functions are static, so
// callers by name pass no service as first argument, unlike with operations.
void publishPaths(Names& names) {
    const auto paths = make<Table>();
    // Default arguments are not part of a function's type, so those declared in PathTool don't
    // carry over to callers by name. Parameters such as sheet and action are std::optional and so
    // can still stand for an argument left out.
    const auto offer = [&paths](std::string_view name, auto body) {
        paths->set(name, makeFunction(std::move(body)));
    };
    offer("getResFrame", PathTool::getResFrame);
    offer("getAttrIconByStr", PathTool::getAttrIconByStr);
    offer("getNormalCell", PathTool::getNormalCell);
    offer("getTargetRes", PathTool::getTargetRes);
    offer("getPlistImgForDownLoad", PathTool::getPlistImgForDownLoad);
    offer("getCommonRes", PathTool::getCommonRes);
    offer("getBtnRes", PathTool::getBtnRes);
    offer("getCheckBoxRes", PathTool::getCheckBoxRes);
    offer("getHeadcircle", PathTool::getHeadcircle);
    offer("getHeadIcon", PathTool::getHeadIcon);
    offer("getHeadWearRes", PathTool::getHeadWearRes);
    offer("getHeroCampTypeIcon", PathTool::getHeroCampTypeIcon);
    offer("getItemRes", PathTool::getItemRes);
    offer("getBuffRes", PathTool::getBuffRes);
    offer("getSkillRes", PathTool::getSkillRes);
    offer("getTargetCSB", PathTool::getTargetCSB);
    offer("getSpineByName", PathTool::getSpineByName);
    offer("defaultSpine", PathTool::defaultSpine);
    offer("getShaderRes", PathTool::getShaderRes);
    offer("getSound", PathTool::getSound);
    offer("getVideoSound", PathTool::getVideoSound);
    offer("getVoicePath", PathTool::getVoicePath);
    offer("getPhotoPath", PathTool::getPhotoPath);
    offer("isFileExist", PathTool::isFileExist);
    offer("checkResourcesExist", PathTool::checkResourcesExist);
    offer("downloadResources", PathTool::downloadResources);
    // This is the table that isFileExist consults, so it has to be changed in place: putting
    // another table under this key would change only the published entry, while PathTool keeps its
    // own.
    paths->set("_file_exist_list", PathTool::getInstance()._file_exist_list);
    names.set("PathTool", paths);
    names.set("ResourcesType", Table::record({{"single", toValue(ResourcesType::single)},
                                              {"plist", toValue(ResourcesType::plist)}}));
}

void publishSettingsAndTime(Names& names) {
    // SysEnv lists no operations, so what singleton() returns is enough. The keys are published
    // from the C++ constants, so that typed code and callers by name use the same settings. The
    // lambda round getNum turns a left-out third argument into 0.
    names.singleton<SysEnv>("SysEnv")
        .value("keys", Table::record({{"music_volume", SysEnv::keys::music_volume},
                                      {"audio_volume", SysEnv::keys::audio_volume},
                                      {"music_is_open", SysEnv::keys::music_is_open},
                                      {"audio_is_open", SysEnv::keys::audio_is_open},
                                      {"voice_is_open", SysEnv::keys::voice_is_open}}))
        .method("getNum", [](SysEnv& settings, std::string_view key,
                             std::optional<double> unset) { return settings.getNum(key, unset.value_or(0)); })
        .method("getBool", &SysEnv::getBool)
        .method("getValue", &SysEnv::getValue)
        .method("setValue", &SysEnv::setValue)
        .method("loadResourcesFile", &SysEnv::loadResourcesFile)
        .method("saveResourcesFile", &SysEnv::saveResourcesFile);
    // The three connection operations need a body before they do anything, while getTime and
    // getTimeFloat run C++ code at once. As a field, msg_list leads to the member of the GameNet
    // object, not to a copy made here.
    service<GameNet>(names, "GameNet")
        .operation("IsServerConnect", &GameNet::IsServerConnect)
        .operation("Connect", &GameNet::Connect)
        .operation("DisconnectByClient", &GameNet::DisconnectByClient)
        .field("msg_list", &GameNet::msg_list)
        .method("getTime", &GameNet::getTime)
        .method("getTimeFloat", &GameNet::getTimeFloat);
    names.set("TimeTool",
              Table::record({{"GetTimeMS", makeFunction(TimeTool::GetTimeMS)},
                             {"GetTimeForFunction", makeFunction(TimeTool::GetTimeForFunction)},
                             {"GetTimeFormatDayII", makeFunction(TimeTool::GetTimeFormatDayII)}}));
}

void publishConstants(Names& names) {
    // The ids are taken from the C++ constants, so that a listener added by name and an event
    // fired in C++ agree on them.
    names.set("EventId", Table::record({{"CLOSE_BASE_VIEW", EventId::CLOSE_BASE_VIEW},
                                        {"ON_SPINE_DOWNLOADED", EventId::ON_SPINE_DOWNLOADED}}));
    names.set("FriendEvent", Table::record({{"FRIEND_ADD", FriendEvent::FRIEND_ADD}}));
    names.set("BattleEvent", Table::record({{"Battle_Boss_Hp_Event", BattleEvent::Battle_Boss_Hp_Event}}));
    names.set("BigworldEvent", Table::record({{"GotoPosByGrid", BigworldEvent::GotoPosByGrid}}));

    // Enumerators pass through toValue, whereas plain constants such as those of EventId are put
    // in as they are.
    names.set("ScrollViewDir", Table::record({{"vertical", toValue(ScrollViewDir::vertical)},
                                              {"horizontal", toValue(ScrollViewDir::horizontal)}}));
    names.set("ScrollViewStartPos", Table::record({{"top", toValue(ScrollViewStartPos::top)},
                                                   {"bottom", toValue(ScrollViewStartPos::bottom)}}));
    names.set("PlayerAction", Table::record({{"action", PlayerAction::action},
                                             {"action_1", PlayerAction::action_1},
                                             {"battle_stand", PlayerAction::battle_stand},
                                             {"DefaultStand", PlayerAction::DefaultStand},
                                             {"run", PlayerAction::run}}));
    // The first letter of a skeleton's name selects its kind: the default skeleton H99999 begins
    // with H and so counts as "hero".
    names.set("SpineTypeByFristLetter", Table::record({{"H", "hero"}, {"R", "role"}, {"E", "effect"}}));
    const auto quality_colours = make<Table>();
    // Keys start at 0, like the C++ array: three colours would get the keys 0, 1 and 2. Counting
    // from 1 would give a quality its neighbour's colour.
    for (size_t quality = 0; quality < BackPackConst::quality_color_id.size(); ++quality)
        quality_colours->set(quality, BackPackConst::quality_color_id[quality]);
    names.set("BackPackConst", Table::record({{"quality_color_id", quality_colours}}));
    names.set("MainuiConst", Table::record({{"download_icon", MainuiConst::download_icon}}));
    names.set("VIPTABCONST", Table::record({{"PRIVILEGE", VIPTABCONST::PRIVILEGE}}));
    // As friend is a keyword in C++, the constant there is called friends, while the key stays
    // "friend". FriendGroupType below does the same.
    names.set("ContactConst",
              Table::record({{"ContactTypeConst", Table::record({{"friend", ContactTypeConst::friends}})}}));
    names.set("FriendConst",
              Table::record(
                  {{"FriendGroupType", Table::record({{"friend", FriendGroupType::friends},
                                                      {"cross_friend", FriendGroupType::cross_friend}})}}));
}

void publishItemIcon(Names& names) {
    // Unlike the services this is no singleton: it lists a type based on Node, and "new" makes an
    // item. New is wrapped as a plain function, since there is no item yet to pass as first
    // argument. In the lambda round setDefaultTip a left-out argument counts as true.
    names.type<BackPackItem, Node>("BackPackItem")
        .value("Width", BackPackItem::Width)
        .value("new", makeFunction(BackPackItem::New))
        .method("setBaseData", &BackPackItem::setBaseData)
        .method("addCallBack", &BackPackItem::addCallBack)
        .method("setDefaultTip", [](BackPackItem& item,
                                    std::optional<bool> shown) { item.setDefaultTip(shown.value_or(true)); })
        .method("setNeedNum", &BackPackItem::setNeedNum)
        .method("setExtendDesc", &BackPackItem::setExtendDesc)
        .method("setGoodsName", &BackPackItem::setGoodsName)
        .method("showOrderWarLock", &BackPackItem::showOrderWarLock)
        .method("IsGetStatus", &BackPackItem::IsGetStatus)
        .method("setGotIcon", &BackPackItem::setGotIcon)
        .method("setIsShowBackground", &BackPackItem::setIsShowBackground)
        .method("showItemEffect", &BackPackItem::showItemEffect)
        .method("DeleteMe", &BackPackItem::DeleteMe);
}

void publishFunctions(Names& names) {
    // Held by reference, because variable() below is handed members of the one shared instance,
    // not of a copy.
    FeatureFunctions& functions = FeatureFunctions::getInstance();
    names.variable("message", functions.message);
    names.variable("error_log_report", functions.error_log_report);
    names.variable("ios_log_report", functions.ios_log_report);
    names.variable("restart", functions.restart);
    names.variable("joinQQGroup", functions.joinQQGroup);
    names.variable("sdkPerfer_prize", functions.sdkPerfer_prize);
    names.variable("filterTest", functions.filterTest);

    names.function("autoId", autoId);
    // By this name callers get readGameFile, not the C++ function called readBinaryFile: absolute
    // paths outside the voice and photo folders answer nothing. Binding the C++ function directly
    // would drop that check.
    names.function("readBinaryFile", readGameFile);
    names.function("c3bToStr", c3bToStr);
    // A reference to formatText, so both names stand for one function.
    names.function("tipsFormat", tipsFormat);
}

}

// Has to run before anything published here is looked up by name. It asks for the instances of
// BattleField, PathTool and FeatureFunctions on the way, so whatever those need must be in place.
void publishServices(Names& names) {
    publishFeatures(names);
    publishBattle(names);
    publishNativeLayer(names);
    publishPaths(names);
    publishSettingsAndTime(names);
    publishConstants(names);
    publishItemIcon(names);
    publishFunctions(names);
}

}
