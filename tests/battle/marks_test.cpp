/*
 * Checks what a unit wears in battle: health bars, buff icons and the names of its passive skills.
 * The fixture supplies a small table of buffs, and its helpers turn row numbers into buffs and the
 * visible icons back into text, so that cases compare as strings. Whatever moves is driven by
 * running the clock by hand, so the order of calls and runs within a test decides the expected
 * numbers.
 */
#include "fixture.h"

#include "core/events.h"
#include "services/event_ids.h"
#include "services/path_tool.h"

#include <cmath>

using namespace quest;

struct MarksTest : BattleTest {
    MarksTest() {
        const auto buff = [](int icon, Value join_type = {}, Value group = {}) {
            return Table::record({{"icon", icon}, {"join_type", join_type}, {"group", group}});
        };
        // The join type decides how buffs with one icon add up: none counts once, 1 counts each
        // buff, 3 counts each group once. Row 7 has the icon 0, which shows nothing.
        supply("SkillData", {{"data_get_buff", Table::record({{1, buff(50)},
                                                              {2, buff(10, 1)},
                                                              {3, buff(20, 3, 700)},
                                                              {4, buff(20, 3, 800)},
                                                              {5, buff(30, 3, 700)},
                                                              {6, buff(40)},
                                                              {7, buff(0)}})}});
    }
    /// The buffs by their rows; the first one has the id 1.
    static std::vector<BattleBuff> buffs(std::initializer_list<double> rows) {
        std::vector<BattleBuff> buffs;
        // The size before the push gives the ids 1, 2, 3 and so on, so equal rows still make
        // separate buffs.
        for (const double row : rows) buffs.push_back({double(buffs.size() + 1), row});
        return buffs;
    }
    /// "icon:count" for all icons that show.
    static std::string shown(const SpineRenderer& unit) {
        std::string text;
        // The expected texts list icons in ascending order, so they rely on the order in which
        // this container is walked.
        for (const auto& [icon, item] : unit.buff_list_item)
            if (item.icon->isShown())
                text += (text.empty() ? "" : " ") + toText(icon) + ":" + item.label->text();
        return text;
    }
};

TEST_F(MarksTest, BarsStandWhereTheBattleHasThem) {
    const auto hero = this->hero();
    // The helper has set the unit up already; a second call must not add another set of bars.
    hero->setupUI({.level = 60});
    EXPECT_EQ(hero->ui_hp->position(), (Point{-30, 1}));
    EXPECT_EQ(hero->ui_hp->contentSize(), (Size{59, 6}));
    EXPECT_EQ(hero->hp_root->children().size(), 4u) << "made once: frame, plate and two bars";

    // Only units made from here on are those of a normal battle, where the own side gets a shadow
    // but no bar.
    is_normal = true;
    const auto own = this->hero();
    EXPECT_TRUE(own->shadow);
    EXPECT_FALSE(own->ui_hp);
    const auto foe = enemy();
    EXPECT_EQ(foe->ui_hp->position(), (Point{30, 1}));
    EXPECT_EQ(foe->ui_hp->scaleX(), -1);
    EXPECT_EQ(foe->hp_root->children().size(), 3u) << "without a level";

    // The bar is scaled to the wanted width, 59 / 118 = 0.5, and the sign mirrors it for the
    // enemy. A width of 0 can't be divided by, so the scale falls back to 1.
    foe->ui_hp_width = 118;
    foe->updateNormalHpUI(scene.get(), 59, 6, 2);
    EXPECT_EQ(foe->ui_hp->scaleX(), -0.5);
    foe->ui_hp_width = 0;
    foe->updateNormalHpUI(scene.get(), 59, 6, 2);
    EXPECT_EQ(foe->ui_hp->scaleX(), -1);
}

TEST_F(MarksTest, LostHealthDrainsAway) {
    battle.getActTime = [](std::string_view) { return 1.0; };
    const auto hero = this->hero();
    const ProgressBar& lost = *hero->ui_hp2;
    hero->setHpPercent(10);
    theClock().run(0.3);
    EXPECT_EQ(lost.percent(), 10) << "a large loss drains fast";

    hero->setHpPercent(90);
    EXPECT_EQ(lost.percent(), 90);
    // The drain from 90 to 50 takes the 1 second of getActTime, so half a second later it stands
    // at 70 and after another quarter at 60.
    hero->setHpPercent(50);
    theClock().run(0.5);
    hero->setHpPercent(50);
    EXPECT_NEAR(lost.percent(), 70, 0.1);
    theClock().run(0.25);
    EXPECT_NEAR(lost.percent(), 60, 0.1) << "the same value doesn't start it anew";
    // Starts a new second from where the bar stands: from 60 to 40, thus 50 at half time.
    hero->setHpPercent(40);
    theClock().run(0.5);
    EXPECT_NEAR(lost.percent(), 50, 0.1) << "another one does";

    // Healing lifts the second bar at once, and the next loss has to drain from 80 without the old
    // drain interfering.
    hero->setHpPercent(80);
    hero->setHpPercent(40);
    theClock().run(1);
    EXPECT_EQ(lost.percent(), 40) << "healing ends a drain for good";
    hero->setHpPercent(20, true);
    EXPECT_EQ(lost.percent(), 20);

    // Too much health is held at 100 percent and negative health at 0; a maximum of 0 gives 0
    // instead of a division.
    for (const auto& [health, most, percent] :
         {std::array{150, 100, 100}, {-5, 100, 0}, {30, 60, 50}, {5, 0, 0}}) {
        hero->reConnectUpdate(health, most);
        EXPECT_EQ(hero->ui_hp->percent(), percent);
    }
}

TEST_F(MarksTest, TheHealthOfABossIsAnnounced) {
    std::vector<double> told;
    GlobalEvent::getInstance().Bind(BattleEvent::Battle_Boss_Hp_Event, [&](Args arguments) {
        EXPECT_EQ(arguments[0]["show_type"], 3);
        told.push_back(arguments[0]["percent"].number());
    });
    // An ordinary unit announces nothing, so this 5 must not turn up in the list.
    hero()->setHpPercent(5);
    const auto boss = unit({}, {.is_boss = TRUE});
    boss->setHpPercent(70); // it has no bar yet
    boss->setupUI({});
    EXPECT_TRUE(boss->boss_effect);
    boss->setHpPercent(70);
    // The same value is announced again, hence two entries of 70.
    boss->setHpPercent(70);
    EXPECT_EQ(told, (std::vector<double>{70, 70}));

    // Not const, as the listener drops this last reference while setHpPercent is still running on
    // the unit.
    auto last = unit({}, {.is_boss = TRUE});
    last->setupUI({});
    GlobalEvent::getInstance().Bind(BattleEvent::Battle_Boss_Hp_Event, [&](Args) {
        last->DeleteMe();
        last = nullptr;
    });
    last->setHpPercent(0);
    EXPECT_FALSE(last) << "whoever is told may end the unit";
}

TEST_F(MarksTest, BuffsCountUnderTheirIcons) {
    struct Case {
        std::initializer_list<double> rows;
        std::string_view shown;
    };
    for (const auto& [rows, expected] : {
             Case{{1, 1, 1}, "50:1"},                      // one is as good as many
             Case{{2, 2, 2}, "10:3"},                      // each counts
             Case{{3, 3}, "20:1"},                         // one of a group
             Case{{3, 4, 3}, "20:2"},                      // one of each group
             Case{{5, 4, 3}, "20:1 30:1"},                 // the group was seen under another icon
             Case{{7, 99}, ""},                            // without an icon, and without a row
             Case{{1, 6, 5, 3, 2}, "10:1 20:1 30:1 40:1"}, // the lowest four
         }) {
        // A new unit for each case, since icons of an earlier list would stay on the old one.
        const auto hero = this->hero();
        hero->updataBuffList(buffs(rows));
        EXPECT_EQ(shown(*hero), expected);
    }
}

TEST_F(MarksTest, IconsKeepTheirPlacesUntilTheyAreTakenAway) {
    const auto hero = this->hero();
    hero->updataBuffList(buffs({2, 2, 3, 5, 6}));
    const auto place = [&](double icon) { return hero->buff_list_item.at(icon).icon->position(); };
    EXPECT_EQ(place(10), (Point{-20, -14}));
    EXPECT_EQ(place(30), (Point{24, -14}));
    EXPECT_EQ(place(40), (Point{-20, -36}));
    EXPECT_EQ(hero->buff_list_item.at(10).path, PathTool::getBuffRes(10));

    hero->removeBuffIcon(1);
    hero->removeBuffIcon(1);
    EXPECT_EQ(shown(*hero), "10:1 20:1 30:1 40:1") << "the same buff goes once";
    // Takes the last buff under the icon 10, which moves the icon to the pool; the others don't
    // close the gap.
    hero->removeBuffIcon(2);
    EXPECT_EQ(shown(*hero), "20:1 30:1 40:1");
    EXPECT_EQ(place(30), (Point{24, -14}));

    // Remembered before the update, to show that the new icon is this very sprite and not a fresh
    // one.
    const Handle<Sprite> spare = hero->buff_pool_item.front().icon;
    hero->updataBuffList(buffs({1}));
    EXPECT_EQ(hero->buff_list_item.at(50).icon, spare);
    EXPECT_EQ(shown(*hero), "20:1 30:1 40:1 50:1") << "what is no longer listed stays";
    hero->cleanAllBuffIcon();
    EXPECT_EQ(shown(*hero), "");
    EXPECT_EQ(hero->buff_pool_item.size(), 4u);
}

TEST_F(MarksTest, NamesOfSkillsFollowEachOther) {
    const auto hero = this->hero();
    std::vector<double> seen;
    const double start = theClock().time();
    // All four are asked for at the same moment; the callback notes when each one gets its turn.
    for (int name = 0; name < 4; ++name)
        hero->playPassiveSkillName("烈焰", [&] { seen.push_back(theClock().time() - start); });
    theClock().run(1);
    ASSERT_EQ(seen.size(), 4u);
    // The first two come at once, and each later one waits 0.3 seconds more.
    for (const auto& [index, seconds] : {std::pair(0, 0.0), {1, 0.0}, {2, 0.3}, {3, 0.6}})
        EXPECT_NEAR(seen[size_t(index)], seconds, 0.04);
    theClock().run(1.4);
    EXPECT_TRUE(hero->passive_skill_list.empty());
    EXPECT_EQ(hero->passive_skill_pool.size(), 4u);
    // With the queue run empty the delay is back at 0, and the next name takes one of the four
    // pooled labels.
    EXPECT_EQ(hero->play_delaytime, 0);
    hero->playPassiveSkillName("不屈");
    EXPECT_EQ(hero->passive_skill_list.front()->msg->text(), "不屈");
    EXPECT_EQ(hero->passive_skill_pool.size(), 3u);
}
