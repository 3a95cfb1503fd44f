/*
 * Checks that the adventure tables agree with each other, with the tables they refer to and with
 * the texts players read. Event and mine ids carry their floor, so the tests move between a
 * floor's row and its events by arithmetic instead of a lookup. The tests mostly walk whole tables
 * and put the current key into the trace, so a failure names the row to correct. No game logic
 * runs here: it is the data that is being tested.
 */
#include "data/fixture.h"
#include "data/helpers/goods.h"
#include "data/helpers/texts.h"

#include <algorithm>
#include <map>
#include <set>

using namespace quest;
using namespace quest::test;

namespace {

using AdventureTest = DataTest;

// Each value is the last two digits of an event id, the place an event has among those of its
// floor.
enum Slot { BOSS = 0, PLACEHOLDER = 6, RIDDLES = 9, SAGE = 14, ENCOUNTER = 15 };

int64_t eventId(const Value& floor, Slot slot) {
    // Floor 3 with PLACEHOLDER gives 100000 + 300 + 6 = 100306.
    return 100000 + floor.integer() * 100 + slot;
}

}

TEST_F(AdventureTest, EveryFloorCanBePlayedThrough) {
    const Value events = table("AdventureData.data_adventure_event");
    std::map<int64_t, int> guards;
    for (const auto& [id, event] : entries(events)) {
        SCOPED_TRACE(toText(id));
        EXPECT_EQ(event["evt_id"], id);
        EXPECT_TRUE(event["auto_open"].isNumber()) << "a value is missing from the row";
        // Works both ways: a row with a unit must have power 1, and a row without one must not.
        EXPECT_EQ(event["unit_id"] != 0, event["power"] == 1);
        if (event["lock"] != 1) continue;
        EXPECT_NE(event["unit_id"], 0) << "nothing to beat, so the cells around stay locked";
        // Undoes eventId(): 100306 gives 306 / 100 = 3, with the slot cut off by integer division.
        ++guards[(id.integer() - 100000) / 100];
    }
    for (const auto& [floor, row] : entries(table("AdventureData.data_floor_reward"))) {
        SCOPED_TRACE(toText(floor));
        // A floor without a single locking event gets a fresh 0 from the map here and fails.
        EXPECT_GT(guards[floor.integer()], 0);
        // The placeholder has to point to the boss of its own floor, so a row copied from another
        // floor is caught.
        EXPECT_EQ(events[eventId(floor, PLACEHOLDER)]["effect"][1][1], eventId(floor, BOSS));
        EXPECT_TRUE(table("AdventureData.data_battle_res")[floor]);
        for (const Slot slot : {SAGE, ENCOUNTER})
            EXPECT_TRUE(table("AdventureData.data_adventure_npc_data")[eventId(floor, slot)]);
    }
}

TEST_F(AdventureTest, EachRightAnswerAddsTheSameReward) {
    const Value events = table("AdventureData.data_adventure_event");
    for (const auto& [floor, row] : entries(table("AdventureData.data_floor_reward"))) {
        SCOPED_TRACE(toText(floor));
        const Value tiers = events[eventId(floor, RIDDLES)]["effect"];
        for (int right = 1; right <= 3; ++right) {
            EXPECT_EQ(tiers[right][1], right);
            // Tier 1 is the measure: if it pays 5 of an item, tiers 2 and 3 must pay 10 and 15. In
            // the first round the tier is compared with itself, which fails if it lists an item
            // twice.
            for (const Value& pair : rows(tiers[1][2]))
                EXPECT_EQ(countOf(pair[1], tiers[right][2]), right * pair[2].number());
        }
    }
}

TEST_F(AdventureTest, BuffsTellWhatTheyGrant) {
    const auto expectTold = [](const Value& buffs, const Value& text) {
        for (const Value& buff : rows(buffs)) {
            // The value is in thousandths while the text speaks of percent, so 125 must be told as
            // "12.5%".
            const Value per_mille = table("BuffData.data_get_buff_data")[buff[1]]["effect"][1][2];
            EXPECT_TRUE(mentions(text, toText(per_mille.number() / 10) + "%")) << toText(text);
        }
    };
    for (const Value& bonus : rows(table("AdventureData.data_buff")))
        expectTold(bonus["buffs"], bonus["desc"]);
    // Events of this type hold buffs in their effect, in the same shape as the bonus rows above.
    for (const Value& event : where("evt_type", 8, rows(table("AdventureData.data_adventure_event"))))
        expectTold(event["effect"], event["desc"]);
}

TEST_F(AdventureTest, RiddlesFitTheirWindowAndOfferARealChoice) {
    for (const auto& [id, riddle] : entries(table("AdventureData.data_adventure_answer"))) {
        SCOPED_TRACE(toText(id));
        EXPECT_EQ(riddle["id"], id);
        EXPECT_LE(characters(riddle["desc"]), 30);
        std::set<std::string> offered;
        // Empty options may only stand at the end: two texts followed by two blanks pass, but a
        // text after a blank fails.
        bool has_ended = false;
        for (const char* letter : {"a", "b", "c", "d"}) {
            const Value option = table("AdventureData.data_adventure_kind_answer")[id][letter];
            // Stops the test here, because text() below needs a text.
            ASSERT_TRUE(option.isText());
            if (option.text().empty()) {
                has_ended = true;
                continue;
            }
            EXPECT_FALSE(has_ended) << "a gap before " << letter;
            EXPECT_LE(characters(option), 7);
            EXPECT_TRUE(offered.insert(toText(option)).second) << letter << " stands twice";
        }
        // The set holds distinct, non-empty options, so a riddle with one answer and three blanks
        // fails.
        EXPECT_GE(offered.size(), 2u);
    }
}

TEST_F(AdventureTest, RiddlesAboutTheGameOfferWhatItsDataSays) {
    // Pairs a riddle with the answer read from the table that rules it, so a rebalanced setting
    // shows up here as an outdated riddle.
    const std::pair<int, Value> facts[] = {
        {50389, table("PartnerData.data_partner_star")["10505_5"]["lev_max"]},
        {50396, setting("PartnerData.data_partner_const", "return_star")},
        {50398, setting("FormationData.data_form_cost", "lineup_max")},
        {50400, table("FormationData.data_form_data")[1]["name"]},
        {50404, setting("PartnerData.data_partner_const", "artifact_one")[2]},
        {50416, setting("RecruitData.data_partnersummon_const", "common_time")},
        {50419, setting("DungeonStoneData.data_const", "free_num")},
        {50433, table("AdventureData.data_skill_data")[2]["name"]},
    };
    for (const auto& [id, fact] : facts) {
        const Rows options = rows(table("AdventureData.data_adventure_kind_answer")[id]);
        // Options are texts and a fact may be a number, hence the conversion. Exactly one match is
        // needed: none means an outdated riddle, two an ambiguous one.
        EXPECT_EQ(std::ranges::count(options, Value(toText(fact))), 1) << id << " lacks " << toText(fact);
    }
}

TEST_F(AdventureTest, AnOptionKnowsItsPlaceAndRepeatsTheLineOfItsPrompt) {
    // The table is nested by event, prompt and option number, and each row repeats these three
    // keys, which must match its place.
    for (const auto& [event, prompts] : entries(table("AdventureData.data_adventure_npc_data")))
        for (const auto& [prompt, options] : entries(prompts)) {
            SCOPED_TRACE(toText(event) + "/" + toText(prompt));
            std::set<std::string> answers;
            for (const auto& [number, option] : entries(options)) {
                EXPECT_EQ(option["evt_id"], event);
                EXPECT_EQ(option["id"], prompt);
                EXPECT_EQ(option["num"], number);
                EXPECT_EQ(option["lable_desc"], options[1]["lable_desc"]);
                EXPECT_TRUE(answers.insert(toText(option["msg"])).second);
            }
            EXPECT_TRUE(rows(rows(options).back()["lose"]).empty())
                << "a player without coin could not leave";
        }
}

TEST_F(AdventureTest, AMineFloorShowsItsPoorestMineAndNoTwoMinesShareAPlace) {
    constexpr int CRYSTAL = 32;
    std::map<int64_t, double> least, shown;
    std::set<std::pair<int64_t, int64_t>> places;
    for (const auto& [id, mine] : entries(table("AdventureMineData.data_mine_data"))) {
        EXPECT_EQ(mine["id"], id);
        // Mine ids are built like event ids, so the same arithmetic yields the floor.
        const int64_t floor = (id.integer() - 100000) / 100;
        // emplace() reports false if the pair is already there, which means two mines of one floor
        // share a position.
        EXPECT_TRUE(places.emplace(floor, mine["pos"][1].integer()).second) << toText(id);
        const double output = countOf(CRYSTAL, mine["hook_items"]);
        // The first mine has to set the value, as a minimum against a new entry's 0 would stay 0.
        // contains() is still reliable here, because the right side of an assignment is evaluated
        // before the left side inserts the entry.
        least[floor] = least.contains(floor) ? std::min(least[floor], output) : output;
    }
    for (const auto& [floor, row] : entries(table("AdventureMineData.data_floor_data")))
        shown[floor.integer()] = countOf(CRYSTAL, row["min_produce"]);
    // Comparing whole maps also fails if a floor has mines but no row, or a row but no mines.
    EXPECT_EQ(shown, least);
}
