#include "data/proof/proof.h"

#include "data/fixture.h"
#include "data/helpers/texts.h"

#include <filesystem>
#include <fstream>

using namespace quest;
using namespace quest::test;

namespace {

using ProofTest = DataTest;

std::set<std::filesystem::path> filesIn(const char* folder, std::string_view extension) {
    std::set<std::filesystem::path> files;
    for (const auto& file : std::filesystem::directory_iterator(folder))
        if (file.path().extension() == extension) files.insert(file.path());
    return files;
}

}

/// With MODULES="arena_data guild_data" in the environment only those; see tools/prove.
TEST_F(ProofTest, TheDesignDataHoldsWhatTheReferencesSay) {
    Proof proof;
    for (const auto& path : filesIn(QUEST_ROOT "/tests/data/references", ".txt")) {
        std::ifstream lines(path);
        proof.readReferences(lines, path.filename());
    }
    const char* chosen = std::getenv("MODULES");
    if (chosen) {
        std::istringstream modules(chosen);
        for (std::string module; modules >> module;) proof.prove(module);
    } else {
        for (const auto& path : filesIn(QUEST_ROOT "/config", ".data")) proof.prove(path.stem());
    }

    const std::vector<std::string> faults = proof.conclude(!chosen);
    std::string first_faults;
    for (size_t index = 0; index < std::min<size_t>(faults.size(), 150); ++index)
        first_faults += faults[index] + "\n";
    EXPECT_EQ(faults.size(), 0u) << first_faults;
}

TEST(Proof, FindsEachKindOfFault) {
    struct Case {
        std::string data, references, fault;
    };
    const Case cases[] = {
        {"t[1] = {gift = {{1, 5}}}", "", "Sample.t.gift: no line tells"},
        {"t[1][2] = {{1, 5, 6}}", "", "Sample.t: no line tells"},
        {"t[1] = {a = {b = {{1, 5}}}}", "*.a = nothing", "Sample.t.a.b: no line tells"},
        {"t(id, gift)\nt_table[1] = {1, {{1, 5}}}", "", "Sample.t.gift: no line tells"},
        {"value\n[1] = {gift = {{1, 5}}}", "", "Sample.gift: no line tells"},
        {"t[1] = {gift = {{1, 5}, {99, 1}}}", "*.gift = {{item, number}...}", "there is no item 99"},
        {"t[1] = {gift = {1, 5}}", "*.gift = {{item, number}...}", "a list expected"},
        {"t[1] = {gift = 99}", "*.gift = item | 0 | 97-98", "there is no item 99"},
        {"t[1] = {gift = 99}", "*.gift = item | 0 | 97-99", ""},
        {"t[1] = {gift = 1}", "*.gift = pack\npack is item(type = 100 | 101)", "item 1 has the type 7"},
        {"t[1] = {next = 2}\nt[2] = {next = 3}", "*.next = Sample.t", "2/next: there is no Sample.t 3"},
        {"t[1][1] = {id = 7, next = 7}", "*.next = Sample.t.id", ""},
        {"t[1] = 0\nt[99] = 0", "Sample.t keyed by item", "there is no item 99"},
        {"t(id)\nt_table[99] = {99}", "Sample.t keyed by item", "there is no item 99"},
        {"t[1] = {id = 1, name = \"銀幣\"}", "*.name captions id", "1 is called 金幣"},
        {"t[2] = {n = 5}\nt[1] = {n = 5}", "*.n rises", "2/n: goes from 5 to 5"},
        {"t[1] = 5\nt[2] = 5\nt[3] = 4", "Sample.t never falls", "3: goes from 5 to 4"},
        {"t[1][1] = {n = 5}\nt[2][1] = {n = 1}", "*.n rises", ""},
        {"t[1] = {n = {{1, 5}}}\nt[2] = {n = {{2, 9}, {1, 4}}}", "*.n rises\n*.n = nothing", "goes from"},
        {"t[1] = {k = 1, lev = 2, n = 1}\nt[2] = {k = 2, lev = 1, n = 9}\nt[3] = {k = 1, lev = 1, n = 2}",
         "*.n rises along lev within k", "1/n: goes from 2 to 1"},
        {"t[1] = {n = 2, all = 2}\nt[2] = {n = 3, all = 6}", "*.all sums n", "the sum is 5, not 6"},
        {"t[1] = {n = 2, all = 0}\nt[2] = {n = 3, all = 2}", "*.all sums earlier n", ""},
        {"t[1] = {\"<div>a\"}", "", "<div> has no partner"},
        {"t[1] = \"<div fontcolor=#12345g>a</div>\"", "", "is no colour"},
        {"t[1] = \"<div size=3>a</div>\"", "", "has no attribute size"},
        {"t[1] = \"a</div\"", "", "</ does not end"},
        {"t[1] = {desc = \"<b>a</b>\"}", "*.desc has broken markup in 1", ""},
        {"t[1] = {gift = 99}\nt[11] = {gift = 99}", "*.gift = item except 1", "11/gift"},
        {"t[1] = {gift = 1}", "*.gift = item except 1", "1 needs no exception"},
        {"t[1] = {gift = 99}", "Sample.t.gift = nothing\n*.gift = item",
         "no row needs the line about *.gift"},
        {"t[1] = {gift = 1}", "*.gift = item?", "nobody says what item? is"},
    };
    for (const auto& [data, references, fault] : cases) {
        SCOPED_TRACE(data + "\n" + references);
        Game game;
        theModules().addData(QUEST_ROOT);
        theModules().read = [&data = data, read = theModules().read](const std::string& path) {
            return path == "config/sample" ? data : read(path);
        };
        Proof proof;
        std::istringstream lines(references);
        proof.readReferences(lines, "sample.txt");
        proof.prove("sample");
        const std::vector<std::string> faults = proof.conclude(true);
        ASSERT_EQ(faults.size(), fault.empty() ? 0u : 1u) << testing::PrintToString(faults);
        EXPECT_TRUE(fault.empty() || mentions(faults[0], fault)) << faults[0];
    }
}
