/*
 * Checks Table by making the same changes to it and to a plain list of pairs, then comparing the
 * two in size, length, order and values. The random tests use generators with fixed seeds, so a
 * failing round comes back the same on the next run. Further tests cover changes made during a
 * walk, keys that are refused, and copies of tables that are shared, very deep or hold themselves.
 */
#include "value/error.h"
#include "value/sharing.h"

#include <gtest/gtest.h>

#include <random>

#ifdef __SANITIZE_ADDRESS__
// AddressSanitizer's runtime supplies this count, so the declaration and the test that needs it
// exist only in builds with it.
extern "C" size_t __sanitizer_get_current_allocated_bytes();
#endif

using namespace quest;

namespace {

/// What a table promises, in its plainest form: pairs in the order in which their keys were written.
class Model {
public:
    std::vector<std::pair<Value, Value>> pairs;

    Value get(const Value& key) const {
        const auto found = find(key);
        return found == pairs.end() ? Value() : found->second;
    }
    void set(const Value& key, const Value& value) {
        // The search gives a const iterator, through which the value could not be overwritten.
        // Adding its distance from the start to begin() gives a writable one for the same place.
        const auto found = pairs.begin() + (find(key) - pairs.begin());
        // Writing nothing removes a pair, or does nothing for an unknown key, so no stored value
        // is ever nothing. An overwritten key keeps its place, while one that was removed and
        // written again goes to the end.
        if (found == pairs.end()) {
            if (!value.isNothing()) pairs.emplace_back(key, value);
        } else if (value.isNothing()) {
            pairs.erase(found);
        } else {
            found->second = value;
        }
    }
    // Counts up from key 1 to the first gap: keys 1, 2 and 4 give 2.
    size_t length() const {
        size_t length = 0;
        while (!get(Value(length + 1)).isNothing()) ++length;
        return length;
    }

private:
    std::vector<std::pair<Value, Value>>::const_iterator find(const Value& key) const {
        return std::ranges::find_if(pairs, [&](const auto& pair) { return pair.first == key; });
    }
};

// A failed ASSERT leaves only this function, so callers wrap it in ASSERT_NO_FATAL_FAILURE to stop
// as well.
void expectSame(const Table& table, const Model& model) {
    ASSERT_EQ(table.size(), model.pairs.size());
    ASSERT_EQ(table.length(), model.length());
    auto expected = model.pairs.begin();
    for (auto [key, value] : table) {
        ASSERT_NE(expected, model.pairs.end());
        ASSERT_EQ(key, expected->first);
        ASSERT_EQ(value, expected->second);
        ASSERT_EQ(table.get(key), value);
        ++expected;
    }
    ASSERT_EQ(expected, model.pairs.end());
}

// Keys are drawn from a small range so that they meet again. A quarter are texts, a quarter are
// halves and the rest whole numbers; halving 6 gives 3.0, a whole number that comes from a double.
// The range must be above zero.
Value randomKey(std::mt19937& random, int range) {
    const int number = static_cast<int>(random() % range);
    switch (random() % 4) {
    case 0:
        return "key " + std::to_string(number);
    case 1:
        return number / 2.0;
    default:
        return number;
    }
}

}

TEST(Table, BehavesAsItsModelUnderRandomChanges) {
    std::mt19937 random(7);
    for (int round = 0; round < 400; ++round) {
        // A range of 12 makes most changes hit keys already in use, while every third round takes
        // 200 to let the table grow.
        const int range = round % 3 == 0 ? 200 : 12;
        Model model;
        // Two tables that start with the same keys must not see each other's changes.
        SharedKeys shared;
        std::vector<Value> keys, values, same_values;
        for (size_t count = random() % 12; count > 0; --count) {
            // About half the keys continue a list: the third key is then 3. A random key may
            // already have taken that number, in which case the later value wins in the model.
            keys.push_back(random() % 2 ? randomKey(random, range) : Value(keys.size() + 1));
            values.push_back(random() % 100);
            model.set(keys.back(), values.back());
        }
        // Taken before the first change, because the twin must still look like this when the round
        // ends.
        const Model untouched = model;
        same_values = values;
        const Ref<Table> table = shared.table(keys, values);
        const Ref<Table> twin = shared.table(keys, same_values);

        for (int change = 0; change < 150; ++change) {
            // A third of the changes aim at the end of the list. With a length of 3 the key is 3
            // or 4, so the list shrinks when 3 is removed and grows when 4 is written.
            const Value key = random() % 3 ? randomKey(random, range) : Value(model.length() + random() % 2);
            const Value value = random() % 3 ? Value(random() % 100) : Value();
            table->set(key, value);
            model.set(key, value);
            ASSERT_EQ(table->get(key), value);
            // The full comparison is slow, so it runs on every tenth change; the one after the
            // loop covers the last nine.
            if (change % 10) continue;
            ASSERT_NO_FATAL_FAILURE(expectSame(*table, model)) << "round " << round;
        }
        ASSERT_NO_FATAL_FAILURE(expectSame(*table, model)) << "round " << round;
        ASSERT_NO_FATAL_FAILURE(expectSame(*twin, untouched)) << "round " << round;
        table->clear();
        ASSERT_NO_FATAL_FAILURE(expectSame(*table, {}));
    }
}

TEST(Table, MayChangeWhileItIsWalked) {
    std::mt19937 random(3);
    for (int round = 0; round < 300; ++round) {
        const auto table = make<Table>();
        Model model;
        for (int key = 1; key <= 20; ++key) {
            // Odd rounds walk a list from 1 to 20, even rounds a mix of keys in which some may
            // repeat.
            const Value written = round % 2 ? Value(key) : randomKey(random, 40);
            table->set(written, key);
            model.set(written, key);
        }
        const Model start = model;
        std::vector<Value> met, removed;
        for (auto [key, value] : *table) {
            // The walk must give the value as it is now, including one overwritten since the walk
            // began.
            EXPECT_EQ(value, model.get(key));
            met.push_back(key);
            for (size_t changes = random() % 30; changes > 0; --changes) {
                const Value other = randomKey(random, 40);
                const Value changed = random() % 2 ? Value(100) : Value();
                table->set(other, changed);
                model.set(other, changed);
                // Also notes keys that were not there or are written again later, so being in this
                // list allows a key to be missed but does not demand it.
                if (changed.isNothing()) removed.push_back(other);
            }
        }
        // In order, nothing twice, nothing that was not there, and all that stayed.
        size_t place = 0;
        for (const auto& [key, value] : start.pairs) {
            // Moves through both lists together. If the start was 1, 2, 3 and the walk met 1, 3,
            // then 2 must be among the removed. A key met twice, out of order or newly added would
            // hold the place back, and it would end short of the number met.
            if (place < met.size() && met[place] == key)
                ++place;
            else
                EXPECT_NE(std::ranges::find(removed, key), removed.end());
        }
        EXPECT_EQ(place, met.size());
        ASSERT_NO_FATAL_FAILURE(expectSame(*table, model));
    }
}

#ifdef __SANITIZE_ADDRESS__
TEST(Table, StaysSmallWhileKeysComeAndGo) {
    Table table;
    const auto churn = [&] {
        for (int key = 0; key < 10000; ++key) {
            table.set(key + 0.5, true);
            // Removes the key written ten steps before: at 10 this is 0.5. So the first churn
            // never holds more than eleven keys, though it writes 10000.
            table.set(key - 9.5, Value());
        }
    };
    // The first run brings the table to its working size, and only growth beyond that counts
    // against the limit.
    churn();
    const size_t before = __sanitizer_get_current_allocated_bytes();
    churn();
    EXPECT_LT(__sanitizer_get_current_allocated_bytes(), before + 1000);
}
#endif

TEST(Table, RefusesNothingAsKey) {
    Table table;
    EXPECT_THROW(table.set(Value(), 1), Error);
    // Not-a-number does not equal even itself, so no later lookup could match such a key.
    EXPECT_THROW(table.set(Value(0.0 / 0.0), 1), Error);
    EXPECT_TRUE(table.get(Value()).isNothing());
}

// The inner table stands under two names and the outer one holds itself, so a copy that followed
// each reference anew would never end.
TEST(Table, CopiesDeeplyAlsoWhatHoldsItself) {
    const Value inner = Table::list({1, 2});
    const Value outer = Table::record({{"a", inner}, {"b", inner}});
    outer.table()->set("self", outer);
    const Value copy = deepCopy(outer);
    EXPECT_EQ(copy["self"], copy);
    EXPECT_EQ(copy["a"], copy["b"]);
    copy["a"].table()->set(1, 5);
    EXPECT_EQ(inner[Value(1)], Value(1));
    // Each of these tables holds a reference to itself, which has to be dropped before it can be
    // freed.
    outer.table()->clear();
    copy.table()->clear();
}

TEST(Table, CopiesAndFreesALongChain) {
    auto chain = make<Table>();
    // Every level holds the one before it twice. Copying each reference separately would double
    // the work 300000 times, and a call within a call for each level could use up the stack, both
    // in copying and in freeing.
    for (int depth = 0; depth < 300000; ++depth) chain = Table::list({chain, chain});
    EXPECT_EQ(deepCopy(chain).table()->length(), 2u);
    chain = nullptr;
}
