/*
 * Judges a single step along a curve and returns its fault as text. Values are first turned into
 * amounts for each item, so bare numbers and item lists take the same way. Claims about sums then
 * go to an exact comparison and the rest to a check for a rise, so only claims about curves should
 * be passed in.
 */
#include "data/proof/curves.h"

#include "data/fixture.h"

namespace quest::test {

namespace {

/// By what is counted; a bare number counts under the empty name.
using Amounts = std::map<std::string, double>;

Amounts amountsOf(const Value& value) {
    if (value.isNumber()) return {{"", value.number()}};
    Amounts amounts;
    for (const Value& pair : rows(value)) {
        if (!pair[2].isNumber()) error("a curve is made of numbers or of lists of {item, count}");
        // An item that is listed twice counts with its total.
        amounts[toText(pair[1])] += pair[2].number();
    }
    return amounts;
}

std::string describe(const Amounts& amounts) {
    std::string text;
    for (const auto& [item, count] : amounts)
        text += (text.empty() ? "" : ", ") + toText(count) + (item.empty() ? "" : " of " + item);
    return text;
}

/// Items that only one of the two has say nothing: a cost may change its currency.
std::string riseFault(const Amounts& before, const Amounts& now, bool may_stay) {
    // Equal amounts are a fault unless staying is allowed. After that, one shared item that
    // shrinks is enough to fail, whatever the others do.
    bool has_risen = before != now || may_stay;
    for (const auto& [item, count] : now)
        if (before.contains(item) && count < before.at(item)) has_risen = false;
    return has_risen ? "" : "goes from " + describe(before) + " to " + describe(now);
}

std::string sumFault(Amounts sum, const Amounts& addend, Amounts now) {
    for (const auto& [item, count] : addend) sum[item] += count;
    // An item with a count of 0 has to equal one that isn't listed, so zeros are dropped on both
    // sides.
    for (Amounts* amounts : {&sum, &now})
        std::erase_if(*amounts, [](auto& each) { return each.second == 0; });
    return sum == now ? "" : "the sum is " + describe(sum) + ", not " + describe(now);
}

}

std::string stepFault(const Claim& claim, const CurvePoint* before, const CurvePoint& point) {
    const Amounts now = amountsOf(point.value);
    // The row's own addend is part of its sum: after 10, an addend of 5 requires 15. The first row
    // has to equal its addend, so this comes before the return for a missing predecessor.
    if (claim.kind == Claim::SUMS)
        return sumFault(before ? amountsOf(before->value) : Amounts(), amountsOf(point.addend), now);
    if (!before) return {};
    // Here the previous row's addend counts: after 10 with an addend of 5, this row has to be 15
    // whatever its own addend is.
    if (claim.kind == Claim::SUMS_EARLIER)
        return sumFault(amountsOf(before->value), amountsOf(before->addend), now);
    return riseFault(amountsOf(before->value), now, claim.kind == Claim::NEVER_FALLS);
}

}
