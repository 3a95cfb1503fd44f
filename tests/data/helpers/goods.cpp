/*
 * Looks up items and products and adds up lists of {item, count}. goodsOf and add gather lists
 * into a map by item id, which the two expectations then go through item by item.
 */
#include "data/helpers/goods.h"

namespace quest::test {

Value itemFile(int number) {
    return table("ItemData" + toText(number) + ".data_unit");
}

std::string itemName(const Value& id) {
    return toText(data_get_data(id)["name"]);
}

double priceOf(const Value& charge_id) {
    const Value price = table("ChargeData.data_charge_data")[charge_id]["val"];
    if (!price.isNumber()) error("there is no product " + toText(charge_id));
    return price.number();
}

double chanceOf(const Value& row) {
    return std::stod(toText(row["probability"]));
}

double countOf(const Value& item, const Value& list) {
    double count = 0;
    // An item may stand in several pairs, and their counts are added. One that is missing gives 0.
    for (const Value& pair : rows(list))
        if (pair[1] == item) count += pair[2].number();
    return count;
}

Goods goodsOf(const Value& list) {
    Goods goods;
    add(goods, list);
    return goods;
}

Goods goodsOf(const Rows& rows, const Value& field) {
    Goods goods;
    for (const Value& row : rows) add(goods, row[field]);
    return goods;
}

void add(Goods& goods, const Value& list) {
    for (const Value& pair : rows(list)) goods[pair[1].integer()] += pair[2].number();
}

void expectPartOf(const Value& part, const Goods& whole) {
    // Counts are summed before they are compared, so an item split over two pairs of the part has
    // to match the total in the whole.
    for (const auto& [item, count] : goodsOf(part))
        EXPECT_EQ(whole.contains(item) ? whole.at(item) : 0, count) << "of item " << item;
}

void expectLess(const Value& poorer, const Value& richer) {
    // An item that the richer list lacks counts as 0 there and so fails.
    for (const auto& [item, count] : goodsOf(poorer))
        EXPECT_LT(count, countOf(item, richer)) << "of item " << item;
}

}
