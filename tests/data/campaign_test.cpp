/*
 * Cross-checks the tables of the campaign, the chapter dungeons, the trials, the heaven stages and
 * the ranked bosses, so that ids, names, previews and rewards that stand in two places agree. A
 * test fetches its tables by name, walks them with rows for the values or entries for keys and
 * values, and often carries a running value, such as the next expected id, from one row to the
 * next. Those checks depend on the order of the walk. The fixture names are aliases of DataTest,
 * so they group the tests without adding any state.
 */
#include "data/fixture.h"
#include "data/helpers/bands.h"
#include "data/helpers/goods.h"
#include "data/helpers/texts.h"
#include "value/writer.h"

#include <set>
#include <unordered_set>

using namespace quest;
using namespace quest::test;

namespace {

using CampaignTest = DataTest;
using ChapterDungeonTest = DataTest;
using TrialTest = DataTest;
using HeavenDungeonTest = DataTest;
using BossTest = DataTest;

}

TEST_F(CampaignTest, TheStagesFormOneChainThroughTheChapters) {
    const Value stages = table("DungeonData.data_drama_dungeon_info");
    // The chain starts at stage 10010, and each stage then has to be the one that its predecessor
    // names as next_id.
    Value next = 10010;
    int floor = 0;
    for (const auto& [chapter, listed] : entries(table("DungeonData.data_drama_info")[1])) {
        const Value chapter_name = table("DungeonData.data_drama_world_info")[1][chapter]["name"];
        for (const auto& [id, entry] : entries(listed)) {
            // This stops the test at the first break, since after it the ids and floors of all
            // later stages would be compared with the wrong values.
            ASSERT_EQ(id, next);
            const Value stage = stages[id];
            EXPECT_EQ(stage["id"], id);
            // The floor is raised inside this comparison and the lines below use the new value. It
            // runs on across chapters instead of starting again at 1.
            EXPECT_EQ(stage["floor"], ++floor);
            EXPECT_EQ(stage["name"].text(), toText(chapter_name) + toText(floor));
            EXPECT_EQ(stage["chapter_id"], chapter) << floor;
            // Floors 5, 10 and 15 are big; floor 6 leaves a remainder of 1 and is not.
            EXPECT_EQ(stage["is_big"], floor % 5 == 0 ? 1 : 0) << floor;
            EXPECT_EQ(stage["is_big"], entry["is_big"]) << floor;
            next = stage["next_id"];
        }
    }
    // The last stage ends the chain with 0. The floor now equals the number of stages walked, so
    // the size check below finds stages that no chapter lists.
    EXPECT_EQ(next, 0);
    EXPECT_EQ(std::ssize(rows(stages)), floor);
}

TEST_F(CampaignTest, TheWorldMapShowsEveryChapterInTheLandOfItsStages) {
    const Value first_load = theModules().require("config/dungeon_scene_data");
    // The reload has to make the next require return a new table, which is why the first one is
    // kept for comparison.
    theModules().reload("config/dungeon_scene_data");
    const Value world = theModules().require("config/dungeon_scene_data");
    EXPECT_NE(world, first_load);
    EXPECT_FALSE(config("DungeonSceneData"));

    const Value chapters = table("DungeonData.data_drama_world_info")[1];
    // Maps each chapter to the land that holds its marker. The emplace below reports false for a
    // chapter that is already there, so a chapter marked twice fails.
    std::unordered_map<Value, Value> lands;
    for (const Value& land : rows(world["building_list"])) {
        for (const Value& marker : rows(land["dungeon_list"])) {
            EXPECT_EQ(marker["name"], chapters[marker["bid"]]["name"]);
            EXPECT_TRUE(lands.emplace(marker["bid"], land["bid"]).second);
        }
    }
    // A chapter without a marker gives an empty Value here, not an exception, and its stages are
    // then compared with that.
    for (const Value& stage : rows(table("DungeonData.data_drama_dungeon_info")))
        EXPECT_EQ(stage["land_id"], lands[stage["chapter_id"]]) << toText(stage["id"]);
}

TEST_F(CampaignTest, PreviewsAndNoticesAgreeWithTheirStages) {
    const Value stages = table("DungeonData.data_drama_dungeon_info");
    // The lists are compared as written-out text, so two separate tables with the same content
    // count as equal.
    for (const Value& preview : rows(table("DungeonData.data_drama_show_reward")))
        EXPECT_EQ(toLiteral(preview["items"]), toLiteral(stages[preview["id"]]["hook_show_items"]));
    for (const Value& chapter : rows(table("DungeonData.data_drama_boss_show_reward")))
        for (const auto& [id, preview] : entries(chapter))
            EXPECT_EQ(toLiteral(preview["items"]), toLiteral(stages[id]["hook_show_items"]));
    for (const Value& reward : rows(table("DungeonData.data_drama_reward"))) {
        const bool pays_a_hero = countOf(29905, reward["items"]) > 0;
        // Stage names end in their floor number. With the brackets around it, a name ending in 1
        // is not found inside one ending in 12.
        const std::string stage_name = ">" + toText(stages[reward["limit_id"]]["name"]) + "<";
        // The check works both ways: a reward with item 29905 must name its stage in the notice,
        // and a reward without it must not.
        EXPECT_EQ(mentions(reward["notice"], stage_name), pays_a_hero) << stage_name;
    }
}

TEST_F(ChapterDungeonTest, EachKindIsOneChainOfStagesThatStandOnNodes) {
    // Two chains are followed at once. Chapters of type 1 advance the second entry, which starts
    // at 20101, and other chapters advance the first.
    Value next[] = {10101, 20101};
    for (const auto& [id, chapter] : entries(table("DunChapterData.data_chapter_list"))) {
        SCOPED_TRACE(toText(id));
        // Linked chapters must point at each other, so following link_id twice leads back to the
        // start.
        const Value twin = table("DunChapterData.data_chapter_list")[chapter["link_id"]];
        EXPECT_EQ(twin["link_id"], id);
        EXPECT_EQ(twin["open_lev"], chapter["open_lev"]);

        const Rows stages = rows(table("DunChapterData.data_dungeon_list")[id]);
        // A stage counts for three stars, so a chapter of 10 stages needs 30 for its last award
        // tier.
        EXPECT_EQ(rows(chapter["award"]).back()[1].number(), 3 * stages.size()) << "stars of the last tier";
        for (const Value& stage : stages) {
            // The exchange hands back the id expected so far and stores this stage's next_id for
            // the following stage, which may be in a later chapter of the same kind.
            EXPECT_EQ(stage["id"], std::exchange(next[chapter["type"] == 1], stage["next_id"]));
            const Value map = table("DunChapterData.data_map_pos")[stage["map_id"]];
            // A stage with map_pos 3 needs a filled pos_3 on its map, or it would have no node to
            // stand on.
            EXPECT_TRUE(map[Value("pos_" + toText(stage["map_pos"]))][1]) << toText(stage["id"]);
        }
    }
    for (const Value& end : next) EXPECT_EQ(end, 0);
}

TEST_F(ChapterDungeonTest, AStageShowsTheFigureOfTheHeroOnItsIcon) {
    const Value stars = table("PartnerData.data_partner_star");
    for (const auto& [id, chapter] : entries(table("DunChapterData.data_chapter_list"))) {
        if (chapter["type"] == 1) continue; // the undertown's icons are shards and materials
        for (const Value& stage : rows(table("DunChapterData.data_dungeon_list")[id])) {
            // The icon is an item whose first effect holds the hero. The first two numbers of that
            // value, joined, are the key of the row in the star table that knows the figure.
            const Value hero = data_get_data(stage["show_icon"])["effect"][1]["val"];
            EXPECT_EQ(stage["show_model"], stars[joined(hero[1], hero[2])]["res_id"]) << toText(stage["id"]);
        }
    }
}

TEST_F(ChapterDungeonTest, AGuideRewardWaitsForTheLastStageOfItsChapter) {
    for (const Value& reward : rows(table("DunChapterData.data_guide_reward"))) {
        const Value chapter = reward["chapter_id"];
        // The last row stands for the last stage, so this relies on the stages being listed in
        // order.
        EXPECT_EQ(reward["condition"], rows(table("DunChapterData.data_dungeon_list")[chapter]).back()["id"]);
        EXPECT_EQ(reward["id"], table("DunChapterData.data_chapter_list")[chapter]["island_id"]);
    }
}

TEST_F(TrialTest, TheTowersNeverRecommendLessPowerHigherUp) {
    for (const char* tower : {"DunTrialData.data_trialtower", "DunTrialData.data_hardtower"}) {
        // Starts again for each tower. Equal power on two neighbouring floors is allowed, a drop
        // is not.
        int below = 0;
        for (const auto& [number, floor] : entries(table(tower))) {
            const int power = std::stoi(toText(floor["rem_power"]));
            EXPECT_GE(power, std::exchange(below, power)) << tower << " " << toText(number);
        }
    }
}

TEST_F(TrialTest, EveryFifthEndlessStagePaysUpToTheLast) {
    for (const auto& [trial, rewards] : entries(table("EndlessData.data_first_data"))) {
        SCOPED_TRACE(toText(trial));
        int stage = 0;
        double experience = 0;
        for (const Value& reward : rows(rewards)) {
            // The stage moves on by 5 within the comparison, so the rewards must sit at 5, 10, 15
            // and so on with none left out.
            EXPECT_EQ(reward["limit_id"], stage += 5);
            // A reward without item 22 is skipped and leaves the last amount in place: 100, none,
            // 120 passes, but 100, none, 100 fails.
            if (const double paid = countOf(22, reward["items"])) {
                EXPECT_GT(paid, std::exchange(experience, paid)) << stage;
            }
        }
        const bool is_element_trial = bool(table("EndlessData.data_new_type")[trial]);
        // Trials listed in data_new_type have their own limit. Either way the last reward must
        // fall exactly on the last round.
        EXPECT_EQ(setting("EndlessData.data_const", is_element_trial ? "new_max_roundnum" : "max_roundnum"),
                  stage);
    }
}

TEST_F(HeavenDungeonTest, StagesGrowStrongerAndPreviewWhatTheyPay) {
    // The id, the power and the set of units carry over from chapter to chapter, so the first
    // stage is 10001 and a new chapter must begin stronger than the last one ended.
    double id = 10000, power = 0;
    std::unordered_set<Value> units;
    for (const auto& [chapter, stages] : entries(table("DungeonHeavenData.data_customs"))) {
        const Value count = table("DungeonHeavenData.data_customs_num")[chapter];
        EXPECT_EQ(rows(stages).size(), count.number());
        for (const auto& [order, stage] : entries(stages)) {
            SCOPED_TRACE(toText(stage["dun_id"]));
            EXPECT_EQ(stage["dun_id"].number(), ++id);
            EXPECT_GT(stage["power"].number(), power);
            power = stage["power"].number();
            // The last stage of a chapter, whose order equals the count, has two units and the
            // others have one.
            EXPECT_EQ(rows(stage["unit_id"]).size(), order == count ? 2u : 1u);
            // The insert fails for a unit that an earlier stage of any chapter already uses.
            for (const Value& unit : rows(stage["unit_id"])) EXPECT_TRUE(units.insert(unit).second);
            EXPECT_EQ(toLiteral(stage["show_award"]), toLiteral(stage["auto_award"]));
            expectPartOf(stage["f_award"], goodsOf(stage["f_show_award"]));
        }
    }
}

TEST_F(HeavenDungeonTest, NoTwoStarsOfAStageAskAboutTheSameThing) {
    const Value conditions = table("DungeonHeavenData.data_star_cond");
    for (const Value& stages : rows(table("DungeonHeavenData.data_customs"))) {
        for (const Value& stage : rows(stages)) {
            std::set<std::string> subjects;
            // The set drops repeats, so three stars on two subjects leave a size of 2. A subject
            // can be a list, which is why it is stored as text.
            for (const Value& star : rows(stage["cond_info"]))
                subjects.insert(toLiteral(conditions[star[2]]["condition"][1][1]));
            EXPECT_EQ(subjects.size(), 3u) << toText(stage["dun_id"]);
        }
    }
}

TEST_F(HeavenDungeonTest, AStarConditionTellsThePlayerWhatItTests) {
    for (const auto& [id, condition] : entries(table("DungeonHeavenData.data_star_cond"))) {
        SCOPED_TRACE(toText(id));
        // A clause holds the subject, the operator and the value, in that order.
        const Value text = condition["type"], clause = condition["condition"][1];
        const Value subject = clause[1], value = clause[3];
        if (subject == "formation_type") {
            EXPECT_TRUE(mentions(text, table("FormationData.data_form_data")[value]["name"]));
        } else if (subject == "attk_hp_per") {
            // The value counts tenths of a percent, so 500 must appear in the text as 50%.
            EXPECT_TRUE(mentions(text, toText(value.number() / 10) + "%"));
        } else if (clause[2] != "==") {
            // A limit of 0 is told as a ban instead of a number. The wording for "at least" must
            // then appear with >= and with no other operator that gets here.
            EXPECT_TRUE(mentions(text, value == 0 ? Value("不得") : value));
            EXPECT_EQ(mentions(text, "至少"), clause[2] == ">=");
        }
        // This stands outside the branches because a subject can be a list that carries a camp,
        // whatever its operator is.
        EXPECT_TRUE(subject[1] != "combat_camp_type" || mentions(text, campName(subject[2]) + "系"));
    }
}

TEST_F(HeavenDungeonTest, AChapterKnowsWhoWaitsForItsStarsAndPaysAWholeSet) {
    const Value chapters = table("DungeonHeavenData.data_chapter");
    for (const auto& [id, chapter] : entries(chapters)) {
        SCOPED_TRACE(toText(id));
        std::vector<Value> waiting;
        // Builds the reverse of cond_info: the chapters that ask for stars of this one. They are
        // collected in table order, and check_open has to list them in that order too.
        for (const auto& [other_id, other] : entries(chapters))
            if (countOf(id, other["cond_info"]) > 0) waiting.push_back(other_id);
        EXPECT_EQ(rows(chapter["check_open"]), waiting);

        // The id of a piece ends in its slot, 1 to 4.
        std::set<double> pieces;
        // Ids above one million mark the pieces among the other goods, and the set keeps one of
        // each across all tiers.
        for (const Value& tier : rows(table("DungeonHeavenData.data_star_award")[id]))
            for (const Value& pair : rows(tier["award"]))
                if (pair[1].number() > 1'000'000) pieces.insert(pair[1].number());
        ASSERT_EQ(pieces.size(), 4u);
        // Four different whole ids that span 3 must be consecutive; endings 1, 2, 3 and 5 would
        // span 4.
        EXPECT_EQ(*pieces.rbegin() - *pieces.begin(), 3);
    }
}

TEST_F(BossTest, ATempleHasBossesOfItsCampAndFavoursTheCampThatItsFloorsAskFor) {
    // Collects the groups of all temples. A group in two temples fails on insert, and the count at
    // the end shows whether data_customs has groups that no temple uses.
    std::unordered_set<Value> groups;
    for (const Value& temple : rows(table("ElementTempleData.data_base"))) {
        for (const Value& group : rows(temple["group"])) {
            SCOPED_TRACE(toText(group));
            EXPECT_TRUE(groups.insert(group).second);
            const Value boss = table("ElementTempleData.data_monster")[group];
            const Value hero = table("PartnerData.data_partner_base")[boss["head_id"]];
            EXPECT_EQ(hero["camp_type"], temple["type"]);
            EXPECT_EQ(hero["bustid"], boss["bust_id"]);
            for (const Value& floor : rows(table("ElementTempleData.data_customs")[group])) {
                const Value camp = floor["limit"][1][1], heroes = floor["limit"][1][2];
                EXPECT_TRUE(mentions(floor["limit_desc"], toText(heroes) + "位" + campName(camp)));
                EXPECT_TRUE(mentions(boss["attr_desc"], campName(camp)));
                // Here countOf reads pairs of camp and skill, so the result is the skill that
                // belongs to the demanded camp, not an amount.
                EXPECT_EQ(countOf(camp, floor["camp_skill"]), 601001);
                // The first reward follows from the temple: type 3 must pay item 17003.
                EXPECT_EQ(floor["first_reward"][1][1].number(), 17000 + temple["type"].number());
            }
        }
    }
    EXPECT_EQ(groups.size(), rows(table("ElementTempleData.data_customs")).size());
}

TEST_F(BossTest, EveryRankHasOneBandAndABetterRankPaysMore) {
    const Rows temples = rows(table("ElementTempleData.data_award"));
    expectGapless(temples);
    expectEachPaysLess(temples, "items");

    const Rows oracle = rows(table("OracleData.data_rank_list"));
    // This table names its ends the other way round from the order the check needs, so rank2 is
    // passed as the start of a band and rank1 as its end.
    expectGapless(oracle, {.from = "rank2", .to = "rank1"});
    expectEachPaysLess(oracle, "award");
}
