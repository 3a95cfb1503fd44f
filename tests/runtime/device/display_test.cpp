/*
 * Checks how the design size is fitted to a screen, which edges remain clear of notches and unsafe
 * areas, and how the layers of the main scene are kept. A test sets the build's values, the frame
 * or the answers of the device first, then asks the display, which works its numbers out from
 * them. The layout is centred on the design, so on a tall screen the bottom edge is negative and
 * the top lies above the design height.
 */
#include "runtime/fixture.h"

#include "core/build_globals.h"
#include "platform/scene/screen.h"
#include "runtime/device/display.h"
#include "runtime/view_manager.h"
#include "services/native_layer.h"

using namespace quest;

namespace {

struct DisplayTest : RuntimeTest {
    void design(double width, double height, std::string_view autoscale) {
        build().CC_DESIGN_RESOLUTION =
            Table::record({{"width", width}, {"height", height}, {"autoscale", autoscale}});
    }
    // Answers in place of the device: the name for one command, the notch for the others. Only
    // views of the texts are kept, so callers must pass text that lives long enough, such as
    // literals.
    void device(std::string_view name, std::string_view notch = "") {
        DeviceObject::getInstance().callText = [=](std::string_view command, auto...) {
            return std::string(command == "getDeviceName" ? name : notch);
        };
    }
    void phone(int platform, Size frame) {
        build().PLATFORM = platform;
        theScreen().setFrameSize(frame);
    }
};

}

TEST_F(DisplayTest, OpensAWindowOfTheDesignSize) {
    design(750, 1334, "fixed_width");
    EXPECT_EQ(display().size, (Size{750, 1334}));
    EXPECT_EQ(theScreen().frameSize(), (Size{750, 1334}));
    {
        // A second game has a display of its own, which falls back to 720 by 1280 without a
        // design.
        Game other;
        build().CC_DESIGN_RESOLUTION = nullptr;
        display();
        EXPECT_EQ(theScreen().frameSize(), (Size{720, 1280}));
    }
}

TEST_F(DisplayTest, FitsTheDesignToATallScreen) {
    theScreen().setFrameSize({1080, 2340});
    // The width decides: 1080 / 720 is 1.5, and 2340 / 1.5 gives a height of 1560.
    EXPECT_EQ(display().size, (Size{720, 1560}));
    EXPECT_EQ(display().top_center, (Point{360, 1560}));
    // The height of 1560 divided by the design's 1280.
    EXPECT_EQ(display().getMaxScale(), 1.21875);
    EXPECT_EQ(display().getMinScale(), 1);
    EXPECT_EQ(display().getScale(), 1);
    EXPECT_EQ(display().specialScale(), 1);
    // The 280 units beyond the design are split evenly: (1280 - 1560) / 2 is -140, and 1560 more
    // is the top at 1420.
    EXPECT_EQ(display().getBottom(), -140);
    EXPECT_EQ(display().getTop(), 1420);
    const auto panel = make<Node>();
    panel->setContentSize({600, 1560});
    EXPECT_EQ(display().getBottom(panel.get()), 0);
    // Seen from a panel that is 600 wide and centred, the screen begins at (600 - 720) / 2 = -60
    // and ends 720 further, at 660.
    EXPECT_EQ(display().getLeft(panel.get()), -60);
    EXPECT_EQ(display().getRight(panel.get()), 660);
    EXPECT_EQ(game.names.get("display")["height"], Value(1560));
    EXPECT_EQ(game.names.get("display")["getTop"](), Value(1420));
}

TEST_F(DisplayTest, FollowsTheScalingPolicy) {
    theScreen().setFrameSize({1080, 2340});
    const struct {
        std::string_view autoscale;
        // FILL_ALL takes the frame as it is, so the bottom is (1280 - 2340) / 2 = -530.
        // FIXED_HEIGHT scales by 2340 / 1280, which leaves a width of about 590.8.
        Size size;
        double bottom, top;
    } cases[] = {{"FILL_ALL", {1080, 2340}, -530, 1810},
                 {"FIXED_HEIGHT", {590, 1280}, 0, 1280},
                 {"EXACT_FIT", {720, 1280}, 0, 1280},
                 {"SHOW_ALL", {720, 1280}, 0, 1280}};
    for (const auto& [autoscale, size, bottom, top] : cases) {
        design(720, 1280, autoscale);
        display().setAutoScale(build().CC_DESIGN_RESOLUTION);
        // The tolerance of one unit covers the fraction of the width at a fixed height.
        EXPECT_NEAR(display().width, size.width, 1) << autoscale;
        EXPECT_NEAR(display().height, size.height, 1) << autoscale;
        EXPECT_EQ(display().getBottom(), bottom) << autoscale;
        EXPECT_EQ(display().getTop(), top) << autoscale;
    }

    const auto resolution = Table::record({{"width", "720"}, {"height", 1280}, {"autoscale", "NO_BORDER"}});
    // The callback sees the frame and overrides the policy given beside it, so NO_BORDER becomes
    // fixed_width and the height 1560. The width given as text counts as a number.
    resolution->set(
        "callback", makeFunction([](const Value& frame) {
            return Table::record({{"autoscale", frame["width"].number() == 1080 ? "fixed_width" : "none"}});
        }));
    display().setAutoScale(resolution);
    EXPECT_EQ(display().size, (Size{720, 1560}));
    resolution->set("height", 0);
    EXPECT_THROW(display().setAutoScale(resolution), Error);
    // What is no record is ignored and the last good size stays, while a height of zero is an
    // error.
    display().setAutoScale("no record");
    EXPECT_EQ(display().size, (Size{720, 1560}));
}

TEST_F(DisplayTest, KeepsClearOfNotches) {
    phone(BuildGlobals::ANDROID, {720, 1560});
    const struct {
        std::string_view name;
        // Without a notch the top is 1420, as for the last phone. The first one is moved down by
        // 65 and the others by 50.
        double top;
    } phones[] = {{"HONOR_HWPCT(PCT-AL10)", 1355},
                  {"HONOR_HWOXF(OXF-AN00)", 1370},
                  {"HONOR_HWTNY(TNY-AL00)", 1370},
                  {"Xiaomi_cepheus(MI 9)", 1370},
                  {"Xiaomi_polaris(MI MIX 2S)", 1420}};
    for (const auto& [name, top] : phones) {
        // The answer about the notch is remembered, so it has to be forgotten before the next
        // phone.
        display().NOTICE_IN_SCREEN.reset();
        // The first phone reports its notch when asked; the others say nothing, so the name has to
        // be enough for them.
        device(name, name == phones[0].name ? "yes" : "");
        EXPECT_EQ(display().getTop(), top) << name;
    }
    EXPECT_FALSE(display().hasNotchInScreen());
    device("", "yes");
    EXPECT_FALSE(display().hasNotchInScreen()) << "asked once a run";
}

TEST_F(DisplayTest, KeepsInsideTheSafeArea) {
    phone(BuildGlobals::IPHONE, {720, 1560});
    theScreen().setSafeArea(Rect{0, 34, 720, 1500});
    // 17 above the usual -140, which is half of the 34 units left free at the bottom.
    EXPECT_EQ(display().getBottom(), -123);
    EXPECT_DOUBLE_EQ(display().getTop(), 1407.6);
    theScreen().setSafeArea(Rect{0, 0, 720, 1560});
    // Even when the whole screen is reported as safe, an iPhone this tall keeps 34 units free at
    // the bottom.
    EXPECT_EQ(display().getSafeAreaRect().y, 34);
    // The same screen on an iPad has the plain edges again.
    build().PLATFORM = BuildGlobals::IPAD;
    EXPECT_EQ(display().getBottom(), -140);
    EXPECT_EQ(display().getTop(), 1420);
}

TEST_F(DisplayTest, LayersAreDrawnByTheirTags) {
    ViewManager& views = ViewManager::getInstance();
    EXPECT_EQ(&views.getLayerByTag(), views.ui_layer.get());
    // Tags run from 1 to 11, and whatever lies outside falls back to the layer of the interface.
    EXPECT_EQ(&views.getLayerByTag(12), views.ui_layer.get());
    for (const Value& unlisted : {Value("x"), Value(5.5), Value(false)})
        EXPECT_EQ(views.get("getLayerByTag")(&views, unlisted), Value(views.ui_layer)) << toText(unlisted);
    std::vector<Node*> drawn;
    for (const Ref<Node>& layer : views.base_layout->children()) drawn.push_back(layer.get());
    std::vector<Node*> by_tag;
    for (int tag = 1; tag <= 11; ++tag) by_tag.push_back(&views.getLayerByTag(tag));
    // The layers are children in the order of their tags, so a higher tag is drawn later.
    EXPECT_EQ(drawn, by_tag);
    EXPECT_EQ(by_tag[ViewMgrTag::DEBUG_TAG - 1], views.gm_layer.get());

    const auto first = make<Node>(), second = make<Node>(), third = make<Node>();
    views.addToLayerByTag(first, ViewMgrTag::MSG_TAG);
    views.addToLayerByTag(second, ViewMgrTag::MSG_TAG, 100);
    views.addToLayerByTag(third, ViewMgrTag::MSG_TAG);
    EXPECT_EQ(first->order(), 1);
    EXPECT_EQ(second->order(), 100);
    // Without a given order a node gets its place among the children: the third gets 3, whatever
    // the second asked for.
    EXPECT_EQ(third->order(), 3);

    views.setLayerVisible(false, ViewMgrTag::UI_TAG);
    EXPECT_FALSE(views.ui_layer->isVisible());
    EXPECT_FALSE(views.ui_layer->isEnabled());
    // No tag at all is accepted silently, unlike an unknown one, which throws here although
    // looking it up does not.
    views.setLayerVisible(false, std::nullopt);
    try {
        views.setLayerVisible(true, 12);
        FAIL();
    } catch (const Error& error) {
        EXPECT_STREQ(error.what(), "沒有相應層給你設置顯示狀態 ..12");
    }
}

TEST_F(DisplayTest, TheSceneIsBuiltAnewAfterItsEnd) {
    // Holding the old scene keeps its address from being used again, so the comparison at the end
    // means something.
    const Ref<Scene> scene = ViewManager::getInstance().getMainScene();
    EXPECT_EQ(ViewManager::getInstance().getMainScene(), scene.get());
    ViewManager::getInstance().addToLayerByTag(make<Node>());
    ViewManager::getInstance().DeleteMe();
    EXPECT_TRUE(scene->children().empty());
    EXPECT_NE(ViewManager::getInstance().getMainScene(), scene.get());
    // The node added before went with the old scene and is not carried over.
    EXPECT_TRUE(ViewManager::getInstance().ui_layer->children().empty());
}
