/*
 * Checks the progress bar of a hallow and the skill slots of an elf unit. The slots are fed with
 * pairs of slot and elf id, and with pairs of skill and the round in which it is ready again; the
 * supplied tables link the two by giving each elf the skill of a hundred times its id. The helper
 * reduces every slot to one word or number, and tests move the rounds by changing a member.
 */
#include "fixture.h"

#include "core/events.h"
#include "platform/scene/touch.h"

using namespace quest;

struct SlotsTest : BattleTest {
    SlotsTest() {
        // An elf's skill is a hundred times its id.
        const auto elf = [](double id) {
            return id < 5 ? Value(Table::record({{"skill", id * 100}})) : Value();
        };
        supply("SpriteData", {{"data_elfin_data", makeFunction(elf)}});
        supply("SkillData", {{"data_get_skill", makeFunction([](double id) {
                                  return Value(Table::record({{"icon", id}}));
                              })}});
        // Captures the fixture, so a new value of now counts from the next call on.
        battle.getModel().getFightActionCount = [this] { return now; };
    }
    /// Of each slot: "lock", "empty", "ready", or the rounds that are left.
    static std::vector<std::string> states(const SpineRenderer& elf) {
        std::vector<std::string> states;
        for (const ElfinSlot& slot : elf.elfin_list) {
            // The node is null in a slot that never held an elf, so it is tested first.
            const bool is_set = slot.clipNode && slot.clipNode->isShown();
            EXPECT_FALSE(is_set && slot.lock_txt->isShown());
            // The mask comes first: a slot that is cooling down holds an elf too and would
            // otherwise read as ready.
            states.push_back(slot.mask_icon->isShown()  ? slot.cd_time_txt->text()
                             : slot.lock_txt->isShown() ? "lock"
                             : is_set                   ? "ready"
                                                        : "empty");
        }
        return states;
    }
    using States = std::vector<std::string>;

    Ref<SpineRenderer> elf = unit({200, 200}, {.spine_type = BattleObjectType::Elfin});
    int now = 5;
};

TEST_F(SlotsTest, AHallowFillsInThreeRounds) {
    const auto hallow = unit({}, {.body_spine_name = "H30001", .spine_type = BattleObjectType::Hallows});
    ASSERT_TRUE(hallow->hallows_progress);
    EXPECT_EQ(hallow->spine->order(), 1) << "in front of its bar";
    EXPECT_EQ(hallow->hallows_progress->percent(), 0);
    for (const auto& [round, percent] : {std::pair(1, 17.8), {2, 53.4}, {3, 100.0}, {4, 0.0}, {-1, 0.0}}) {
        // Passes the maxima 5, 6, 7 and so on, of which only the 5 is kept.
        hallow->setHallowsRound(round, round + 4);
        EXPECT_EQ(hallow->hallows_progress->percent(), percent);
    }
    EXPECT_EQ(hallow->hallows_round_max, 5) << "the first one counts";
    hallow->setHallowsRound(3);
    hallow->showHallowsState(false);
    EXPECT_EQ(hallow->hallows_progress->percent(), 100);
    hallow->showHallowsState(true);
    EXPECT_EQ(hallow->hallows_progress->percent(), 0);
}

TEST_F(SlotsTest, SlotsShowWhatTheElvesCanDo) {
    // Slot 3 is open with no elf in it, and slot 1 isn't listed, so it is locked. Slot 4 has elf 2
    // with skill 200, which waits 7 - 5 = 2 rounds; skill 999 belongs to no slot.
    elf->showElfinSkillIcon({{2, 1}, {3, 0}, {4, 2}}, {{200, 7}, {999, 9}});
    EXPECT_EQ(states(*elf), (States{"lock", "ready", "empty", "2"}));
    now = 7;
    elf->updateElfinSkillState({{200, 7}});
    EXPECT_EQ(states(*elf), (States{"lock", "ready", "empty", "ready"}));

    // Elf 3 has the skill 300, so the wait of skill 100 doesn't touch it.
    elf->showElfinSkillIcon({{1, 3}}, {{100, 9}});
    EXPECT_EQ(states(*elf), (States{"ready", "lock", "lock", "lock"})) << "the elf of that skill has left";
    elf->showElfinSkillIcon({});
    EXPECT_FALSE(elf->elfin_node->isShown());
    elf->updateElfinSkillState({});
    EXPECT_TRUE(elf->elfin_node->isShown());

    elf->reverse();
    EXPECT_GT(elf->elfin_list[0].lock_txt->worldTransform().a, 0) << "texts read from the left";
    const auto hero = this->hero();
    hero->showElfinSkillIcon({{1, 1}});
    EXPECT_FALSE(hero->elfin_node);
}

TEST_F(SlotsTest, ASkillThatFiresBlinks) {
    elf->showElfinSkillIcon({{1, 1}});
    const Node& light = *elf->elfin_list[0].effect_icon;
    EXPECT_FALSE(light.isShown());
    elf->showElfinSkillIconAni(100);
    theClock().run(0.3);
    EXPECT_EQ(light.opacity(), 0);
    theClock().run(0.3);
    EXPECT_EQ(light.opacity(), 255);
    // Comes 0.6 seconds into the first blinking, which is over about 2 seconds after its own
    // start: still lit at 1.95, gone at 2.05.
    elf->showElfinSkillIconAni(100);
    theClock().run(1.35);
    EXPECT_TRUE(light.isShown());
    theClock().run(0.1);
    EXPECT_FALSE(light.isShown()) << "the first one ends the second";
}

TEST_F(SlotsTest, ATapAsksWhyTheElvesAreClosed) {
    int asked = 0;
    // Counts only calls without an argument, which is how a tap asks.
    ElfinController::getInstance().getModel().checkElfinIsOpen = [&](std::optional<bool> quiet) {
        if (!quiet) ++asked;
        return false;
    };
    elf->showElfinSkillIcon({{1, 1}});
    const Node& panel = *elf->elfin_list[2].elfin_panel;
    theTouches().tap(panel.toWorld({29, 29}));
    EXPECT_EQ(asked, 1);
}
