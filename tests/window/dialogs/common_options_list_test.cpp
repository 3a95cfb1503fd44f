/*
 * Chooses entries of the options menu by their number and checks which controller or event hears
 * of it, and with what. choose() fills the menu with a single entry and taps it; confirm() answers
 * the dialog that some entries open first and returns its question. The calls are noted as texts
 * that join the target's fields, so "7srv_2" is 7 followed by srv_2, and "srv_27" is the same two
 * the other way round.
 */
#include "window/fixture.h"

#include "core/events.h"
#include "services/event_ids.h"
#include "services/features.h"
#include "window/dialogs/common_alert.h"
#include "window/dialogs/common_options_list.h"

using namespace quest;

namespace {

struct CommonOptionsListTest : WindowTest {
    CommonOptionsListTest() {
        // The base class has already put the main scene on the screen, and the menu member exists
        // before this body runs. The position is the middle of the 720 by 1280 screen.
        ViewManager::getInstance().getLayerByTag(ViewMgrTag::UI_TAG).addChild(menu);
        menu->setPosition({360, 640});
    }
    /// Opens the menu with one action and chooses it.
    void choose(int id) {
        // Choosing hides the menu, as checked below, so it must be shown again before each further
        // choice.
        menu->setVisible(true);
        menu->setDataList({id}, target);
        tap(menu->btn_list.at(0));
        EXPECT_FALSE(menu->isVisible());
    }
    /// The last dialog, answered.
    std::string confirm() {
        // The length of the list is also the key of its last entry, the dialog opened latest. If
        // none is open this gives no alert, and the text returned instead makes the comparison
        // fail without a crash.
        const Ref<CommonAlert> alert =
            CommonAlert::map_list()->get(CommonAlert::map_list()->length()).object<CommonAlert>();
        if (!alert) return "no dialog";
        // Read before the tap, because answering closes the dialog.
        const std::string question = dynamic_cast<Label&>(*alert->alert_txt).text();
        settle();
        tap(alert->ok_btn);
        settle();
        return question;
    }

    OptionsTarget target = {7, "srv_2", "小明"};
    Ref<CommonOptionsList> menu = make<CommonOptionsList>();
};

}

TEST_F(CommonOptionsListTest, PacksItsButtonsFromTheTop) {
    // An empty list must leave no frame or background behind.
    menu->setDataList({}, target);
    EXPECT_TRUE(menu->children().empty());
    for (const auto& ids : std::vector<std::vector<int>>{{1, 15, 18}, {2, 11, 3}}) {
        menu->setDataList(ids, target);
        // One number of the second list gets no button, so two remain of three. Filling the same
        // menu again also shows that the earlier buttons are gone.
        const size_t buttons = ids[1] == 11 ? 2 : 3;
        ASSERT_EQ(menu->btn_list.size(), buttons);
        // Each button takes 59, and the 18 are a margin of 10 above and 8 below, checked further
        // down: three buttons give 195, two give 136.
        EXPECT_EQ(menu->contentSize(), (Size{186, buttons * 59.0 + 18}));
        EXPECT_EQ(menu->container->contentSize(), menu->contentSize());
        EXPECT_EQ(menu->btn_list.front()->boundingBox().top(), menu->contentSize().height - 10);
        EXPECT_EQ(menu->btn_list.back()->boundingBox().y, 8);
    }
    EXPECT_EQ(menu->btn_list[1]->button->getLabel()->text(), "請離隊友");
}

TEST_F(CommonOptionsListTest, AsksBeforeWhatCanNotBeUndone) {
    Calls calls;
    GuildController& guild = GuildController::getInstance();
    guild.requestKickOutMember = [&](double rid, std::string_view srv_id) {
        calls.push_back(toText(rid) + std::string(srv_id));
    };
    guild.requestExitGuild = [&] { calls.push_back("exit"); };
    choose(16);
    // The request must wait for the answer, so nothing may be noted until confirm() has tapped the
    // button.
    EXPECT_TRUE(calls.empty());
    EXPECT_EQ(confirm(), "確定將 小明 踢出聯盟嗎? 真是狠心的盟主啊!");
    choose(19);
    EXPECT_EQ(confirm(), "確定要退出聯盟嗎?給你機會考慮清楚");
    EXPECT_EQ(calls, (Calls{"7srv_2", "exit"}));
}

TEST_F(CommonOptionsListTest, NamesTheGuildPositionThatItAppointsTo) {
    Calls calls;
    GuildController::getInstance().changeMemberPosition = [&](double rid, std::string_view srv_id,
                                                              int position) {
        calls.push_back(toText(rid) + std::string(srv_id) + " to " + toText(position));
    };
    // The entries 12, 13 and 14 ask for the positions 1, 2 and 3, each with a question of its own.
    choose(12);
    EXPECT_EQ(confirm(), "確定任免 小明 為 會長 嗎?現在反悔還來得及!");
    choose(13);
    EXPECT_EQ(confirm(), "確定任免 小明 為 副會長 嗎?");
    choose(14);
    EXPECT_EQ(confirm(), "確定將 小明 降職為 成員 嗎?");
    EXPECT_EQ(calls, (Calls{"7srv_2 to 1", "7srv_2 to 2", "7srv_2 to 3"}));
}

TEST_F(CommonOptionsListTest, TellsFeaturesWhomItIsAbout) {
    Calls calls;
    const auto note = [&](std::string text) { calls.push_back(std::move(text)); };
    TeamController::getInstance().send_13294 = [&](std::string_view srv_id, double rid) {
        note(std::string(srv_id) + toText(rid));
    };
    ContactController::getInstance().openContactPanel = [&](int, const Contact& contact, int group) {
        // Notes the group after the server, so "srv_22" is srv_2 with group 2.
        note(contact.srv_id + std::to_string(group));
    };
    GlobalEvent::getInstance().Bind(FriendEvent::FRIEND_ADD,
                                    [&](Args friends) { note(toText(friends[0]) + toText(friends[1])); });
    choose(10);
    choose(18);
    // With the target on the same server, the same entry 18 opens group 1 where it opened group 2
    // before.
    RoleController::getInstance().isTheSameSvr = [](std::string_view) { return true; };
    choose(18);
    choose(15);
    // The calls come in the order of the choices. Entries 10 and 15 both give srv_2 and 7, while
    // the two in the middle differ only in the group.
    EXPECT_EQ(calls, (Calls{"srv_27", "srv_22", "srv_21", "srv_27"}));
}
