/*
 * Clears away a fixed list of windows, tips and dialogs by asking the controller of each feature
 * in turn. The dialogs go first, and many of the other calls pass false to a method that otherwise
 * opens the window. The list is written out by hand, so a further window is reached only if it
 * gets a call here.
 */
#include "services/battle_services.h"
#include "services/features.h"
#include "window/dialogs/common_alert.h"
#include "window/view/base_view.h"

namespace quest {

// It stands here, and not with the other parts of BaseView, since it knows the dialogs.
void BaseView::closeSomeWin(bool keep_summon) {
    CommonAlert::closeAllWin();
    TipsManager::getInstance().hideTips();
    TipsManager::getInstance().showBackPackCompTips(false);
    ChatController::getInstance().closeChatUseAction();
    ArenaController::getInstance().openArenaChampionTop3Window();
    BattleController::getInstance().closeBattleResultWindow();
    HeroController::getInstance().openEquipTips(false);
    BattleDramaController::getInstance().openDramHookRewardView(false);
    LevupgradeController::getInstance().openMainWindow(false);
    ActionController::getInstance().openFirstChargeView(false);
    ActionController::getInstance().openActionMainPanel(false);
    VipController::getInstance().openVipMainWindow(false, std::nullopt);
    WelfareController::getInstance().openMainWindow(false);
    HallowsController::getInstance().openHallowsTips(false);
    FriendController::getInstance().openFriendFindWindow(false);
    FriendController::getInstance().openFriendWindow(false);
    OnlineGiftController::getInstance().openOnlineGiftView(false);
    FriendController::getInstance().openFriendCheckPanel(false);
    Endless_trailController::getInstance().openEndlessBuffView(false, {}, true);
    // Calls above this line run in either case. Those below are skipped with keep_summon, which
    // leaves the two summon windows as they are.
    if (keep_summon) return;
    PartnersummonController::getInstance().openSummonGainWindow(false);
    PartnersummonController::getInstance().openSummonGainShowWindow(false);
}

}
