/*
 * Checks a player's head through its child nodes: the portrait and its frame, a picture that
 * arrives later, touches, and marks such as level and headwear. Some services and configuration
 * are replaced inside the tests, and presses last as long as the test runs the clock, so downloads
 * and long presses end at chosen moments.
 */
#include "window/fixture.h"

#include "services/features.h"
#include "window/widgets/player_head.h"

using namespace quest;

namespace {

struct PlayerHeadTest : WindowTest {
    PlayerHeadTest() {
        theTextures().marks_missing = false;
        Node& layer = ViewManager::getInstance().getLayerByTag(ViewMgrTag::UI_TAG);
        for (const auto& each : {head, square}) {
            layer.addChild(each);
            each->setPosition({360, 640});
        }
        // The touches go to (360, 640), so the square head is moved aside to keep it from lying
        // over the other one.
        square->setPosition({100, 640});
    }

    Ref<PlayerHead> head = make<PlayerHead>();
    Ref<PlayerHead> square = make<PlayerHead>(PlayerHeadOptions{.type = PlayerHeadOptions::square});
};

}

TEST_F(PlayerHeadTest, PortraitsFitTheirMask) {
    putFile("resource/headicon/10101.png", Bitmap(192, 192).png());
    head->setHeadRes(10101);
    EXPECT_EQ(head->icon->scaleX(), 0.5);
    square->setHeadRes(10101);
    EXPECT_EQ(square->icon->scaleX(), 1);
    EXPECT_LT(square->headbg->order(), square->icon->order());

    ReturnActionController::getInstance().getModel().getLessTime = [] { return 60; };
    // 101010000 is 10101 with four zeros appended; the picture stays 192 wide, and return_icon
    // shows while getLessTime gives 60. The plain id hides return_icon again although the time is
    // unchanged.
    head->setHeadRes(101010000);
    EXPECT_EQ(head->icon->contentSize().width, 192);
    EXPECT_TRUE(head->return_icon->isVisible());
    head->setHeadRes(10101);
    EXPECT_FALSE(head->return_icon->isVisible());
}

TEST_F(PlayerHeadTest, OwnPicturesComeLaterAndTakeNoOtherOnesPlace) {
    putFile("resource/headicon/1.png", Bitmap(10, 10).png());
    putFile("own.png", Bitmap(20, 20).png());
    // Callbacks are kept instead of called, so the test decides when each download ends.
    std::vector<std::function<void(std::string)>> downloads;
    CloudStorage::getInstance().downLoadHeadFile =
        [&](auto, double, std::function<void(std::string)> callback) { downloads.push_back(callback); };
    head->setHeadRes(1, {.address = "a", .version = 0});
    EXPECT_TRUE(downloads.empty());
    head->setHeadRes(1, {.address = "a", .version = 3});
    downloads.at(0)("own.png");
    EXPECT_EQ(head->icon->contentSize().width, 20);
    head->setHeadRes(1, {.address = "a", .is_forced = true});
    // This call asks for no own picture while the second download is still open, so the late
    // answer must be dropped: the width is 10 from 1.png, not 20.
    head->setHeadRes(1);
    downloads.at(1)("own.png");
    EXPECT_EQ(head->icon->contentSize().width, 10) << "the head shows another player by now";
}

TEST_F(PlayerHeadTest, FramesMayHaveEffects) {
    const Value row = config("AvatarData")->get("data_avatar_effect")[50];
    // The checks below rest on this row, so changed configuration stops the test here.
    ASSERT_EQ(row["is_only_effect"], Value(1));
    head->showBg(50);
    ASSERT_TRUE(head->bg_effect);
    EXPECT_FALSE(head->headbg->isVisible());
    EXPECT_EQ(head->bg_effect->position(), (Point{54, 54}));
    head->showBg(20);
    EXPECT_FALSE(head->bg_effect);
    EXPECT_TRUE(head->headbg->isVisible());
    head->showBgEffect(true, AvatarEffectRow(Table::record({{"effect_id", "E26197"}})));
    EXPECT_EQ(head->bg_effect->position(), (Point{55, 55}));
    head->showBg({});
    EXPECT_FALSE(head->headbg->isVisible());
}

TEST_F(PlayerHeadTest, ALongPressIsNoTap) {
    Calls calls;
    head->addCallBack([&](PlayerHead&) { calls.push_back("tap"); }, true);
    head->longCliCallback([&](const Value& data) { calls.push_back(toText(data)); });
    const auto hold = [&](double seconds) {
        theTouches().begin({360, 640});
        theClock().run(seconds);
        theTouches().end({360, 640});
    };
    // Without head data even two seconds count as a tap. With data, 0.9 seconds is still a tap,
    // while 1.1 seconds reports the data and adds no tap on release.
    hold(2);
    head->setHeadData("player");
    hold(0.9);
    hold(1.1);
    EXPECT_EQ(calls, (Calls{"tap", "tap", "player"}));
    theTouches().begin({360, 640});
    theClock().run(1.1);
    theTouches().cancel();
    hold(0.1);
    EXPECT_EQ(calls.back(), "tap") << "a long press that was cancelled is over";
    // The calls so far are tap, tap, player, player, tap; deleting the head under a held touch
    // must keep a sixth from coming.
    theTouches().begin({360, 640});
    head->DeleteMe();
    theClock().run(2);
    EXPECT_EQ(calls.size(), 5u);
}

TEST_F(PlayerHeadTest, MarksAreMadeWhenTheyAreNeeded) {
    head->setLevPositon({1, 1});
    head->setSex(2);
    const Value by_name = head;
    by_name["setSex"](by_name);
    head->showLeader(false);
    EXPECT_EQ(head->children().size(), 1u);
    head->setLev(55);
    head->setSex(1);
    head->showOnline(true, true);
    // The (1, 1) given before setLev still counts, here as (1 + 5, 1 + 65).
    EXPECT_EQ(head->levBg->position(), (Point{6, 66}));
    EXPECT_EQ(head->online_text->text(), "在線");
    head->closeLev();
    EXPECT_FALSE(head->levBg->isVisible());

    // Headwear 3 is the one row here and it is empty, so the size expected below does not come
    // from the configuration.
    game.names.get("Config").object()->set("HeadSurface", Table::record({{3, Table::record({})}}));
    head->showHeadwear(4);
    EXPECT_FALSE(head->wearHead) << "there is no such headwear";
    head->showHeadwear(3);
    EXPECT_EQ(head->wearHead->contentSize(), (Size{116, 116}));
    head->showHeadwear(0);
    EXPECT_FALSE(head->wearHead);
}
