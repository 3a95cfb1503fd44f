/*
 * Checks that values written as literals read back the same, and that numbers print in a short
 * form. Random values nested up to four tables deep go through toLiteral and readLiteral and are
 * compared by content. The other tests cover what a literal has to leave out and a table too large
 * to write.
 */
#include "value/error.h"
#include "value/literal.h"
#include "value/writer.h"

#include <gtest/gtest.h>

#include <random>

using namespace quest;

namespace {

std::string randomText(std::mt19937& random) {
    std::string text(random() % 12, ' ');
    // Two of three characters lie between 0 and 63, which takes in control characters, quotes and
    // digits; the rest can be any byte.
    for (char& character : text) character = static_cast<char>(random() % 3 ? random() % 64 : random());
    return text;
}

Value randomValue(std::mt19937& random, int depth) {
    // At depth 0 the choice of a table is left out, which ends the recursion.
    switch (random() % (depth > 0 ? 5 : 4)) {
    case 0:
        return random() % 2 == 0;
    case 1:
        return static_cast<int>(random()) / 8;
    case 2:
        // The exponent runs from -200 to 199, so numbers get very large and very small but stay
        // finite, as an infinite one would not come back from a literal.
        return std::ldexp(static_cast<double>(random()), static_cast<int>(random() % 400) - 200);
    case 3:
        return randomText(random);
    }
    auto table = make<Table>();
    for (size_t count = random() % 6; count > 0; --count) {
        const Value key = random() % 2 ? Value(randomText(random)) : Value(table->length() + random() % 2);
        table->set(key, randomValue(random, depth - 1));
    }
    return table;
}

// Reading builds new tables, so tables are compared by what they hold. Equal sizes, with each key
// of one giving the same item in the other, leave no room for extra keys; the order is not
// compared.
void expectEqual(const Value& value, const Value& other) {
    if (!value.table() || !other.table()) {
        ASSERT_EQ(value, other);
        return;
    }
    ASSERT_EQ(value.table()->size(), other.table()->size());
    for (auto [key, item] : *value.table()) expectEqual(item, other[key]);
}

}

TEST(Writer, WritesWhatReadsBackAsTheSameValue) {
    std::mt19937 random(5);
    for (int round = 0; round < 3000; ++round) {
        const Value value = randomValue(random, 4);
        const std::string text = toLiteral(value);
        SCOPED_TRACE(text);
        ASSERT_NO_FATAL_FAILURE(expectEqual(value, readLiteral(text)));
    }
}

TEST(Writer, LeavesOutWhatNoLiteralHolds) {
    // A function, an infinite number and a table inside itself are dropped, while the plain field
    // beside them must survive.
    const Value table = Table::record({{"f", make<Function>(nullptr)}, {"big", HUGE_VAL}, {"id", 5}});
    table.table()->set("self", table);
    const Value read = readLiteral(toLiteral(table));
    EXPECT_EQ(read["id"], Value(5));
    EXPECT_TRUE(read["f"].isNothing());
    EXPECT_TRUE(read["big"].isNothing());
    table.table()->clear();
}

TEST(Writer, RefusesATableThatWouldFillTheMemory) {
    auto table = make<Table>();
    // Sixty doublings would write the innermost table 2 to the power of 60 times, although only 61
    // tables exist.
    for (int depth = 0; depth < 60; ++depth) table = Table::list({table, table});
    EXPECT_THROW(toLiteral(table), Error);
}

TEST(Writer, PrintsNumbersShort) {
    // Numbers keep 14 significant digits: 99999999999999 has just 14 and stays whole, 1e14 has 15
    // and gets an exponent, and 0.1 + 0.2 rounds to 0.3.
    const std::pair<Value, std::string_view> cases[] = {
        {5, "5"},       {-0.0, "0"},     {4893000000, "4893000000"},         {0.1 + 0.2, "0.3"},
        {-1.5, "-1.5"}, {1e14, "1e+14"}, {99999999999999, "99999999999999"}, {1.0 / 3, "0.33333333333333"},
        {true, "true"}, {"a", "a"},      {make<Table>(), "table"},
    };
    for (const auto& [value, text] : cases) EXPECT_EQ(toText(value), text);
}
