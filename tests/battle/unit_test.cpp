/*
 * Plays a battle unit's view through a fight, its turns, tints and departure, and checks the nodes
 * that result. The tests call the unit directly, as a battle would, then move theClock() forward
 * by hand, so changes that take time can be checked halfway. Hooks on the battle, its model and
 * the field give the answers the view asks for, so they are set before the calls that depend on
 * them. A Handle turns false once its node is gone, which is how the tests see that old bodies,
 * numbers and roots have been freed.
 */
#include "fixture.h"

#include <array>

using namespace quest;

using UnitTest = BattleTest;

/// What a player sees of one round: a run, a blow, its damage, a buff, a death and a return to life.
TEST_F(UnitTest, FightsARound) {
    // The foe is later given buff 1 of kind 7. Kind 7 has the icon 3020, so its item is found
    // under 3020, not under 1 or 7.
    supply("SkillData", {{"data_get_buff", Table::record({{7, Table::record({{"icon", 3020}})}})}});
    battle.getActTime = [](std::string_view) { return 0.4; };
    int ready = 0;
    battle.getModel().addReadySum = [&] { ++ready; };
    const auto hero = this->hero();
    const auto foe = enemy();
    foe->reverse();

    hero->doRun();
    hero->runAction(act::moveTo(0.5, {400, 300}));
    theClock().run(0.5);
    hero->doStand();
    EXPECT_EQ(hero->getPosition(), (Point{400, 300}));
    EXPECT_EQ(ready, 1);

    hero->playActionOnce("attack");
    EXPECT_EQ(hero->body_action_name, "attack");
    foe->setHpPercent(45);
    foe->playFontMessage({.content = "-550", .parent = scene.get()});
    foe->updataBuffList({{1, 7}});
    // Taken right after the message, while its node is still the last child of the scene.
    const Handle<Node> damage = scene->children().back();
    EXPECT_EQ(foe->ui_hp->percent(), 45);
    theClock().run(0.2);
    // The second bar takes 0.4 seconds to follow the first from 100 to 45, so after 0.2 it is
    // halfway: (100 + 45) / 2 = 72.5.
    EXPECT_NEAR(foe->ui_hp2->percent(), 72.5, 0.1) << "what was lost drains away";
    EXPECT_EQ(damage->opacity(), 255);
    EXPECT_GT(damage->position().y, foe->getPosition().y + foe->role_height);
    theClock().run(0.4);
    EXPECT_EQ(foe->ui_hp2->percent(), 45);
    EXPECT_FALSE(damage) << "the number is gone";
    EXPECT_TRUE(foe->buff_list_item.at(3020).icon->isShown());

    foe->setHpPercent(0);
    foe->removeBuffIcon(1);
    foe->is_die = true;
    foe->showSpineModel(false);
    foe->handleGuiHunStatus(true);
    theClock().run(0.5);
    EXPECT_FALSE(foe->spine->isShown());
    EXPECT_TRUE(foe->ghost->isShown());
    // The item of the removed icon is kept in the pool rather than thrown away.
    EXPECT_EQ(foe->buff_pool_item.size(), 1u);

    foe->is_die = false;
    foe->handleGuiHunStatus(false);
    foe->showSpineModel(true);
    foe->setHpPercent(30);
    // One frame is enough here: going up from 0 to 30 the second bar jumps, where a fall would
    // still be draining.
    theClock().step();
    EXPECT_FALSE(foe->ghost);
    EXPECT_TRUE(foe->spine->isShown());
    EXPECT_EQ(foe->ui_hp2->percent(), 30) << "health that comes back shows at once";
}

TEST_F(UnitTest, EachActionHasABodyOfItsOwn) {
    const auto hero = this->hero();
    const Handle<Node> first = hero->spine;
    hero->doStand();
    EXPECT_EQ(hero->spine, first) << "it stands already";
    hero->doRun();
    const Handle<Node> running = hero->spine;
    EXPECT_NE(running, first);
    hero->doRun();
    EXPECT_EQ(hero->spine, running);
    // With a blank as second argument the action name changes but the body stays.
    hero->playActionOnce("attack", " ");
    EXPECT_EQ(hero->spine, running);
    EXPECT_EQ(hero->base_action_name, "attack");
    // The first body was replaced by doRun() above. A frame passes before its handle is checked.
    theClock().step();
    EXPECT_FALSE(first) << "old bodies go";

    // An elfin starts without a body and gets one with its first action.
    const auto elf = unit({}, {.body_spine_name = "H30001", .spine_type = BattleObjectType::Elfin});
    EXPECT_FALSE(elf->spine);
    elf->playActionOnce();
    EXPECT_TRUE(elf->spine);
}

TEST_F(UnitTest, ANewBodyStartsAtRest) {
    const auto running = SpineRenderer::createSpine("H99999", "run", true);
    // Measured before any time passes, so this is the pose both bodies begin with, although their
    // actions differ.
    const Rect at_rest = SpineRenderer::createSpine("H99999", "action", true)->reach();
    EXPECT_EQ(running->reach(), at_rest);
    scene->addChild(running);
    theClock().run(0.1);
    EXPECT_NE(running->reach(), at_rest);
}

TEST_F(UnitTest, StandsAndTurnsWhereItIsTold) {
    const auto hero = unit({100, 300}, {.body_spine_name = "H30001", .scale = 2, .spine_scale2 = 0.5});
    EXPECT_EQ(hero->root->order(), 980) << "in front of those that stand higher";
    EXPECT_EQ(hero->role_height, 240);
    BattleField::getInstance().gridPosToScreenPos = [](Point cell) { return cell * 10; };
    // The hook multiplies the cell by ten, so (5, 6) lands at (50, 60).
    hero->setPosByGrid({5, 6});
    EXPECT_EQ(hero->getPosition(), (Point{50, 60}));

    hero->createEncircleEffect("E1");
    // The body is drawn at 0.5, and 0.5 * 2 = 1, so the two scales cancel out.
    EXPECT_EQ(hero->encircle_effect->scaleX(), 2) << "the effect keeps its size";
    hero->reverse();
    EXPECT_EQ(hero->spine_root->scaleX(), -0.5);
    EXPECT_EQ(hero->spine_root->scaleY(), 0.5);
    // Turning mirrors the body alone. The health bar would read backwards if it were mirrored too.
    EXPECT_EQ(hero->hp_root->scaleX(), 1);
    // Without an argument reverse() turns the unit round; with one it takes the given direction.
    hero->reverse(1);
    EXPECT_EQ(hero->spine_root->scaleX(), 0.5);

    // The unit was made with scale 2. It has grown to 3 after 0.1 seconds, is still at 3 after 0.2
    // and is back at 2 after 0.3.
    hero->setScale(3, 0.2, 0.1, 0.2);
    theClock().run(0.1);
    EXPECT_NEAR(hero->root->scaleX(), 3, 1e-6);
    theClock().run(0.1);
    EXPECT_NEAR(hero->root->scaleX(), 3, 1e-6);
    theClock().run(0.1);
    EXPECT_NEAR(hero->root->scaleX(), 2, 1e-6);
}

TEST_F(UnitTest, StandsInTheShadeDuringAFight) {
    const auto hero = this->hero();
    const auto colours = [&] { return std::array{hero->spine->colour(), hero->shadow->colour()}; };
    const auto all = [](uint8_t level) {
        return std::array{Colour{level, level, level}, Colour{level, level, level}};
    };
    hero->setBlack(true);
    EXPECT_EQ(colours(), all(128));
    EXPECT_EQ(hero->black_type, "setBlack");
    hero->playActionOnce();
    EXPECT_EQ(hero->spine->colour(), Colour()) << "a new body is not tinted";
    // The new body is at 255 already, but the call has to bring the shadow back as well.
    hero->setBlack(false);
    EXPECT_EQ(colours(), all(255));

    // For a dead unit the two ordinary calls change nothing; setBlackDie() is the one that tints
    // it, to 110 instead of 128.
    hero->is_die = true;
    hero->setBlack(true);
    hero->setBlack2(true);
    EXPECT_EQ(colours(), all(255));
    EXPECT_TRUE(hero->root->isVisible());
    hero->setBlackDie(true);
    EXPECT_EQ(colours(), all(110));

    // Outside a fight the call is ignored entirely: neither the colours nor black_type change.
    battle.isInFight = [] { return false; };
    hero->setBlackDie(false);
    EXPECT_EQ(colours(), all(110));
    EXPECT_EQ(hero->black_type, "setBlackDie");
}

TEST_F(UnitTest, LeavesTheField) {
    struct Case {
        bool fade;
        std::optional<double> speed;
        double seconds;
    };
    // The seconds are the time the body may take to go: about 0.1 at speed 0, and 0.5 at speed 1
    // or with no speed given.
    for (const auto& [fade, speed, seconds] :
         {Case{false, std::nullopt, 0.02}, Case{true, 0, 0.1}, Case{true, 1, 0.5}, Case{true, {}, 0.5}}) {
        auto hero = this->hero();
        const Handle<Node> root = hero->root, body = hero->spine;
        hero->release(fade, speed);
        if (fade) {
            theClock().run(seconds / 2);
            // Half of 255 is about 128. The wide margin is needed because the shortest fade has
            // just a few frames.
            EXPECT_NEAR(body->opacity(), 128, 48);
            EXPECT_TRUE(root->isShown());
            // This asks whether a speed was given, not whether it is 0, so the case with speed 0
            // keeps its view.
            if (!speed) hero = nullptr; // also when nobody holds the view
        }
        theClock().run(seconds / 2 + 0.05);
        EXPECT_FALSE(body);
        if (!hero) {
            EXPECT_FALSE(root);
            continue;
        }
        // While somebody holds the view, its root outlives the release, cut off from the scene,
        // until DeleteMe() and one more frame.
        EXPECT_FALSE(root->parent());
        hero->DeleteMe();
        theClock().step();
        EXPECT_FALSE(root);
    }
    EXPECT_TRUE(scene->children().empty());
}

/// The battle goes on telling units that have left, or whose nodes have gone.
TEST_F(UnitTest, AnythingCanBeToldAfterTheEnd) {
    supply("SkillData", {{"data_get_buff", Table::record({{7, Table::record({{"icon", 3020}})}})}});
    // The endings are deletion, release without a fade, and a root that loses its children while
    // the unit lives on. Nothing is compared; the test passes if no call throws or crashes.
    for (const int ending : {1, 2, 3})
        for (const int kind : {BattleObjectType::Hero, BattleObjectType::Hallows, BattleObjectType::Elfin}) {
            const auto unit =
                this->unit({}, {.body_spine_name = "H30001", .spine_type = kind, .is_boss = TRUE});
            const auto tellAll = [&] {
                unit->setupUI({.level = 5});
                // Passing the opposite of rev_value makes this a real turn instead of a repetition
                // of the present direction.
                unit->doRun(), unit->doStand(), unit->reverse(-unit->rev_value), unit->setPosByGrid({});
                unit->setScale(2, 1, 1, 1), unit->setVisible(true), unit->showSpineModel(true);
                unit->setColor({}), unit->setOpacity(200), unit->addChild(make<Node>());
                unit->setBlack(true), unit->setBlack2(false), unit->setBlackDie(true);
                unit->showEffect(true), unit->showBossEffect(true), unit->handleGuiHunStatus(true);
                unit->createEncircleEffect("E" + std::to_string(unit->rev_value));
                unit->setHpPercent(10), unit->reConnectUpdate(1, 2), unit->showHpRoot(true);
                unit->updateResonate(true), unit->updataBuffList({{1, 7}, {2, 7}});
                unit->removeBuffIcon(1), unit->cleanAllBuffIcon(), unit->updataBuffList({{1, 7}});
                unit->playFontMessage({.content = "暈眩"}), unit->playPassiveSkillName("烈焰");
                unit->showHallowsState(true), unit->setHallowsRound(2);
                unit->showElfinSkillIcon({{1, 1}}, {{1, 1}}), unit->showElfinSkillIconAni(1);
            };
            tellAll();
            // A short run leaves timed changes half done when the end comes.
            theClock().run(0.1);
            if (ending == 1) unit->DeleteMe();
            if (ending == 2) unit->release(false);
            if (ending == 3) unit->root->removeAllChildren();
            tellAll();
            theClock().run(3);
            tellAll();
            // Deleting twice has to be harmless, also after the first ending, which has deleted
            // the unit already.
            unit->DeleteMe();
            unit->DeleteMe();
        }
}

TEST_F(UnitTest, IsMadeAndLedByName) {
    const Value type = game.names.get("SpineRenderer");
    const Value position = Table::record({{"x", 30}, {"y", 40}});
    // Arguments go by position, so the empty Values hold the places of those that are left out.
    // Methods called by name then take the unit itself as their first argument.
    const Value unit = type["New"](position, "H30001", Value(), Value(), "stand", 2, 1);
    ASSERT_TRUE(unit.object<SpineRenderer>());
    unit["addToLayer"](unit, scene, 7);
    EXPECT_EQ(unit["getPosition"](unit)["y"], 40);
    EXPECT_EQ(unit["root"].object<Node>()->order(), 7);
    EXPECT_EQ(unit["base_action_name"], "stand");
    EXPECT_EQ(unit["group"], 1);

    // A name the class knows reaches its C++ field; an unknown one is simply kept with the object.
    unit.object()->set("is_die", true);
    unit.object()->set("favourite", "yes");
    EXPECT_TRUE(unit.object<SpineRenderer>()->is_die);
    EXPECT_EQ(unit["favourite"], "yes");

    unit["showEffect"](unit, 1);
    EXPECT_TRUE(unit["role_effect"].isNothing()) << "only true itself shows it";
    unit["showEffect"](unit, true);
    EXPECT_FALSE(unit["role_effect"].isNothing());
    unit["reverse"](unit);
    EXPECT_EQ(unit["rev_value"], -1);
    unit["DeleteMe"](unit);
    EXPECT_TRUE(scene->children().empty());
}
