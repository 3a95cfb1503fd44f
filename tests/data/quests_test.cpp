/*
 * Cross-checks the tables of tasks, events, the agenda, voyages and sign-ins, so that a number in
 * a text, a total or a key cannot drift from the rows it stands for. Each test looks its tables up
 * by name, walks down to single rows and compares their fields with each other, with a sibling
 * table or with the numbers in a description. The two helpers turn a raw condition or time into
 * what a text has to contain. The tests hand nothing on to each other and can run in any order.
 */
#include "data/fixture.h"
#include "data/helpers/bands.h"
#include "data/helpers/goods.h"
#include "data/helpers/texts.h"

#include <chrono>
#include <map>
#include <set>

using namespace quest;
using namespace quest::test;

namespace {

using QuestsTest = DataTest;

/// {19, 5, 0} as "19:05".
std::string clockText(const Value& time) {
    // Places count from 1, so the hour is the first entry. It gets no leading zero, and the
    // seconds are dropped: {9, 30, 0} gives "9:30".
    return toText(time[1]) + (time[2].integer() < 10 ? ":0" : ":") + toText(time[2]);
}

/// What the text of a task has to name: its count, unless that is 1, and the threshold that the count is of.
Numbers askedBy(const Value& condition) {
    // Under these labels the threshold stands in the target field itself.
    static const std::set<std::string_view> IN_TARGET = {"evt_arena_score", "evt_arena_score2",
                                                         "evt_arena_rank", "evt_partner_star_up"};
    // For these filters the threshold is the last entry of the first parameter, however many come
    // before it.
    static const std::set<std::string_view> IN_PARAM = {"lev",   "star",       "bind_star", "awaken",
                                                        "power", "power_less", "hurt",      "revive_count",
                                                        "curt",  "dodge_count"};
    const Value filter = condition["param"][1];
    // For a campaign stage this packs the chapter above the last four digits and the stage above
    // the last one: 30120 gives (3 - 1) * 40 + 120 / 10 = 92.
    const int64_t target = condition["target"].integer();
    Numbers asked;
    if (condition["target_val"] != 1) asked.push_back(condition["target_val"].integer());
    if (IN_TARGET.contains(condition["cli_label"].text())) asked.push_back(target);
    if (IN_PARAM.contains(filter[1].text())) asked.push_back(rows(filter).back().integer());
    // Stages are counted through the campaign's chapters of 40; the chapter dungeons name their chapter.
    if (filter.isText("chapter")) asked.push_back((target / 10000 - 1) * 40 + target % 10000 / 10);
    // Here the filter is a list that begins with the word, not the bare word as above. The chapter
    // is the two digits above the last two: 10305 gives 103 and then 3.
    if (filter[1].isText("chapter")) asked.push_back(filter[2].integer() / 100 % 100);
    return asked;
}

}

TEST_F(QuestsTest, ATaskNamesTheNumbersOfItsCondition) {
    for (const char* name : {"QuestData.data_get", "FeatData.data_get", "DayGoalsData.data_growthtarget",
                             "DayGoalsNewData.data_charge_list", "DayGoalsSecondData.data_growthtarget"})
        for (const Value& task : rowsWith("progress", table(name)))
            for (const int64_t number : askedBy(task["progress"][1]))
                EXPECT_TRUE(namesNumber(task["desc"], number)) << task["desc"].text() << ": " << number;

    for (const char* name :
         {"DayGoalsData.data_welfarecollection", "DayGoalsSecondData.data_welfarecollection"})
        for (const Value& gift : rowsWith("condition", table(name))) {
            // A login gift is checked against its own day and not its text. For the other kinds
            // the whole list of numbers is compared, so a surplus number in the text fails just as
            // a missing one does.
            const Value condition = gift["condition"][1];
            if (condition[1].isText("login"))
                EXPECT_EQ(condition[2], gift["day"]) << toText(gift["goal_id"]);
            else
                EXPECT_EQ(numbersIn(gift["desc"]), Numbers{condition[2].integer()})
                    << toText(gift["goal_id"]);
        }
}

TEST_F(QuestsTest, ALockedEntryNamesWhatUnlocksIt) {
    for (const char* name : {"DailyplayData.data_limitactivity", "DailyplayData.data_exerciseactivity"})
        for (const Value& entry : rows(table(name))) {
            // Without a lock text there is nothing to compare, even if the entry has conditions.
            if (entry["lock_desc"].text().empty()) continue;
            Numbers needed;
            for (const Value& condition : rows(entry["activate"])) needed.push_back(condition[2].integer());
            EXPECT_EQ(numbersIn(entry["lock_desc"]), needed) << entry["name"].text();
        }
}

TEST_F(QuestsTest, TheDailyQuestsCanOpenEveryChest) {
    constexpr int ACTIVITY_POINTS = 9;
    const double points = goodsOf(rows(table("QuestData.data_get")), "commit_rewards")[ACTIVITY_POINTS];
    // The last row stands for the dearest chest, which needs the rows to be in ascending order.
    EXPECT_GE(points, rows(table("ActivityData.data_get")).back()["activity"].number());
}

TEST_F(QuestsTest, TheAgendaAgreesWithItself) {
    std::set<int64_t> ranks;
    for (const Value& row : rows(table("AgendaData.data_agenda_list"))) {
        SCOPED_TRACE(row["name"].text());
        // The insertion reports false for a rank that is already taken, so two rows with one rank
        // fail.
        EXPECT_TRUE(ranks.insert(row["rank"].integer()).second);
        EXPECT_EQ(row["max_activity"], row["activity"].number() * row["max_times"].number());
        // Comparing the two truths checks both directions: type 3 needs open days, and the other
        // types must have none.
        EXPECT_EQ(row["type"] == 3, !rows(row["open_day"]).empty());
        for (const Value& hours : rows(row["open_time"]))
            EXPECT_TRUE(mentions(row["desc"], clockText(hours[1]) + "-" + clockText(hours[2])));
    }
}

TEST_F(QuestsTest, AVoyageAsksForAStarAndThenForACampOfEachFurtherHero) {
    const Value conditions = table("ShippingData.data_condition");
    std::map<int64_t, Value> first_of_quality;
    for (const Value& order : rows(table("ShippingData.data_order"))) {
        SCOPED_TRACE(toText(order["id"]));
        std::set<int64_t> asked;
        for (const auto& [place, id] : entries(order["condition"])) {
            EXPECT_EQ(conditions[id]["conition"][1][1].text(),
                      place == 1 ? "partner_star" : "partner_camp_type");
            // A set drops repeats, so an order that asks for the same condition twice falls short
            // of its limit_num.
            asked.insert(id.integer());
        }
        EXPECT_EQ(order["limit_num"], asked.size());

        // An existing entry is left as it is by emplace, so this is the first order of that
        // quality each time, and the later ones are held against it.
        const Value like = first_of_quality.emplace(order["quality"].integer(), order).first->second;
        EXPECT_EQ(order["need_time"], like["need_time"]);
        EXPECT_EQ(order["condition"][1], like["condition"][1]);
    }
}

TEST_F(QuestsTest, EveryTimeThatAVoyageCanHaveLeftHasOnePrice) {
    const Value bands = table("ShippingData.data_quick_cost");
    // The bands have to start at 0 and join up. The last loop closes the upper end: no order may
    // need longer than the last band covers.
    expectGapless(rows(bands), {.first = 0});
    for (const auto& [start, band] : entries(bands)) EXPECT_EQ(band["min"], start);
    for (const Value& order : rows(table("ShippingData.data_order")))
        EXPECT_LE(order["need_time"].integer(), rows(bands).back()["max"].integer());
}

TEST_F(QuestsTest, EverySignInOfALeapYearHasItsReward) {
    using namespace std::chrono;
    for (unsigned number = 1; number <= 12; ++number) {
        const Value days = table("CheckinData.data_award")[number];
        // The year 2024 is a leap year, so February has to have 29 rows.
        EXPECT_EQ(rows(days).size(), unsigned((2024y / month(number) / last).day())) << number;
        for (const auto& [day, row] : entries(days)) {
            EXPECT_EQ(row["day"], day);
            EXPECT_EQ(row["month"], number);
        }
    }
}

TEST_F(QuestsTest, EachPeriodRunsOneEvent) {
    for (int period = 1; period <= 13; ++period) {
        // This one table decides what is expected: the first event's other tables must have the
        // period too, and the new event's must lack it, or the other way round. A period in both
        // or in neither fails.
        const bool goals = bool(table("DayGoalsData.data_growthtarget")[period]);
        for (const char* name : {"data_welfarecollection", "data_halfdiscount", "data_all_target"})
            EXPECT_EQ(bool(table("DayGoalsData")[name][period]), goals) << name << period;
        for (const char* name :
             {"data_make_lev_list", "data_circle_exp_item", "data_group_list", "data_charge_list"})
            EXPECT_NE(bool(table("DayGoalsNewData")[name][period]), goals) << name << period;
    }
}

TEST_F(QuestsTest, NoTwoGoalsOfAnEventShareAnId) {
    for (const auto& [event, one, other] :
         {std::tuple{"DayGoalsData", "data_welfarecollection", "data_growthtarget"},
          {"DayGoalsNewData", "data_group_list", "data_charge_list"},
          {"DayGoalsSecondData", "data_welfarecollection", "data_growthtarget"}}) {
        // The set starts empty for each event, so an id may come back in another event but not in
        // the second table of the same one.
        std::set<int64_t> ids;
        for (const char* name : {one, other})
            for (const Value& goal : rowsWith("goal_id", table(event)[name]))
                EXPECT_TRUE(ids.insert(goal["goal_id"].integer()).second) << event << toText(goal["goal_id"]);
    }
}

TEST_F(QuestsTest, TheTaskTotalsCountTheTasks) {
    const Value first = table("DayGoalsData");
    for (const auto& [period, goals] : entries(first["data_growthtarget"])) {
        // Of a day's gifts with the same `id` a player is offered one.
        std::set<std::pair<int64_t, int64_t>> gifts;
        for (const Value& gift : rowsWith("goal_id", first["data_welfarecollection"][period]))
            gifts.emplace(gift["day"].integer(), gift["id"].integer());
        // Goals, distinct gifts and packs are added up. Two gifts with day 3 and id 1 leave one
        // pair and so count as one task.
        EXPECT_EQ(setting("DayGoalsData.data_constant", "task_total"),
                  rowsWith("goal_id", goals).size() + gifts.size() +
                      rows(first["data_halfdiscount"][period]).size());
    }

    const Value second = table("DayGoalsSecondData");
    const size_t tasks = rowsWith("goal_id", second["data_growthtarget"]).size();
    EXPECT_EQ(setting("DayGoalsSecondData.data_constant", "task_total"), tasks);
    // The targets are keyed by a number of tasks, so there has to be one for finishing them all.
    EXPECT_TRUE(second["data_all_target"][tasks]);
}

TEST_F(QuestsTest, APackCostsWhatItsLabelSays) {
    for (const Value& pack : rowsWith("price1", table("DayGoalsData.data_halfdiscount"))) {
        SCOPED_TRACE(toText(pack["id"]));
        // The discount is in tenths of the price: 200 at 5 gives 100. Only such a pack may call
        // itself half price.
        EXPECT_EQ(pack["price2"], pack["price1"].number() * pack["disc"].number() / 10);
        EXPECT_TRUE(pack["disc"] == 5 || !mentions(pack["desc"], "半價"));
        EXPECT_EQ(numbersIn(pack["desc"]), pack["vip"] == 0 ? Numbers{} : Numbers{pack["vip"].integer()});
    }
    for (const Value& pack : rows(table("DayGoalsSecondData.data_halfdiscount")))
        EXPECT_EQ(pack["price2"], pack["price1"].number() / 2);
}

TEST_F(QuestsTest, TheTasksOfADiaryOrBoxPayItsOwnPointsAndReachItsLastStep) {
    const Value event = table("DayGoalsNewData");
    for (const auto& [period, tasks] : entries(event["data_group_list"])) {
        double points = 0;
        for (const Value& task : rows(tasks)) {
            // Only the period's own point item is counted, so a task that pays in another period's
            // item comes to 0 and fails.
            const double paid = countOf(event["data_circle_exp_item"][period]["item_id"], task["award"]);
            EXPECT_GT(paid, 0) << toText(task["goal_id"]);
            points += paid;
        }
        const Rows steps = rows(event["data_make_lev_list"][period]);
        // The last step is taken to need the most points, and all tasks together must yield them.
        EXPECT_GE(points, steps.back()["exp"].number()) << toText(period);
        for (const Value& step : steps) {
            // A box title prints the points of its step, the other titles its level.
            const Value named = mentions(step["title_name"], "魔盒") ? step["exp"] : step["lev"];
            EXPECT_EQ(numbersIn(step["title_name"]), Numbers{named.integer()});
        }
    }
}
