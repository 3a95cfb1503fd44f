/*
 * Runs Proof in two ways. One test holds the real modules against the reference files and expects
 * no fault at all. The other two feed small invented modules to a single step, prove or count, and
 * expect exactly one fault or none, which shows that the checks notice what they should and stay
 * silent otherwise. Their tables of cases also serve as examples of the notation of the
 * references.
 */
#include "data/proof/proof.h"

#include "data/fixture.h"
#include "data/helpers/texts.h"

#include <filesystem>
#include <fstream>
#include <iterator>

using namespace quest;
using namespace quest::test;

namespace {

using ProofTest = DataTest;

// The set sorts the paths, so modules and references are taken in the same order on each run,
// whatever order the directory is listed in. The extension is compared with its point, as in
// ".txt".
std::set<std::filesystem::path> filesIn(const char* folder, std::string_view extension) {
    std::set<std::filesystem::path> files;
    for (const auto& file : std::filesystem::directory_iterator(folder))
        if (file.path().extension() == extension) files.insert(file.path());
    return files;
}

std::vector<std::string> allModules() {
    std::vector<std::string> modules;
    // The stem drops folder and extension, which leaves the name that prove and count put after
    // "config/".
    for (const auto& path : filesIn(QUEST_ROOT "/config", ".data")) modules.push_back(path.stem());
    return modules;
}

std::vector<std::string> wordsOf(const char* text) {
    std::istringstream words(text);
    return {std::istream_iterator<std::string>(words), {}};
}

/// The module "sample", the lines about it, and a part of the one fault that they have, if they have one.
struct Case {
    std::string data, references, fault;
};

// The step is a pointer to a member, so both tables of cases can use this function. A case runs
// one step only: a table without a declared length is no fault for prove, and an unexplained pair
// is none for count.
void expectFault(void (Proof::*step)(const std::string&), const Case& sample) {
    SCOPED_TRACE(sample.data + "\n" + sample.references);
    Game game;
    theModules().addData(QUEST_ROOT);
    // Answers for the invented module and passes other paths on to the former reader, which the
    // lambda keeps as a copy. The real data stays within reach because cases refer to it, for
    // example to the items. The sample itself is held by reference.
    theModules().read = [&sample, read = theModules().read](const std::string& path) {
        return path == "config/sample" ? sample.data : read(path);
    };
    Proof proof;
    std::istringstream lines(sample.references);
    proof.readReferences(lines, "sample.txt");
    (proof.*step)("sample");
    // Passing true has claims that begin with "*" judged as well; with false they would be left
    // out, and the cases about superfluous lines would find nothing.
    const std::vector<std::string> faults = proof.conclude(true);
    // The number must match exactly, so a second fault that comes along with the expected one
    // fails the case too. It has to be an ASSERT, as the next line reads the first fault.
    ASSERT_EQ(faults.size(), sample.fault.empty() ? 0u : 1u) << testing::PrintToString(faults);
    EXPECT_TRUE(sample.fault.empty() || mentions(faults[0], sample.fault)) << faults[0];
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
    for (const std::string& module : chosen ? wordsOf(chosen) : allModules()) {
        // Both steps are needed before conclude: claims about keys, rows and holes are marked as
        // used by count, the others by prove.
        proof.prove(module);
        proof.count(module);
    }

    // With chosen modules only the claims about their namespaces can be called superfluous.
    const std::vector<std::string> faults = proof.conclude(!chosen);
    std::string first_faults;
    // Limits what is printed; the expectation below still counts every fault.
    for (size_t index = 0; index < std::min<size_t>(faults.size(), 150); ++index)
        first_faults += faults[index] + "\n";
    EXPECT_EQ(faults.size(), 0u) << first_faults;
}

// The cases rely on item 1 having the type 7 and the name 金幣, and on there being no item 99. For
// "item | 0 | 97-98" the value 99 fits no choice, and the fault of the first one is reported; with
// 97-99 the last choice takes it. In the case "along lev within k", rows 3 and 1 share k = 1 and
// are ordered by lev, so n goes from 2 to 1 and the fault names row 1.
TEST(Proof, FindsEachKindOfFault) {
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
        {"t[1] = {next_id = 1}", "", "Sample.t.next_id: no line tells"},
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
        {"t[1] = {gift = 1}", "*.gift has 1 keys", "no row needs the line"},
        {"t[1] = {gift = 1}", "*.gift = item?", "nobody says what item? is"},
    };
    // Each case gets a new Proof, so claims, marks and faults don't carry over to the next.
    for (const Case& each : cases) expectFault(&Proof::prove, each);
}

// The first group is about the declared number of keys, the second about groups of rows, the third
// about holes. With three keys declared and two written, the line "has 2 keys" is needed and
// silences the fault; with one declared and one written, the line "has 1 keys" is itself the
// fault. The keys 1, 3 and 5 fill three of five places and form a run, so an exception for 2 still
// leaves 4 missing.
TEST(Proof, FindsLostRows) {
    // Cases of count begin with a declared length unless they are about its absence, since a wrong
    // one would add a fault of its own.
    const std::string one = "t_length = 1\n", two = "t_length = 2\n", three = "t_length = 3\n";
    const Case cases[] = {
        {two + "t_fun\nt[7] = {a = 1}\n# t[8] = 0\nt[TI18N(\"b\")] = 0\nu = {}", "", ""},
        {two + "t[1] = 0", "", "Sample.t: has 1 keys and declares 2"},
        {two + "t[1] = 0\nt[1] = 0", "", "has 1 keys and declares 2"},
        {two + "t(id)\nt_table[1] = {1}", "", "Sample.t: has 1 keys and declares 2"},
        {one, "", "has 0 keys and declares 1"},
        {"t[1] = 0", "", "declares no count"},
        {"namespace = Other\n[1] = 0", "", "Other: has 1 keys"},
        {"value\nwidth = 5\nheight = 5", "Sample has 2 keys", ""},
        {three + "t[1] = 0\nt[2] = 0", "Sample.t has 2 keys", ""},
        {three + "t[1] = 0", "Sample.t has 2 keys", "has 1 keys, not 2"},
        {one + "t[1] = 0", "Sample.t has 1 keys", "no row needs the line"},

        {two + "t[1][1] = 0\nt[1][2] = 0\nt[2][3] = 0\nt[2][4] = 0", "", ""},
        {two + "t[1] = {0, 0}\nt[2] = {0}", "", ""},
        {two + "t[1][1] = 0\nt[1][2] = 0\nt[2][1] = 0", "", "3 rows in groups of different sizes"},
        {two + "t[1][1][1] = 0\nt[1][1][2] = 0\nt[2][1][2] = 0", "", "groups of different sizes"},
        {one + "t[1][1] = 0\nt[1][2] = 0", "", "2 rows in one group"},
        {two + "t[1][1] = 0\nt[1][2] = 0\nt[2][1] = 0", "Sample.t has 3 rows", ""},
        {two + "t[1][1] = 0\nt[2][1] = 0", "Sample.t has 3 rows", "has 2 rows, not 3"},
        {two + "t[1][1] = 0\nt[2][1] = 0", "Sample.t has 2 rows", "no row needs the line"},

        {two + "t[1] = 0\nt[3] = 0", "", "Sample.t 2: is missing"},
        {two + "t[1] = 0\nt[4] = 0", "", ""},
        {two + "t[\"2_1\"] = 0\nt[\"2_3\"] = 0", "", "2_2: is missing"},
        {two + "t[1][1] = 0\nt[1][2] = 0\nt[2][1] = 0\nt[2][3] = 0", "", "2/2: is missing"},
        {two + "t[1][1] = 0\nt[3][1] = 0", "", "Sample.t 2: is missing"},
        {three + "t[1] = 0\nt[2] = 0\nt[5] = 0", "Sample.t has holes in 3-4", ""},
        {three + "t[1] = 0\nt[3] = 0\nt[5] = 0", "Sample.t has holes in 2", "4: is missing"},
        {two + "t[1] = 0\nt[2] = 0", "Sample.t has holes in 3", "3 needs no exception"},
    };
    for (const Case& each : cases) expectFault(&Proof::count, each);
}
