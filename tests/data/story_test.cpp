/*
 * Checks the story data: plots and the guides they start, chats, encounters, quiz questions and
 * random names. Most tests walk from a plot, guide or encounter to its steps or lines, which are
 * plain lists whose meaning lies in the position of each entry, and look up the heroes, items,
 * buildings or scenes named there. Guides are read through branchesOf, so that both ways through a
 * guide are covered. Texts collects distinct strings, and its size then tells whether several
 * places agree or differ.
 */
#include "data/fixture.h"
#include "data/helpers/texts.h"

#include <algorithm>
#include <map>
#include <set>

using namespace quest;
using namespace quest::test;

namespace {

using StoryTest = DataTest;
using Texts = std::set<std::string>;

/// The lists of steps that a guide can run.
std::vector<Value> branchesOf(const Value& guide) {
    // Only the first step can split a guide. If it does, its fourth entry holds the branches;
    // otherwise the whole act is the one branch.
    const Value first = guide["act"][1];
    return first[1].isText("conditonstatus") ? rows(first[4]) : std::vector{guide["act"]};
}

bool isTap(const Value& step) {
    // A widget is found by name or by tag. In both cases the third entry says which, as text for a
    // name and as a number for a tag.
    return step[1].isText("name") || step[1].isText("tag");
}

}

TEST_F(StoryTest, PlotsPlayScenesThatExistAndStartEachGuideOnce) {
    // Multisets keep repeats, so a guide that two plots start differs from the single entry in the
    // table, and so does one that no plot starts.
    std::multiset<int64_t> started, guides;
    for (const Value& plot : rows(table("DramaData.data_get")))
        for (const Value& step : rows(plot["act"])) {
            SCOPED_TRACE(toText(plot["bid"]));
            // A verb other than the four handled here fails in the last branch, so a new kind of
            // step has to be added here too.
            const std::string_view verb = step[1].text();
            if (verb == "play_guide")
                started.insert(step[2].integer());
            else if (verb == "unit_start")
                EXPECT_TRUE(table("PartnerVideoData.data_video_info")[joined(step[4], step[5])]);
            else
                EXPECT_TRUE(verb == "unit_black" || verb == "unit_dialog") << verb;
        }
    for (const auto& [id, guide] : entries(table("DramaData.data_guide"))) guides.insert(id.integer());
    EXPECT_EQ(started, guides);
}

TEST_F(StoryTest, AGuideEndsAtTheSameStepOnEitherBranch) {
    for (const Value& guide : rows(table("DramaData.data_guide"))) {
        SCOPED_TRACE(toText(guide["id"]));
        // Only from the summon result does the training house guide show the whole house.
        if (guide["id"] == 11001) continue;
        Texts ends;
        for (const Value& branch : branchesOf(guide)) {
            // An over_step of 0 means the last step of the branch; any other value is the place of
            // the step. A place beyond the end of a branch stops the test.
            const Value end = guide["over_step"] == 0 ? rows(branch).back() : branch[guide["over_step"]];
            ASSERT_TRUE(end);
            // Taps are compared by their widget and other steps by their verb, as the same step
            // may stand at different places in the two branches.
            ends.insert(toText(isTap(end) ? end[3] : end[1]));
        }
        EXPECT_EQ(ends.size(), 1u);
    }
}

TEST_F(StoryTest, GuidesTapBuildingsHeroesAndItemsThatExist) {
    // Both patterns must match the whole widget name: "hero_item_10501" gives hero 10501, while
    // "guidesign_build_3" fits neither and is left alone.
    const std::regex hero("hero_(?:item_)?([0-9]{5})"), item("(?:item_|guide_[a-z_]+)([0-9]{5,})");
    for (const Value& guide : rows(table("DramaData.data_guide")))
        for (const Value& branch : branchesOf(guide))
            for (const auto& [number, step] : entries(branch)) {
                SCOPED_TRACE(toText(guide["id"]) + " step " + toText(number));
                // The check of a building has to be followed at once by the step that points to
                // the same building.
                if (step[1].isText("checkstatus")) {
                    EXPECT_TRUE(table("CityData.data_base")[step[3]]);
                    EXPECT_EQ(branch[number.integer() + 1][3].text(), "guidesign_build_" + toText(step[3]));
                }
                if (!isTap(step)) continue;
                EXPECT_TRUE(step[1].isText("name") ? step[3].isText() : step[3].isNumber());
                const std::string widget = toText(step[3]);
                // The match refers to the characters of widget, so that string has to be a named
                // variable that outlives it.
                std::smatch id;
                if (std::regex_match(widget, id, hero)) {
                    EXPECT_TRUE(table("PartnerData.data_partner_base")[std::stoi(id[1])]);
                } else if (std::regex_match(widget, id, item)) {
                    EXPECT_TRUE(data_get_data(std::stoi(id[1])));
                }
            }
}

TEST_F(StoryTest, AVoiceClipBelongsToOneLineOrOneTap) {
    // Maps a clip to the places that use it. A tap that both branches of a guide contain gives the
    // same text twice, which the set keeps once.
    std::map<std::string, Texts> uses;
    for (const Value& plot : rows(table("DramaData.data_get")))
        for (const Value& step : rows(plot["act"]))
            if (step[9]) uses[toText(step[9])].insert(toText(step[8]));
    for (const Value& guide : rows(table("DramaData.data_guide")))
        for (const Value& branch : branchesOf(guide))
            for (const Value& step : rows(branch))
                if (step[16]) uses[toText(step[16])].insert(toText(guide["id"]) + toText(step[3]));
    // Without this the loop below would pass with nothing to check if the clips moved to another
    // position.
    ASSERT_FALSE(uses.empty());
    for (const auto& [voice, places] : uses) EXPECT_EQ(places.size(), 1u) << voice;
}

TEST_F(StoryTest, ChatsAreSpokenByHeroesAndShowEmoticonsThatExist) {
    // Speakers who have no entry among the heroes; the empty name is allowed as well.
    const Texts no_heroes = {"", "陌生人", "路過的龍甲", "路過的龍乙", "龍族長老"};
    const std::regex emoticon("#([0-9]+)");
    for (const Value& chat : rows(table("DramaChatData.data_info"))) {
        SCOPED_TRACE(toText(chat["id"]));
        // Each chat bears the name of one fixed entry of its bid: bid 12 is compared with chat
        // 120060.
        EXPECT_EQ(chat["name"], table("DramaChatData.data_info")[chat["bid"].integer() * 10000 + 60]["name"]);
        for (const Value& line : rows(chat["content"])) {
            EXPECT_TRUE(no_heroes.contains(toText(line[2])) ||
                        table("PartnerData.data_partner_name2bid")[line[2]])
                << line[2].text();
            for (const std::string& number : matchesIn(line[3], emoticon))
                EXPECT_TRUE(table("FaceData.data_biaoqing")[std::stoi(number)]) << line[3].text();
        }
    }
}

TEST_F(StoryTest, EveryAnswerOfAnEncounterHasItsReplyAndReward) {
    const std::regex reply_break("&&");
    for (const Value& story : rows(table("EncounterData.data_encounter_info"))) {
        SCOPED_TRACE(toText(story["id"]));
        // An encounter without a question has a single 0 as its answer. It still counts as one
        // answer below and so needs one reward.
        const bool asks = story["answer"][1] != 0;
        const size_t answers = rows(story["answer"]).size();
        const Rows lines = rows(story["dialogue"]);
        EXPECT_EQ(rows(story["reward"]).size(), answers);
        for (size_t i = 0; i < lines.size(); ++i) {
            // The question is the last line but one. Adding to i avoids a subtraction that would
            // wrap round for a single line.
            EXPECT_EQ(lines[i][2] == 1, asks && i + 2 == lines.size());
            // The last line holds the replies to all answers, so three answers need two breaks and
            // a single one needs none.
            EXPECT_EQ(matchesIn(lines[i][5], reply_break).size(), i + 1 == lines.size() ? answers - 1 : 0);
        }
    }
}

TEST_F(StoryTest, AnEncounterShowsWhoeverSpeaks) {
    const Value heroes = table("PartnerData.data_partner_base");
    Texts busts;
    for (const Value& hero : rows(heroes)) busts.insert(toText(hero["bustid"]));
    for (const Value& story : rows(table("EncounterData.data_encounter_info"))) {
        SCOPED_TRACE(toText(story["id"]));
        const Value own_bust = heroes[story["partner_bid"]]["bustid"];
        bool shown = false;
        for (const Value& line : rows(story["dialogue"])) {
            // Other busts may appear in between, but at least one line has to show the hero of the
            // encounter.
            shown |= line[4] == own_bust;
            // A known hero shows their own bust, the encounter's title character that of some
            // hero, and any other speaker leaves the encounter's hero on screen.
            if (const Value speaker = table("PartnerData.data_partner_name2bid")[line[1]])
                EXPECT_EQ(line[4], heroes[speaker]["bustid"]);
            else if (line[1] == story["name"])
                EXPECT_TRUE(busts.contains(toText(line[4])));
            else
                EXPECT_EQ(line[4], own_bust);
        }
        EXPECT_TRUE(shown);
    }
}

TEST_F(StoryTest, EveryEncounterCanComeAndIsListedUnderItsHero) {
    std::map<int64_t, std::vector<Value>> told, listed;
    double weights = 0;
    for (const Value& story : rows(table("EncounterData.data_encounter_info"))) {
        // Exactly one of the two is set: an encounter comes either by weight or at its first
        // level.
        EXPECT_NE(story["weight"] == 0, story["first_lev"] == 0) << toText(story["id"]);
        weights += story["weight"].number();
        auto& stories = told[story["partner_bid"].integer()];
        // Added at the front, since the list to compare with names a hero's encounters from the
        // last to the first.
        stories.insert(stories.begin(), story["id"]);
    }
    for (const auto& [hero, stories] : entries(table("EncounterData.data_encounter_bid_list")))
        for (const Value& story : rows(stories)) listed[hero.integer()].push_back(story["id"]);
    EXPECT_EQ(listed, told);
    EXPECT_EQ(weights, 1000);
}

TEST_F(StoryTest, AQuestionOffersTwoOrMoreDifferentOptionsWithoutAGap) {
    for (const Value& question : rows(table("AnswerData.data_question_list"))) {
        SCOPED_TRACE(toText(question["id"]));
        std::vector<std::string> options;
        for (const char* field : {"answer_a", "answer_b", "answer_c", "answer_d"}) {
            ASSERT_TRUE(question[field].isText());
            options.push_back(toText(question[field]));
        }
        while (options.size() > 2 && options.back().empty()) options.pop_back();
        // Only empty options at the end have been dropped, down to two. Of "a", "", "c", "" the
        // first three remain, and the gap fails below.
        const Texts different(options.begin(), options.end());
        EXPECT_EQ(different.size(), options.size());
        EXPECT_FALSE(different.contains(""));
        EXPECT_TRUE(!different.contains("以上皆是") || options.back() == "以上皆是");
    }
}

TEST_F(StoryTest, TheQuizRepeatsNoRiddleOfTheAdventure) {
    // Each bank has its own way to say what kind of answer a word riddle wants.
    const std::regex hint_or_punctuation("（打一.*|，猜一.*|，|、|。|？|！|：|「|」|《|》|（|）");
    // Cuts the hint to the end of its line and takes out the punctuation, so "X，猜一字" and "X（打一字）"
    // both become "X" and count as one riddle.
    const auto wording = [&](const Value& question) {
        return std::regex_replace(toText(question["desc"]), hint_or_punctuation, "");
    };
    Texts riddles;
    for (const Value& riddle : rows(table("AdventureData.data_adventure_answer")))
        riddles.insert(wording(riddle));
    for (const Value& question : rows(table("AnswerData.data_question_list")))
        EXPECT_FALSE(riddles.contains(wording(question))) << toText(question["id"]);
}

TEST_F(StoryTest, TheQuizCanBeDrawnAndOpensWhenTheAgendaSays) {
    const char* settings = "AnswerData.data_question_const";
    const Rows questions = rows(table("AnswerData.data_question_list"));
    const Rows shares = rows(setting(settings, "question_type"));
    // A share is a type and how many questions of it are drawn. The bank must hold more than that,
    // so that not each quiz has the same ones.
    for (const Value& share : shares)
        EXPECT_GT(std::ssize(where("question_type", share[1], questions)), share[2].integer());
    EXPECT_EQ(setting(settings, "question_max_num"), sumOf(shares, 2));

    const auto seconds = [](const Value& time) {
        return time[1].integer() * 3600 + time[2].integer() * 60 + time[3].integer();
    };
    const Value agenda = table("AgendaData.data_agenda_list")[1022];
    EXPECT_EQ(setting(settings, "join_lev"), agenda["open_lev"]);
    EXPECT_EQ(seconds(setting(settings, "star_time")), seconds(agenda["open_time"][1][1]));
    EXPECT_EQ(seconds(setting(settings, "end_time")), seconds(agenda["open_time"][1][2]));
    // Both times lie on one day; an end after midnight would make the difference negative.
    EXPECT_EQ(setting(settings, "continued_time"),
              seconds(setting(settings, "end_time")) - seconds(setting(settings, "star_time")));
}

TEST_F(StoryTest, EitherSexCanBeGivenANameOfAtMostSevenCharacters) {
    for (const int sex : {1, 2}) {
        ptrdiff_t longest_name = 0;
        // Each list holds the choices for one part of the name, so the longest name is the sum of
        // the longest parts: 3 and 4 characters make 7. Parts with sex 0 suit both.
        for (const Value& parts : rows(table("RandomNameData.data_list"))) {
            ptrdiff_t longest = 0;
            for (const Value& part : rows(parts))
                if (part["sex"] == sex || part["sex"] == 0)
                    longest = std::max(longest, characters(part["name"]));
            // Also fails if a part has no choice at all for this sex.
            EXPECT_GT(longest, 0);
            longest_name += longest;
        }
        EXPECT_LE(longest_name, 7);
    }
}
