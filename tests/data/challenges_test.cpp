/*
 * Checks the tables of the timed events: the festival trial, the realm, the practice tower, the
 * term stages, the activity targets and the task chains. The tests compare copies of the same
 * data, check that difficulty and rewards rise, and look for the demanded numbers and names in the
 * texts that players read. The fixtures hold the tables and the lookups that several tests share,
 * while running totals stay inside each test. Many loops depend on table order, because a row is
 * judged by the one before it.
 */
#include "data/fixture.h"
#include "data/helpers/bands.h"
#include "data/helpers/goods.h"
#include "data/helpers/texts.h"

#include <algorithm>
#include <map>
#include <set>

using namespace quest;
using namespace quest::test;

namespace {

/// The texts of these events spell some small numbers out.
bool namesOrSpells(const Value& text, int64_t number) {
    // The longer words come first because the regex takes the first alternative that fits. So 十五
    // is one match for 15 and does not also count as 10 and 5.
    static const std::regex NUMERAL("十五|二十|三十|十|五|一");
    static const std::map<int64_t, std::string> WORDS = {{1, "一"},    {5, "五"},    {10, "十"},
                                                         {15, "十五"}, {20, "二十"}, {30, "三十"}};
    if (namesNumber(text, number)) return true;
    // The lookup with at throws for a number without a word, so contains has to be asked first.
    return WORDS.contains(number) && std::ranges::count(matchesIn(text, NUMERAL), WORDS.at(number)) > 0;
}

// Gives the realm tests one way to reach a stage, so they can compare the same stage across rounds
// and difficulties.
struct ChallengesTest : DataTest {
    static Value realmStage(int round, int difficulty, int number) {
        // The stages lie in groups of five, and whole-number division finds the group: 5 gives 1,
        // 6 gives 2 and 15 gives 3. Inside a group the key is still the full number, not the place
        // from 1 to 5.
        return table("HolidayBossNewData.data_change_boss_list")[round][difficulty][(number + 4) / 5][number];
    }
};

// Holds the two tables that describe the same targets, one by id and one by panel. They are read
// when the fixture is built, which is after its DataTest base and anew for each test.
struct ActivityTargetsTest : DataTest {
    const Value targets = table("HolidayQuestData.data_active_target_list");
    const Value panels = table("HolidayQuestData.data_active_list_group");
};

// Joins the two halves of the task data: the lists give the order of a chain, and the step table
// gives the content of each step.
struct TaskChainsTest : DataTest {
    /// Each chain as the rows that its list names.
    std::vector<Rows> chains() const {
        std::vector<Rows> chains;
        for (const auto& [run, lists] : entries(runs)) {
            for (const Value& list : rows(lists)) {
                chains.emplace_back();
                // A list entry supplies just the id here, so the full row is fetched from the step
                // table. The order of the list is kept, as the tests compare neighbours.
                for (const Value& entry : rows(list)) chains.back().push_back(stepOf(run, entry["id"]));
            }
        }
        return chains;
    }
    // A step is found by run and id together, so an id alone is not enough.
    Value stepOf(const Value& run, const Value& id) const { return steps[joined(run, id)]; }

    /// The number that a step is about: a stage to clear, or else its count.
    static int64_t goalOf(const Value& step) {
        // Only the first condition is read; the test of places below checks that a step has
        // exactly one.
        const Value condition = step["progress"][1];
        const std::string_view label = condition["cli_label"].text();
        // For these labels the number that rises along a chain is the stage in target. For others
        // target names the object, if there is one, and target_val is the amount.
        const bool is_stage = label.starts_with("evt_pass_") || label == "evt_expedition_fight";
        return condition[is_stage ? "target" : "target_val"].integer();
    }

    const Value steps = table("HolidayLantermAdventureData.data_lanterm_adventure");
    const Value runs = table("HolidayLantermAdventureData.data_lanterm_adventure_task_list");
};

}

TEST_F(ChallengesTest, TheFestivalTrialPaysByLayerAndTellsItsEffects) {
    const Value stages = table("HolidayBossData.data_boss_info");
    // Keeps the first description seen for each skill, which later stages with that skill are held
    // to.
    std::map<double, Value> line_of_skill;
    double highest_score = 0;
    for (const auto& [number, stage] : entries(stages)) {
        SCOPED_TRACE(toText(number));
        EXPECT_EQ(stage["order_id"], number);
        EXPECT_EQ(stage["group_id"].integer(), (number.integer() + 4) / 5);
        // The boss is the last stage of the group: stage 7 is in group 2 and is compared with
        // stage 10. The whole group shares its level and scores.
        const Value boss = stages[stage["group_id"].integer() * 5];
        for (const char* field : {"level", "dps_score", "kill_score"}) EXPECT_EQ(stage[field], boss[field]);
        for (const auto& [place, skill] : entries(stage["add_skills"])) {
            const Value line = stage["add_skill_decs"][place];
            // For a known skill emplace changes nothing and returns the existing entry, so the
            // line is compared with the first one. For a new skill it is compared with itself and
            // passes.
            EXPECT_EQ(line, line_of_skill.emplace(skill[2].number(), line).first->second);
        }
        highest_score += stage["dps_score"].number() + stage["kill_score"].number();
    }
    // A player who gets the full damage and kill score of every stage must be able to reach the
    // last reward.
    EXPECT_LE(rows(table("HolidayBossData.data_reward_info")).back()["num"].number(), highest_score);
}

TEST_F(ChallengesTest, ShowcasesPromiseWhatTheEventPays) {
    constexpr int MEDAL = 55806; // of the ranking, which the server keeps
    Goods paid = goodsOf(rows(table("HolidayBossData.data_reward_info")), "items");
    // The showcase must give the exact total over all rewards. The medal is exempt because the
    // table does not pay it.
    for (const auto& [item, count] : goodsOf(setting("HolidayBossData.data_const", "action_pre_reward")))
        EXPECT_TRUE(item == MEDAL || paid[item] == count) << item;

    paid = goodsOf(rows(table("HolidayPractiseTowerData.data_tower")), "reward");
    // The best outcome is every floor plus the first rank, so both are added up before the
    // comparison.
    add(paid, table("HolidayPractiseTowerData.data_rank_reward")[1]["items"]);
    // Unlike above, the showcase may promise less than the event pays, but not more.
    for (const auto& [item, count] : goodsOf(setting("HolidayPractiseTowerData.data_const", "item_show")))
        EXPECT_GE(paid[item], count) << item;
}

TEST_F(ChallengesTest, TheRealmTakesItsLineUpFromTheRoundAndItsStrengthFromTheDifficulty) {
    for (int round = 1; round <= 4; ++round) {
        // Starts empty for each round: a hero may come back in another round but not twice in the
        // same one.
        std::set<double> heroes;
        for (int number = 1; number <= 15; ++number) {
            EXPECT_TRUE(heroes.insert(realmStage(round, 1, number)["head_id"].number()).second);
            for (int difficulty = 1; difficulty <= 10; ++difficulty) {
                SCOPED_TRACE(testing::Message() << round << '/' << difficulty << '/' << number);
                const Value stage = realmStage(round, difficulty, number);
                // If the lookup reached the wrong stage, the comparisons below would mean nothing,
                // so the test ends here.
                ASSERT_EQ(stage["order_id"], number);
                EXPECT_EQ(stage["order_type"], (number + 4) / 5);
                // The place within the group runs from 1 to 5: stage 10 gives 5 and stage 11 gives
                // 1 again.
                EXPECT_EQ(stage["sort_id"], (number - 1) % 5 + 1);
                // Within a round the line-up is the same at each difficulty, so the first
                // difficulty serves as the model.
                for (const char* field : {"head_id", "name", "add_skill_decs"})
                    EXPECT_TRUE(alike(stage[field], realmStage(round, 1, number)[field])) << field;
                // Strength is compared the other way, with the same difficulty in round 1.
                const Value in_first_round = realmStage(1, difficulty, number);
                for (const char* field : {"master_lev", "star"})
                    EXPECT_EQ(stage[field], in_first_round[field]);
                // Rounds may differ in power by up to 1.4 percent, so against 1000 in round 1
                // values from 986 to 1014 pass. Level and stars must be equal.
                EXPECT_NEAR(stage["power"].number() / in_first_round["power"].number(), 1, 0.014);
            }
        }
    }
}

TEST_F(ChallengesTest, TheRealmGrowsHarderTowardsEachBossAndWithEachDifficulty) {
    // Power and level have to rise strictly, while the stars may stay the same because they can
    // reach a plateau.
    const auto expectWeaker = [](const Value& stage, const Value& harder) {
        EXPECT_LT(stage["power"].number(), harder["power"].number());
        EXPECT_LT(stage["master_lev"].number(), harder["master_lev"].number());
        EXPECT_LE(stage["star"].number(), harder["star"].number());
    };
    for (int round = 1; round <= 4; ++round) {
        for (int difficulty = 1; difficulty <= 10; ++difficulty) {
            for (int number = 1; number <= 15; ++number) {
                SCOPED_TRACE(testing::Message() << round << '/' << difficulty << '/' << number);
                const Value stage = realmStage(round, difficulty, number);
                // A stage is compared with the boss of its own group, so 7 with 10. A boss has no
                // stronger stage in its group and is left out.
                if (number % 5 != 0) expectWeaker(stage, realmStage(round, difficulty, (number + 4) / 5 * 5));
                // The same place in the next group must be harder, so 7 is compared with 12. The
                // last group has no successor, and the limit keeps the lookup within 15 stages.
                if (number <= 10) expectWeaker(stage, realmStage(round, difficulty, number + 5));
                if (difficulty < 10) expectWeaker(stage, realmStage(round, difficulty + 1, number));
            }
        }
    }
}

TEST_F(ChallengesTest, EachBossOfTheRealmEarnsASettlementThatGrowsWithTheDifficulty) {
    const Value settlements = table("HolidayBossNewData.data_lev_reward_list");
    for (int difficulty = 1; difficulty <= 10; ++difficulty) {
        for (int zone = 1; zone <= 3; ++zone) {
            SCOPED_TRACE(testing::Message() << difficulty << '/' << zone);
            const Value settlement = settlements[difficulty][zone];
            // Zone 2 settles at stage 10, the boss that closes the second group of five.
            EXPECT_EQ(settlement["order_id"], zone * 5);
            // The first difficulty has nothing below it to compare with.
            if (difficulty > 1) expectLess(settlements[difficulty - 1][zone]["reward"], settlement["reward"]);
        }
    }
}

TEST_F(ChallengesTest, EveryRankAndEveryDamageFindsOneBand) {
    const Value tower_ranks = table("HolidayPractiseTowerData.data_rank_reward");
    const Value last_rank = setting("HolidayPractiseTowerData.data_const", "holiday_practise_tower_max_rank");
    // The last band must end at the rank that the settings give as the limit, so no rewarded rank
    // is left without a band.
    expectGapless(rows(tower_ranks), {.last = last_rank.integer()});
    // A band is stored under its lowest rank, so the key and the min field have to match.
    for (const auto& [key, band] : entries(tower_ranks)) EXPECT_EQ(band["min"], key);

    // These bands meet at their ends: one that stops at 20 is followed by one that starts at 20,
    // from 0 up to 100.
    expectGapless(rows(table("HolidayTermBeginsData.data_rank_reward")),
                  {.from = "rank1", .to = "rank2", .first = 0, .last = 100, .shares_ends = true});

    for (const auto& [id, ladder] : entries(table("HolidayValentineBossData.data_award_list"))) {
        SCOPED_TRACE(toText(id));
        // The ladder lists its highest band first, while the check and the count of boxes below
        // need the lowest first.
        const Rows bands = reversed(rows(ladder));
        expectGapless(bands);
        int boxes = 0;
        for (const Value& band : bands) {
            EXPECT_EQ(band["id"], id);
            EXPECT_EQ(band["box_count"], ++boxes);
        }
    }
}

TEST_F(ChallengesTest, TheStagesOfATermPayTicketsAndThePapersForEveryChest) {
    const Value term = table("HolidayTermBeginsData");
    const Value ticket = setting("HolidayTermBeginsData.data_const", "ticket_item_id");
    const Value paper = setting("HolidayTermBeginsData.data_const", "paper_item_id");
    for (const auto& [set, difficulties] : entries(term["data_chapter_info"])) {
        // The stage number and the papers run on through all difficulties of a set and start again
        // with the next set.
        int last_stage = 0;
        double papers = 0;
        for (const auto& [difficulty, stages] : entries(difficulties)) {
            for (const auto& [number, stage] : entries(stages)) {
                SCOPED_TRACE(toText(set) + "/" + toText(number));
                EXPECT_EQ(number, ++last_stage);
                EXPECT_EQ(stage["order_id"], number);
                EXPECT_EQ(stage["type"], difficulty);
                EXPECT_EQ(countOf(ticket, stage["hit_award"]), 1);
                papers += countOf(paper, stage["hit_award"]);
            }
        }
        EXPECT_EQ(term["data_max_chapter_id"][set], last_stage);
        EXPECT_EQ(term["data_max_diff"][set], rows(difficulties).size());
        // Clearing each stage once has to bring enough papers for the last chest, whose count is
        // the highest need.
        EXPECT_GE(papers, rows(term["data_cellect_reward_info"]).back()["count"].number());
    }
}

TEST_F(ActivityTargetsTest, BothTablesHoldTheSameTargets) {
    size_t listed = 0;
    for (const auto& [group, panel] : entries(panels)) {
        for (const auto& [id, target] : entries(panel)) {
            SCOPED_TRACE(toText(id));
            ++listed;
            EXPECT_EQ(target["id"], id);
            EXPECT_EQ(target["group"], group);
            // The panel's copy is compared field by field with the main table. Only client_type
            // may differ, so a change to any other field has to be made in both.
            for (const auto& [field, value] : entries(target))
                EXPECT_TRUE(field.isText("client_type") || alike(value, targets[id][field])) << toText(field);
        }
    }
    // A target in no panel makes the count too small, and one in two panels makes it too large.
    EXPECT_EQ(listed, rows(targets).size());
}

TEST_F(ActivityTargetsTest, APanelListsRisingGoalsAndThenItsPointers) {
    for (const Value& panel : rows(panels)) {
        // Still empty at the first target of a panel, so the lookups on it below have to cope with
        // an empty Value.
        Value before;
        for (const auto& [id, target] : entries(panel)) {
            SCOPED_TRACE(toText(id));
            const bool is_goal = target["client_type"] == 0;
            // A goal has rewards and no res, and a pointer has res and no rewards. An entry with
            // both or neither fails.
            EXPECT_EQ(target["res"].isText(""), is_goal);
            EXPECT_EQ(!rows(target["rewards"]).empty(), is_goal);
            if (!is_goal) {
                before = target;
                continue;
            }
            EXPECT_EQ(rows(target["progress"]).size(), 1u);
            // The entry before a goal must itself be a goal, so no goal can follow a pointer.
            EXPECT_EQ(before["client_type"].number(), 0);
            const Value goal = target["progress"][1], earlier = before["progress"][1];
            const auto agree = [&](const char* field) { return alike(goal[field], earlier[field]); };
            // Two neighbours form a series only if label, target and param all match. Then the
            // amount must rise; otherwise a new series begins and any amount is fine.
            if (agree("cli_label") && agree("target") && agree("param")) {
                EXPECT_GT(goal["target_val"].number(), earlier["target_val"].number());
            }
            before = target;
        }
    }
}

TEST_F(ActivityTargetsTest, TextsAndGoButtonsAgreeWithTheConditionAndTheReward) {
    for (const auto& [id, target] : entries(targets)) {
        SCOPED_TRACE(toText(id));
        const Value goal = target["progress"][1], extra = target["extra"];
        for (const Value& text : {target["name"], target["desc"]}) {
            const int64_t count = goal["target_val"].integer();
            // An amount of 1 need not be told, as a text can simply say what to do.
            EXPECT_TRUE(count <= 1 || namesOrSpells(text, count));
            // Target 615 announces the six pieces of the one set that it pays.
            if (mentions(text, "*") && id != 615) {
                // A text that shows an amount after a star must show that of the first reward,
                // such as *30 for 30 pieces.
                EXPECT_TRUE(mentions(text, "*" + toText(target["rewards"][1][2])));
            }
        }
        if (goal["cli_label"].isText("evt_dungeon_pass")) {
            // The same flag decides three things: the param of the condition, the second value of
            // the button and the word for the underground in the text. They have to change
            // together.
            const bool is_underground = goal["param"][1][2] == 1;
            EXPECT_EQ(extra[1], goal["target"]);
            EXPECT_EQ(extra[2] == Value(1), is_underground);
            EXPECT_EQ(mentions(target["desc"], "地下城"), is_underground);
        }
        if (goal["cli_label"].isText("evt_partner_clothes")) {
            EXPECT_TRUE(alike(extra, goal["param"][1]));
            // The clothes are stored by hero and then by their own id, so the first key comes from
            // extra and the second from the target.
            const Value clothes = table("ClothesData.data_clothes_data")[extra[2]][goal["target"]];
            EXPECT_TRUE(mentions(target["desc"], clothes["partner_name"]));
            EXPECT_TRUE(mentions(target["desc"], clothes["clothes_name"]));
        }
    }
}

TEST_F(TaskChainsTest, EveryStepStandsAtItsPlaceInOneChain) {
    size_t listed = 0;
    for (const auto& [run, lists] : entries(runs)) {
        for (const auto& [chain, list] : entries(lists)) {
            for (const auto& [place, entry] : entries(list)) {
                SCOPED_TRACE(toText(joined(run, entry["id"])));
                ++listed;
                const Value step = stepOf(run, entry["id"]);
                EXPECT_EQ(step["camp_id"], run);
                EXPECT_EQ(step["id"], entry["id"]);
                // The keys of the list are the truth for the order: the step repeats its chain and
                // its place in f_id and s_id.
                EXPECT_EQ(step["f_id"], chain);
                EXPECT_EQ(step["s_id"], place);
                EXPECT_EQ(rows(step["progress"]).size(), 1u);
            }
        }
    }
    EXPECT_EQ(listed, rows(steps).size());
}

TEST_F(TaskChainsTest, AChainAsksForMoreOfOneThing) {
    for (const Rows& chain : chains()) {
        // Starts at the second step because each is compared with the one before. A chain of one
        // step has nothing to compare.
        for (size_t place = 1; place < chain.size(); ++place) {
            const Value &step = chain[place], &before = chain[place - 1];
            SCOPED_TRACE(toText(step["id"]));
            const Value goal = step["progress"][1], earlier = before["progress"][1];
            EXPECT_EQ(step["source_id"], before["source_id"]);
            EXPECT_EQ(goal["cli_label"], earlier["cli_label"]);
            // These chains keep asking for the same deed on a higher difficulty, so the rise is in
            // param and the amount is not compared.
            if (goal["param"][1][1].isText("difficulty")) {
                EXPECT_GT(goal["param"][1][2].number(), earlier["param"][1][2].number());
                continue;
            }
            EXPECT_TRUE(alike(goal["param"], earlier["param"]));
            // Step 3606 already asks for the 20 moves of step 3607.
            EXPECT_TRUE(goalOf(step) > goalOf(before) || step["id"] == 3607);
        }
    }
}

TEST_F(TaskChainsTest, TextsTellWhatAStepAsksFor) {
    for (const Rows& chain : chains()) {
        int64_t reached = 0;
        for (const Value& step : chain) {
            SCOPED_TRACE(toText(step["id"]));
            // A ladder has one text for all its steps, which names the way from one to the next.
            const bool is_ladder = chain.size() > 1 && chain[0]["desc"] == chain[1]["desc"];
            const int64_t asked = goalOf(step) - (is_ladder ? reached : 0);
            // Step 3606 says 10 and asks for 20.
            EXPECT_TRUE(asked == 1 || namesOrSpells(step["desc"], asked) || step["id"] == 3606);
            // A title with a slash shows the place and the length of the chain, such as 2/5, so
            // adding a step changes the titles of the whole chain.
            if (mentions(step["title"], "/")) {
                EXPECT_TRUE(mentions(step["title"], toText(step["s_id"]) + "/" + toText(chain.size())));
            }
            // Updated after the checks, since the current step needs the goal of the one before.
            reached = goalOf(step);
        }
    }
}

TEST_F(TaskChainsTest, StepsNameHeroesSkinsAndPlacesAsTheirOwnModulesDo) {
    const Value heroes = table("PartnerData.data_partner_base");
    const Rows skins = rows(table("PartnerSkinData.data_skin_info"));
    const Value festival_stages = table("HolidayBossData.data_boss_info");
    for (const auto& [key, step] : entries(steps)) {
        SCOPED_TRACE(toText(key));
        const Value goal = step["progress"][1], target = goal["target"], desc = step["desc"];
        const std::string_view label = goal["cli_label"].text();
        const auto expectName = [](const Value& text, const Value& row) {
            // A missing row fails here before its name is read, so an unknown id is reported as a
            // mismatch.
            EXPECT_TRUE(row && mentions(text, row["name"])) << toText(text);
        };
        if (label == "evt_arena_use_partner") {
            const Value hero = heroes[goal["param"][1][2]];
            if (mentions(desc, "新英雄")) {
                // The new hero is the one whom the chain before raises.
                const Value raising = stepOf(step["camp_id"], step["id"].number() - step["s_id"].number());
                EXPECT_EQ(hero["bid"], raising["progress"][1]["target"]);
            } else {
                // When the title speaks of the appointed hero, the name stands there and not in
                // the description.
                expectName(mentions(step["title"], "指定英雄") ? step["title"] : desc, hero);
            }
        } else if (label == "evt_partner_levelup") {
            expectName(desc, heroes[target]);
        } else if (label == "evt_add_new_partner_bi_bid") {
            expectName(desc, heroes[target]);
            // The condition asks for the star level with which the hero arrives, so both must
            // match.
            EXPECT_EQ(goal["param"][1][2], heroes[target]["init_star"]);
        } else if (label == "evt_appoint_sprite") {
            // Here data_unit is called with the item id, unlike the tables above, which are
            // indexed.
            expectName(desc, table("ItemData9")["data_unit"](goal["param"][1]));
        } else if (label == "evt_monopoly_develop") {
            const Value area = table("MonopolyMapsData.data_customs")[target];
            expectName(desc, area);
            // A step may not ask for more progress than the area allows, or it could not be
            // completed.
            EXPECT_LE(goal["target_val"].number(), area["max_develop"].number());
        } else if (label == "evt_pass_holiday_boss") {
            EXPECT_TRUE(festival_stages[target]);
        } else if (mentions(desc, "皮膚預覽")) {
            // Reached only by labels not handled above. The name has to stand in the corner
            // brackets in full, so a skin whose name is part of a longer one does not match.
            EXPECT_TRUE(std::ranges::any_of(skins, [&](const Value& skin) {
                return mentions(desc, "「" + toText(skin["skin_name"]) + "」");
            }));
        }
    }
}
