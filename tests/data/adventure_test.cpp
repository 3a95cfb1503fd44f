#include "data/fixture.h"

#include <set>

using namespace quest;
using namespace quest::test;

namespace {

using AdventureTest = DataTest;

enum Slot { Boss = 0, Placeholder = 6, Riddles = 9, Sage = 14, Encounter = 15 };

int whole(const Value& value) {
    return static_cast<int>(value.number());
}

int eventId(const Value& floor, Slot slot) {
    return 100000 + whole(floor) * 100 + slot;
}

auto characters(const Value& text) {
    return std::ranges::count_if(text.text(), [](char byte) { return (byte & 0xc0) != 0x80; });
}

}

TEST_F(AdventureTest, EveryFloorCanBePlayedThrough) {
    const Value events = table("AdventureData.data_adventure_event");
    std::map<int, int> guards;
    for (const auto& [id, event] : entries(events)) {
        SCOPED_TRACE(toText(id));
        EXPECT_EQ(event["evt_id"], id);
        EXPECT_TRUE(event["auto_open"].isNumber()) << "a value is missing from the row";
        EXPECT_EQ(event["unit_id"] != 0, event["power"] == 1);
        if (event["lock"] != 1) continue;
        EXPECT_NE(event["unit_id"], 0) << "nothing to beat, so the cells around stay locked";
        ++guards[(whole(id) - 100000) / 100];
    }
    for (const auto& [floor, row] : entries(table("AdventureData.data_floor_reward"))) {
        SCOPED_TRACE(toText(floor));
        EXPECT_GT(guards[whole(floor)], 0);
        EXPECT_EQ(events[eventId(floor, Placeholder)]["effect"][1][1], eventId(floor, Boss));
        EXPECT_TRUE(table("AdventureData.data_battle_res")[floor]);
        for (const Slot slot : {Sage, Encounter})
            EXPECT_TRUE(table("AdventureData.data_adventure_npc_data")[eventId(floor, slot)]);
    }
}

TEST_F(AdventureTest, EachRightAnswerAddsTheSameReward) {
    const Value events = table("AdventureData.data_adventure_event");
    for (const auto& [floor, row] : entries(table("AdventureData.data_floor_reward"))) {
        SCOPED_TRACE(toText(floor));
        const Value tiers = events[eventId(floor, Riddles)]["effect"];
        for (int right = 1; right <= 3; ++right) {
            EXPECT_EQ(tiers[right][1], right);
            for (const Value& pair : rows(tiers[1][2]))
                EXPECT_EQ(countOf(pair[1], tiers[right][2]), right * pair[2].number());
        }
    }
}

TEST_F(AdventureTest, BuffsStateWhatTheyGrant) {
    const auto expectStated = [](const Value& buffs, const Value& text) {
        for (const Value& buff : rows(buffs)) {
            const Value per_mille = table("BuffData.data_get_buff_data")[buff[1]]["effect"][1][2];
            EXPECT_TRUE(mentions(text, toText(per_mille.number() / 10) + "%")) << toText(text);
        }
    };
    for (const Value& bonus : rows(table("AdventureData.data_buff")))
        expectStated(bonus["buffs"], bonus["desc"]);
    for (const Value& event : rows(table("AdventureData.data_adventure_event")))
        if (event["evt_type"] == 8) expectStated(event["effect"], event["desc"]);
}

TEST_F(AdventureTest, RiddlesFitTheirWindowAndOfferARealChoice) {
    for (const auto& [id, riddle] : entries(table("AdventureData.data_adventure_answer"))) {
        SCOPED_TRACE(toText(id));
        EXPECT_EQ(riddle["id"], id);
        EXPECT_LE(characters(riddle["desc"]), 30);
        std::set<std::string> offered;
        bool has_ended = false;
        for (const char* letter : {"a", "b", "c", "d"}) {
            const Value option = table("AdventureData.data_adventure_kind_answer")[id][letter];
            ASSERT_TRUE(option.isText());
            if (option.text().empty()) {
                has_ended = true;
                continue;
            }
            EXPECT_FALSE(has_ended) << "a gap before " << letter;
            EXPECT_LE(characters(option), 7);
            EXPECT_TRUE(offered.insert(toText(option)).second) << letter << " stands twice";
        }
        EXPECT_GE(offered.size(), 2u);
    }
}

TEST_F(AdventureTest, RiddlesAboutTheGameOfferWhatItsDataSays) {
    const Value heroes = table("PartnerData.data_partner_const");
    const std::pair<int, Value> facts[] = {
        {50389, table("PartnerData.data_partner_star")["10505_5"]["lev_max"]},
        {50396, heroes["return_star"]["val"]},
        {50398, table("FormationData.data_form_cost")["lineup_max"]["val"]},
        {50400, table("FormationData.data_form_data")[1]["name"]},
        {50404, heroes["artifact_one"]["val"][2]},
        {50416, table("RecruitData.data_partnersummon_const")["common_time"]["val"]},
        {50419, table("DungeonStoneData.data_const")["free_num"]["val"]},
        {50433, table("AdventureData.data_skill_data")[2]["name"]},
    };
    for (const auto& [id, fact] : facts) {
        const auto options = rows(table("AdventureData.data_adventure_kind_answer")[id]);
        EXPECT_EQ(std::ranges::count(options, Value(toText(fact))), 1) << id << " lacks " << toText(fact);
    }
}

TEST_F(AdventureTest, AnOptionKnowsItsPlaceAndRepeatsTheLineOfItsPrompt) {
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
    constexpr int crystal = 32;
    std::map<int, double> least, shown;
    std::set<std::pair<int, int>> places;
    for (const auto& [id, mine] : entries(table("AdventureMineData.data_mine_data"))) {
        EXPECT_EQ(mine["id"], id);
        const int floor = (whole(id) - 100000) / 100;
        EXPECT_TRUE(places.emplace(floor, whole(mine["pos"][1])).second) << toText(id);
        const double output = countOf(crystal, mine["hook_items"]);
        least[floor] = least.contains(floor) ? std::min(least[floor], output) : output;
    }
    for (const auto& [floor, row] : entries(table("AdventureMineData.data_floor_data")))
        shown[whole(floor)] = countOf(crystal, row["min_produce"]);
    EXPECT_EQ(shown, least);
}
