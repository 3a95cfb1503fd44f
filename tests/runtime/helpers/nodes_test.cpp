/*
 * Checks the helpers that make nodes, load their pictures, delay calls, guard calls, play effects
 * and set filters. The fixture runs an empty scene and puts a picture of 4 by 4 in the game's
 * folder. Tests usually make a node in that scene, let frames pass with the clock or
 * finishLoading(), and then look at the node or at what the callbacks recorded. Services such as
 * the battle and the crash report are replaced by assigning functions to their members.
 */
#include "runtime/fixture.h"

#include "core/build_globals.h"
#include "platform/scene/screen.h"
#include "runtime/helpers/effect_once.h"
#include "runtime/helpers/factories.h"
#include "runtime/helpers/node_filters.h"
#include "runtime/helpers/node_guards.h"
#include "runtime/helpers/spines.h"
#include "runtime/helpers/texture_loaders.h"
#include "runtime/helpers/timing.h"
#include "services/battle_services.h"
#include "services/native_layer.h"

using namespace quest;

namespace {

struct NodesTest : RuntimeTest {
    NodesTest() {
        putImage("icon/a.png");
        theScreen().run(scene);
    }
    /// How many effects play.
    size_t playing() const { return scene->children().size(); }
    // Each effect under way is a child of the shared scene, and playing() counts those children. A
    // test that uses playing() must therefore add nothing else to the scene.
    void effect(const std::string& name, std::function<void()> finish = nullptr, bool again = false) {
        playEffectOnce({.name = name, .parent = scene.get(), .finish = finish, .queue_again = again});
    }

    Ref<Scene> scene = make<Scene>();
};

}

TEST_F(NodesTest, FactoriesFillInTheHouseDefaults) {
    const auto label = createLabel(
        {.font_size = 24, .text_colour = 175, .x = 10, .y = 20, .text = "確定", .parent = scene.get()});
    EXPECT_EQ(label->textColour(), (Colour{104, 69, 42}));
    EXPECT_EQ(label->position(), (Point{10, 20}));
    EXPECT_EQ(label->anchor(), Point());
    EXPECT_EQ(label->parent(), scene.get());
    EXPECT_EQ(createLabel({.text_colour = 142})->textColour(), Colour()) << "an index without a colour";

    const auto image = createImage({.parent = scene.get(), .image = "icon/a.png", .x = 5});
    EXPECT_EQ(image->contentSize(), (Size{4, 4}));
    EXPECT_EQ(image->position(), Point()) << "placed only with both coordinates";
    EXPECT_EQ(image->anchor(), (Point{0.5, 0.5}));
    EXPECT_FALSE(createSprite({})->image());

    const auto [background, bar] = createLoadingBar(
        {.background = "icon/a.png", .bar = "icon/a.png", .size = {200, 30}, .parent = scene.get()});
    EXPECT_EQ(background->contentSize(), (Size{200, 30}));
    // The bar leaves a margin of 2 on each side of its background: 200 - 4 = 196 and 30 - 4 = 26.
    // It sits at half the height, 30 / 2 = 15.
    EXPECT_EQ(bar->contentSize(), (Size{196, 26}));
    EXPECT_EQ(bar->position(), (Point{1, 15}));

    // By name the arguments go by position: 7 and 8 are the coordinates, empty values skip what is
    // not wanted, and 3 becomes the order.
    const Value by_name = game.names.get("createImage")(scene, "icon/a.png", 7, 8, Value(), Value(), 3);
    ASSERT_TRUE(by_name.object<Sprite>());
    EXPECT_EQ(by_name.object<Sprite>()->position(), (Point{7, 8}));
    EXPECT_EQ(by_name.object<Sprite>()->order(), 3);
}

TEST_F(NodesTest, AnEditBoxWritesInTheFontOfTheBuild) {
    // Set before the box is made, the font reaches both the typed text and the placeholder.
    build().DEFAULT_FONT = "font/other.ttf";
    const auto box = createEditBox({});
    EXPECT_EQ(box->fontName(), "font/other.ttf");
    EXPECT_EQ(box->placeholder().fontName(), "font/other.ttf");
}

TEST_F(NodesTest, ByNameFactoriesTakeWhatCallersHaveAtHand) {
    // An amount as small as 500 is not shortened and comes back as a number, so the label has to
    // turn it into text itself.
    const Value none, amount = game.names.get("MoneyTool")["GetMoneyWanString"](500);
    EXPECT_EQ(game.names.get("createLabel")(20, 1, none, 0, 0, amount)["text"], Value("500"));
    // A scale that is not a number counts as 1 instead of failing.
    for (const Value& scale : {Value(false), Value("big")})
        EXPECT_EQ(game.names.get("createSpineByName")("H99999", none, scene, 0, scale)["scaleX"], Value(1));
}

TEST_F(NodesTest, ADefaultModelStandsInForWhatIsMissing) {
    build().PLATFORM_NAME = "demo";
    build().EQUIPMENT_QUALITY = 1;
    const auto hero =
        createSpineByName({.name = "H30001", .action = "action", .parent = scene.get(), .scale = 0.5});
    EXPECT_EQ(hero->scaleX(), 0.5);
    EXPECT_EQ(game.names.get("__down_spine_list")["H30001"], "H30001");
    EXPECT_FALSE(createSpineByJson("H30001", "action"));
    EXPECT_TRUE(createSpineByJson("H99999", "action"));
    EXPECT_EQ(getPixelFormat("H30001"), PixelFormat::RGBA4444);

    // When getIsNoramalBattle answers false, the armature takes its speed from the battle model,
    // here 2.
    BattleController::getInstance().getIsNoramalBattle = [] { return false; };
    BattleController::getInstance().getModel().getTimeScale = [] { return 2.0; };
    EXPECT_EQ(createArmature("H30001", "stand")->timeScale(), 2);
}

TEST_F(NodesTest, AnimationsTellWhenTheyEnd) {
    std::vector<std::string> ends;
    const auto note = [&](std::string_view animation) { ends.emplace_back(animation); };
    const auto once = createEffectSpine({.loop = false, .on_complete = note});
    // Given dont_play = false, this spine reports no end: the one entry after 2.5 s belongs to the
    // spine that plays once.
    const auto waiting = createEffectSpine({.on_complete = note, .dont_play = false});
    scene->addChild(once);
    scene->addChild(waiting);
    theClock().run(2.5);
    EXPECT_EQ(ends, std::vector<std::string>{"action"});
    once->setAnimation(0, "action", true);
    theClock().run(2.5);
    // The figures fit an animation of one second. Looping for 2.5 s adds two ends to the first,
    // which makes 3. At double speed 2 s more bring the loop to 2.5 + 4 = 6.5 s, so it has ended 6
    // times, and 1 + 6 = 7.
    EXPECT_EQ(ends.size(), 3u);
    once->setTimeScale(2);
    theClock().run(2);
    EXPECT_EQ(ends.size(), 7u);
}

TEST_F(NodesTest, PicturesAppearOnceTheyAreThere) {
    const auto sprite = createSprite({.parent = scene.get()});
    int shown = 0;
    auto loader = loadSpriteTextureFromCDN(sprite.get(), "icon/a.png", ResourcesType::single, nullptr,
                                           std::nullopt, [&] { ++shown; });
    finishLoading();
    EXPECT_TRUE(sprite->image());
    EXPECT_EQ(shown, 1);
    // Without a sprite the call returns null, even though it is handed the loader of the call
    // before.
    loader = loadSpriteTextureFromCDN(nullptr, "icon/a.png", ResourcesType::single, loader);
    EXPECT_FALSE(loader);
}

TEST_F(NodesTest, ByNameALoaderWithoutAPathOrAKindLoadsNothing) {
    const auto sprite = createSprite({.parent = scene.get()});
    const Value none, single = toValue(ResourcesType::single);
    // Fails the test as soon as it is called, since a loader with nothing to load must not report
    // success.
    const Value never = makeFunction([] { ADD_FAILURE(); });
    // One round lacks the path, the other the kind. Each call is also given the loader of the step
    // before and has to release it, which shows in its del_list being gone.
    for (const auto& [path, kind] : {std::pair{none, single}, {"icon/a.png", none}}) {
        const auto previous = make<ResourcesLoad>();
        const Value first = game.names.get("createResourcesLoad")(path, kind, never, previous);
        EXPECT_FALSE(previous->del_list) << "freed all the same";
        const Value second =
            game.names.get("loadImageTextureFromCDN")(sprite, path, kind, first, none, never);
        EXPECT_TRUE(first["del_list"].isNothing());
        finishLoading();
        EXPECT_TRUE(second.object<ResourcesLoad>());
        EXPECT_FALSE(sprite->image());
    }
}

TEST_F(NodesTest, AnAttributesIconBringsItsSheet) {
    // The test loads no sheet itself, so the size of 30 by 30 shows that making the sprite brought
    // in the sheet that holds the icon.
    const auto icon = createSprite({.image = PathTool::getAttrIconByStr("atk")});
    EXPECT_EQ(icon->contentSize(), (Size{30, 30}));
}

TEST_F(NodesTest, DelaysEndWithTheirNode) {
    std::string calls;
    const auto node = make<Node>();
    scene->addChild(node);
    delayOnce([&] { calls += 'a'; }, 0.5);
    delayRun(node.get(), 0.5, [&] { calls += 'b'; });
    delayRun(scene.get(), 0.5, [&] { calls += 'c'; });
    delayRun(nullptr, 0.5, [&] { calls += 'd'; });
    theClock().run(0.25);
    EXPECT_EQ(calls, "");
    // The test still holds the node, so it is the removal from the scene, not the end of the
    // object, that cancels 'b'. 'd' is given a null node and does not run, while 'a' takes no node
    // and does.
    doRemoveFromParent(node.get());
    theClock().run(0.5);
    EXPECT_EQ(calls, "ac");
}

TEST_F(NodesTest, AGuardedCallLogsAndReports) {
    std::string reported;
    CrashReport::getInstance().report = [&](std::string_view message, std::string_view) {
        reported = message;
    };
    build().PLATFORM_NAME = "demo";
    safeCallFunc([] { error("broken"); });
    EXPECT_EQ(reported, "[0,1,demo]broken");
    ASSERT_FALSE(log.empty());
    // The log line continues after the message, so only its beginning is compared.
    EXPECT_TRUE(log.back().starts_with("[0,1,demo]broken\n"));

    // A reporter that throws must not let its error out of the guard.
    CrashReport::getInstance().report = [](std::string_view, std::string_view) { error("no bridge"); };
    EXPECT_NO_THROW(safeCallFunc([] { error("broken"); }));
}

TEST_F(NodesTest, EffectsTakeTurns) {
    std::string finished;
    // The letter is captured by value because the parameter is gone by the time the effect ends.
    const auto finish = [&](char letter) { return [&finished, letter] { finished += letter; }; };
    effect("E1", finish('a'));
    effect("E1", finish('x')); // plays already
    effect("E2", finish('b'));
    effect("E3", finish('c'));
    EXPECT_EQ(playing(), 1u);
    // One effect lasts about a second, so three in a row are over after 3.5 s.
    theClock().run(3.5);
    EXPECT_EQ(finished, "abc");
    EXPECT_EQ(playing(), 0u);

    finished.clear();
    effect("E1", finish('a'));
    // With queue_again the second E1 waits for its turn instead of being dropped. The E2 with
    // ignore_busy starts beside the first at once, hence two children.
    effect("E1", finish('b'), true);
    playEffectOnce({.name = "E2", .parent = scene.get(), .ignore_busy = true});
    EXPECT_EQ(playing(), 2u);
    theClock().run(3.5);
    EXPECT_EQ(finished, "ab");

    finished.clear();
    playEffectOnce({.name = "E1", .finish = finish('a')});
    EXPECT_EQ(finished, "a") << "nowhere to play";
    // The effect without a parent has already called finish but still holds its turn, so E2 does
    // not show yet. After 1.1 s the turn is free again.
    effect("E2");
    EXPECT_EQ(playing(), 0u);
    theClock().run(1.1);
    effect("E3");
    EXPECT_EQ(playing(), 1u);
}

TEST_F(NodesTest, FiltersReachEverythingBelow) {
    const auto child = createSprite({.parent = scene.get()});
    setChildUnEnabled(true, scene.get());
    ASSERT_TRUE(child->filter());
    EXPECT_EQ(child->filter()->kind, Filter::GREY);
    setChildUnEnabled(false, scene.get());
    EXPECT_FALSE(child->filter());
    // The first argument may be empty; the outline is still set, in its own colour.
    game.names.get("setOutlineStatus")(Value(), child);
    ASSERT_TRUE(child->filter());
    EXPECT_EQ(child->filter()->colour, (Colour{247, 211, 162}));

    // doRelease clears a reference when others hold the node too, as the scene does with the
    // child, and keeps the one that is the sole owner.
    Ref<Node> only = make<Node>(), shared = child;
    doRelease(only);
    doRelease(shared);
    EXPECT_TRUE(only);
    EXPECT_FALSE(shared);
}
