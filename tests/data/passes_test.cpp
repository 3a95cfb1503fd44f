/*
 * Checks two passes whose tables are built alike but follow different rules: one offers its tasks
 * by level band, the other by month. The fixture's banded() and monthly() pick the table family,
 * and taskLists() joins the task lists of both, so that rules common to all tasks are tested once.
 * openOn() and then offeredAt() narrow a period's tasks to what one player sees on one day.
 * Rewards are summed into Goods by item id and compared with what the cards, captions and price
 * fields state.
 */
#include "data/fixture.h"
#include "data/helpers/goods.h"
#include "data/helpers/texts.h"

#include <map>
#include <set>

using namespace quest;
using namespace quest::test;

namespace {

constexpr int DAYS = 30;
// The item in which the pass with level bands pays its tasks. Its count is also what the exp of a
// level is measured in.
constexpr int MERIT = 80265;

/// The day tasks or week challenges of a period that are open on a day.
Rows openOn(int day, const Value& period) {
    Rows tasks = rows(period);
    std::erase_if(tasks, [&](const Value& task) {
        // A task with a day is open on that day alone. The others have a range of days that
        // includes both ends. The remaining tasks keep their order, which the comparison of slots
        // relies on.
        return task["day"] ? task["day"] != day
                           : day < task["min_day"].integer() || day > task["max_day"].integer();
    });
    return tasks;
}

// Takes the tasks by value, so that a caller can narrow the same list again for the next level.
// Both ends of the level range belong to it.
Rows offeredAt(int level, Rows tasks) {
    std::erase_if(tasks, [&](const Value& task) {
        return level < task["min_lev"].integer() || level > task["max_lev"].integer();
    });
    return tasks;
}

/// The count in a task's text. Stars and the round of a match are no counts, and a text without one asks for
/// a single deed.
int64_t countIn(const Value& text) {
    // In "5星英雄2個" the 5 would otherwise be taken for the count, as only the first number is used.
    // A text such as "20萬" comes back as 200000.
    static const std::regex NO_COUNT("[0-9]+(星|強)");
    const Numbers counts = numbersIn(std::regex_replace(toText(text), NO_COUNT, ""));
    return counts.empty() ? 1 : counts.front();
}

struct PassTest : DataTest {
    static Value banded(const std::string& name) { return table("HolidayNewWarOrderData." + name); }
    static Value monthly(const std::string& name) { return table("HolidayWarOrderData." + name); }

    /// The task tables of both passes by their quest_type.
    static std::map<int, Value> taskLists() {
        // The numbers must equal the quest_type in the rows, which the test of the goal ids
        // compares.
        return {{4, monthly("data_day_task_list")},
                {5, monthly("data_week_task_list")},
                {6, monthly("data_period_task_list")},
                {7, banded("data_day_task_list")},
                {8, banded("data_week_task_list")}};
    }
    static Rows allTasks() {
        Rows tasks;
        for (const auto& [type, list] : taskLists())
            for (const Value& task : rowsWith("progress", list)) tasks.push_back(task);
        return tasks;
    }
    static Goods monthlyPaidTrack(const Value& period) {
        // Sums the paid rewards over all levels of the period, so an item given on several levels
        // appears once with its total.
        return goodsOf(rows(monthly("data_lev_reward_list")[period]), "rmb_reward");
    }
};

}

TEST_F(PassTest, AGoalIdNamesOneTaskOfOnePeriodAndOneList) {
    // One set serves all lists of both passes, so a goal id used again in another period or in the
    // other pass is reported.
    std::set<int64_t> ids;
    for (const auto& [type, list] : taskLists())
        for (const auto& [period, tasks] : entries(list))
            for (const auto& [id, task] : entries(tasks)) {
                SCOPED_TRACE(toText(id));
                EXPECT_TRUE(ids.insert(id.integer()).second);
                EXPECT_EQ(task["goal_id"], id);
                EXPECT_EQ(task["period"], period);
                EXPECT_EQ(task["quest_type"], type);
                // The other tests read only the first entry of progress, which is enough because
                // there is exactly one.
                EXPECT_EQ(rows(task["progress"]).size(), 1u);
            }
}

TEST_F(PassTest, ATaskAsksForTheCountInItsText) {
    // Days 7, 21 and 28 of the monthly periods 7 to 10 read 200w coins and are done at half of that.
    const std::set<int64_t> overstated = {41365, 41435, 41480, 41531, 41601, 41646,
                                          41697, 41767, 41812, 41863, 41933, 41978};
    for (const Value& task : allTasks()) {
        // For the overstated tasks the target is doubled before the comparison: 200w in the text
        // is 2000000, and the target is 1000000.
        const int factor = overstated.contains(task["goal_id"].integer()) ? 2 : 1;
        EXPECT_EQ(countIn(task["desc"]), task["progress"][1]["target_val"].integer() * factor)
            << toText(task["goal_id"]);
    }
}

TEST_F(PassTest, ATaskNamesWhatItsConditionIsNarrowedTo) {
    const std::map<int64_t, std::string> voyages = {{4, "橙色"}, {5, "紅色"}};
    for (const Value& task : allTasks()) {
        SCOPED_TRACE(toText(task["goal_id"]));
        const Value condition = task["progress"][1], label = condition["cli_label"];
        // What the filter holds depends on the label: a pair with the hero or the star count in
        // place 2, or for voyages the colour itself.
        const Value filter = condition["param"][1];
        if (label == "evt_recruit") {
            const Value pool = table("RecruitData.data_partnersummon_data")[condition["target"]];
            EXPECT_TRUE(mentions(task["desc"], pool["name"]));
        } else if (label == "evt_arena_use_partner" || label == "evt_adventure_use_partner") {
            const Value hero = table("PartnerData.data_partner_base")[filter[2]];
            EXPECT_TRUE(task["title"].text().ends_with("：" + toText(hero["name"])));
        } else if (label == "evt_partner_add_new") {
            EXPECT_TRUE(mentions(task["desc"], "個" + toText(filter[2]) + "星"));
        } else if (label == "evt_shipping" && filter) {
            EXPECT_TRUE(mentions(task["desc"], voyages.at(filter.integer())));
        }
    }
}

TEST_F(PassTest, EveryPeriodHasEveryLevelUpToTheHighest) {
    // The two functions are looped over as pointers, so both passes go through the same checks.
    for (const auto pass : {banded, monthly})
        for (const auto& [period, card] : entries(pass("data_advance_card_list"))) {
            SCOPED_TRACE("period " + toText(period));
            const Value levels = pass("data_lev_reward_list")[period];
            EXPECT_EQ(pass("data_constant")["war_order_levmax"]["val"], rows(levels).size());
            for (const auto& [place, level] : entries(levels)) {
                // The number of levels was compared with the maximum above. With each level at its
                // own place, none can be missing or doubled.
                EXPECT_EQ(level["lev"], place);
                EXPECT_EQ(level["period"], period);
            }
        }
}

// Goes through each period, day and player level, and demands the same number of tasks and the
// same total of merit throughout: 270 from six day goals and 1600 from eight challenges. A band
// that ends too early, or two that overlap, changes the count for the levels concerned.
TEST_F(PassTest, EveryPlayerLevelFindsSixDayGoalsAndEightChallengesOnEveryDay) {
    for (const auto& [list, count, merit] :
         {std::tuple("data_day_task_list", 6u, 270), std::tuple("data_week_task_list", 8u, 1600)})
        for (int period = 1; period <= 3; ++period)
            for (int day = 1; day <= DAYS; ++day) {
                // Narrowed by day once, outside the loop over the 300 levels, because the day
                // doesn't depend on them.
                const Rows open = openOn(day, banded(list)[period]);
                for (int level = 1; level <= 300; ++level) {
                    const Rows goals = offeredAt(level, open);
                    // Stops at the first miss, as one wrong band would otherwise be reported for
                    // many days and levels. Comparing whole Goods also rules out other items among
                    // the awards.
                    ASSERT_EQ(std::pair(goals.size(), goodsOf(goals, "award")),
                              std::pair(size_t(count), Goods{{MERIT, merit}}))
                        << list << ", period " << period << ", day " << day << ", level " << level;
                }
            }
}

TEST_F(PassTest, TheLevelBandCardShowsWhatComesAtOnceAndWhatComesLater) {
    for (const auto& [period, card] : entries(banded("data_advance_card_list"))) {
        SCOPED_TRACE("period " + toText(period));
        // The merit that the card grants reaches some levels right away. With 1000 merit, a level
        // at 1000 exp pays at once and one at 1010 only later. The first sum therefore starts with
        // the card's own reward.
        const double merit = countOf(MERIT, card["reward"]);
        Goods at_once = goodsOf(card["reward"]), later;
        for (const Value& level : rows(banded("data_lev_reward_list")[period]))
            add(level["exp"].number() <= merit ? at_once : later, level["rmb_reward"]);
        EXPECT_EQ(at_once, goodsOf(card["reward_1"]));
        EXPECT_EQ(later, goodsOf(card["reward_2"]));
    }
}

TEST_F(PassTest, AMonthlyPeriodFillsItsSlotsAndPaysItsTotalsInItsOwnExpItem) {
    struct Period {
        // The three totals are what all tasks of one kind pay over the whole period. The last two
        // are the numbers of tasks open at a time.
        int item, from_days, from_weeks, from_trials, slots_from_day_23, week_slots;
    };
    const Period periods[] = {{80224, 24000, 9200, 10000, 5, 5},  {80225, 24000, 9200, 10000, 5, 5},
                              {80226, 27200, 11200, 18000, 7, 6}, {80229, 25100, 11200, 20000, 7, 7},
                              {80230, 25100, 11200, 20000, 7, 7}, {80235, 25100, 11200, 20000, 7, 7},
                              {80243, 25100, 11200, 20000, 7, 7}, {80262, 25100, 11200, 22000, 7, 7},
                              {80263, 25100, 11200, 20000, 7, 7}, {80264, 25100, 11400, 20000, 7, 7}};
    // Builds the ids 1 to last, so the comparison demands that the open slots are numbered without
    // gaps and stand in order.
    const auto upTo = [](int last) {
        std::vector<Value> slots;
        for (int slot = 1; slot <= last; ++slot) slots.push_back(slot);
        return slots;
    };
    // A period's number is its place in the array above, so new periods go at the end. It is
    // raised in the trace line, before the lookups that use it.
    int number = 0;
    for (const Period& period : periods) {
        SCOPED_TRACE("period " + toText(++number));
        const Value days = monthly("data_day_task_list")[number];
        const Value weeks = monthly("data_week_task_list")[number];
        const Value trials = monthly("data_period_task_list")[number];
        for (int day = 1; day <= DAYS; ++day) {
            EXPECT_EQ(column(openOn(day, days), "id"), upTo(day < 23 ? 5 : period.slots_from_day_23)) << day;
            EXPECT_EQ(column(openOn(day, weeks), "id"), upTo(period.week_slots)) << day;
        }
        EXPECT_EQ(goodsOf(rows(days), "award"), (Goods{{period.item, period.from_days}}));
        EXPECT_EQ(goodsOf(rows(weeks), "award"), (Goods{{period.item, period.from_weeks}}));
        EXPECT_EQ(goodsOf(rows(trials), "award"), (Goods{{period.item, period.from_trials}}));

        // The tasks alone reach the last level, and the card is worth the first ten.
        const Value levels = monthly("data_lev_reward_list")[number];
        const Value card = monthly("data_advance_card_list")[number][1];
        // For the first period the tasks bring 24000 + 9200 + 10000 = 43200, and the exp of the
        // last level may not be higher.
        EXPECT_GE(period.from_days + period.from_weeks + period.from_trials,
                  rows(levels).back()["exp"].integer());
        EXPECT_EQ(countOf(period.item, card["reward"]), levels[10]["exp"].number());
    }
}

TEST_F(PassTest, TheMonthlyCardShowsItsGrantAndTheSumsOfThePaidTrack) {
    for (const auto& [period, cards] : entries(monthly("data_advance_card_list"))) {
        SCOPED_TRACE("period " + toText(period));
        // The monthly tables put one more level between period and card, and the card is its first
        // entry.
        const Value card = cards[1];
        // What the card displays is compared as a part of what is paid, so it may leave out some
        // of the track's rewards.
        expectPartOf(card["reward_2"], monthlyPaidTrack(period));
        if (rows(card["reward_1"]).empty()) continue; // the first two cards show only captions
        expectPartOf(card["reward"], goodsOf(card["reward_1"]));
    }
}

TEST_F(PassTest, TheMonthlyCardBringsOneFrameOneTitleAndTheSkinThatItPromises) {
    constexpr int SUMMER_SKIN = 23007;
    for (const auto& [period, cards] : entries(monthly("data_advance_card_list"))) {
        SCOPED_TRACE("period " + toText(period));
        const Value card = cards[1];
        // Everything a buyer gets in the period: the paid rewards of all levels and the grant of
        // the card itself.
        Goods bought = monthlyPaidTrack(period);
        add(bought, card["reward"]);
        // Works in both directions: a period with the skin must announce it, and one without it
        // may not.
        EXPECT_EQ(bought.contains(SUMMER_SKIN), mentions(card["desc3_1"], "皮膚"));
        // Period 3 keeps both captions of period 2, and period 4 names a frame that doesn't exist.
        for (const auto& [kind, caption, stale] :
             {std::tuple("頭像框", card["desc3"], period == 3 || period == 4),
              std::tuple("稱號", card["desc4"], period == 3)}) {
            // Counts pieces and not ids, so two copies of one frame fail as well. The total is
            // checked even where the caption is empty or stale, since only the comparison of names
            // is waived there.
            double total = 0;
            for (const auto& [id, count] : bought) {
                if (data_get_data(id)["type_desc"] != kind) continue;
                total += count;
                EXPECT_TRUE(caption == "" || stale || mentions(caption, itemName(id))) << id;
            }
            EXPECT_EQ(total, 1) << kind;
        }
    }
}

// A level's price is the sum of unit price times count over its rewards, for the free and the paid
// track alike: 20 pieces at 10 add 200.
TEST_F(PassTest, TheMonthlyLevelPricesAreSumsOverThePriceList) {
    const Value prices = monthly("data_price_list");
    std::set<int64_t> unlisted;
    std::map<std::string, int64_t> off_the_sum;
    for (const auto& [period, levels] : entries(monthly("data_lev_reward_list")))
        for (const auto& [place, level] : entries(levels))
            for (const auto& [track, field] :
                 {std::pair("reward", "common_price"), std::pair("rmb_reward", "buy_price")}) {
                double sum = 0;
                for (const auto& [item, count] : goodsOf(level[track])) {
                    if (!prices[item]) unlisted.insert(item);
                    sum += prices[item]["price"].number() * count;
                }
                // Deviations are collected and not reported on the spot, so that the known ones
                // can be pinned down with their place and value. The test then fails for a new
                // deviation and also when a known one changes or disappears.
                if (level[field] != sum)
                    off_the_sum[toText(period) + "/" + toText(place) + " " + field] = level[field].integer();
            }
    EXPECT_EQ(off_the_sum, (decltype(off_the_sum){{"1/3 buy_price", 250}, {"1/9 common_price", 730}}));
    EXPECT_EQ(unlisted, (std::set<int64_t>{50007, 50909})); // the frame and the title of period 3
}
