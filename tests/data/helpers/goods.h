#pragma once

#include "data/fixture.h"

#include <map>

namespace quest::test {

constexpr int DIAMONDS = 3;
/// VIP experience comes at the same rate.
constexpr int DIAMONDS_PER_YUAN = 10;
/// A hero's shards have the id of its card plus this.
constexpr int CARD_TO_SHARDS = 500;

constexpr int ITEM_FILES = 10;
/// The records of one item file, counted from 1, by their ids.
Value itemFile(int number);
std::string itemName(const Value& id);

/// What a product costs, in yuan. Raises an error where there is no such product.
double priceOf(const Value& charge_id);
/// What a row of published odds shows, as a number.
double chanceOf(const Value& row);

/// How many of an item a list of {item, count} holds.
double countOf(const Value& item, const Value& list);

/// Counts by item id.
using Goods = std::map<int64_t, double>;

Goods goodsOf(const Value& list);
/// The lists that all rows have in a field, taken together.
Goods goodsOf(const Rows& rows, const Value& field);
void add(Goods& goods, const Value& list);

/// Each item of `part` stands in `whole` with the same count.
void expectPartOf(const Value& part, const Goods& whole);
/// Each item of `poorer` stands in `richer` with a higher count.
void expectLess(const Value& poorer, const Value& richer);

}
