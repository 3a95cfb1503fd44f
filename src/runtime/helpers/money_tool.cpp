/*
 * Turns amounts and prices into the text that players read. Amounts pass through thresholds that
 * choose between plain digits, 萬 and 億, and are floored before a unit is put on them. Prices go
 * through one table of cases, which yields a number and a format; one caller uses both, another
 * the number alone. The functions keep no state, but prices depend on the build's edition and the
 * price check on the device's channel.
 */
#include "runtime/helpers/money_tool.h"

#include "core/build_globals.h"
#include "core/format.h"
#include "core/strings.h"
#include "core/translation.h"
#include "runtime/device/device.h"
#include "value/allowance.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace quest {

namespace {

constexpr double WAN = 10'000;
constexpr double YI = 100'000'000;
/// Smaller amounts are written out.
constexpr double FIRST_SHORTENED = 100'000;

// Rounds to the nearest whole number, so callers that must not round up floor the amount first.
std::string digits(double amount) {
    char text[32];
    std::snprintf(text, sizeof text, "%.0f", amount);
    return text;
}

/// A price as it is shown: the unit, if any is translated, goes through the language table as a whole.
struct Price {
    double number;
    std::string_view format;
    bool is_translated = false;
};

// The first case that fits wins, and the order matters: "india" is tested before "k27wr", so that
// channel shows rupees in that edition. A channel without a case of its own, such as "p802", is
// settled by the edition. For example, 6 in "vor" is 6 * 30 / 7 = 25.7, shown as 25.
Price priceIn(std::string_view channel, double price) {
    const std::string edition = build().APP_ROUTE.value_or("");
    if (channel == "vor") return {std::floor(price * 30 / 7), "%s車票"};
    if (channel == "zu") return {price * 10, "Pellik %s"};
    // A price of 7 is an exception to the rate, which would give 50.
    if (channel == "tam") return {price == 7 ? 58 : std::floor(price * 50 / 7), "%sTM幣"};
    if (StringUtil::starts(channel, "korean")) return {price * 192, "%s韩元", true};
    if (edition == "india") return {std::ceil(price * 11.5), "%s INR"};
    if (channel == "en" || edition == "en" || channel == "k27wr") return {std::floor(price / 7), "$%s"};
    return {price, "%s元", true};
}

constexpr std::string_view USUAL_CHANNEL = "p802";

}

Value MoneyTool::GetMoneyString(double amount, bool separators) {
    // Negative amounts also end here, so they are written in full however large they are.
    if (amount < FIRST_SHORTENED) return getMoneyString2(amount, separators);
    const auto written = [&](double number) { return separators ? moneyFormat(number) : digits(number); };
    if (amount < YI) return formatText(TI18N("%s萬"), {written(std::floor(amount / WAN))});
    // Counting in whole tenths of 億 keeps the rounding downwards: 199,999,999 gives 19 tenths,
    // thus whole = 1 and tenth = 9, or 1.9億.
    const double tenths = std::floor(amount / (YI / 10));
    const double whole = std::floor(tenths / 10);
    const double tenth = tenths - whole * 10;
    if (tenth == 0) return formatText(TI18N("%s億"), {written(whole)});
    if (!separators) return formatText(TI18N("%s億"), {tenths / 10});
    // The decimal is put in by itself because moneyFormat writes whole numbers only: 12,345 tenths
    // become "1,234" and 5, or 1,234.5億.
    return formatText(TI18N("%s.%s億"), {written(whole), tenth});
}

std::string MoneyTool::moneyFormat(double amount) {
    std::string text = digits(std::abs(amount));
    // Working from the right keeps the places further left valid: 1234567 becomes 1234,567 and
    // then 1,234,567. The sign is added afterwards, since counting it as a digit would turn
    // -123456 into "-,123,456".
    for (size_t place = text.size(); place > 3;) text.insert(place -= 3, 1, ',');
    return amount < 0 ? "-" + text : text;
}

Value MoneyTool::getMoneyString2(double amount, bool separators) {
    return separators ? Value(moneyFormat(amount)) : Value(amount);
}

Value MoneyTool::GetMoneyWanString(double amount) {
    if (amount < FIRST_SHORTENED) return amount;
    // There is no step to 億 and no separator here: 250,000,000 gives 25000萬.
    return formatText(TI18N("%s萬"), {digits(std::floor(amount / WAN))});
}

std::string MoneyTool::GetChannelMoneyString(const std::optional<std::string>& channel, double price) {
    // Without a channel the usual one stands in, which leaves the choice to the edition.
    const auto [number, format, is_translated] = priceIn(channel.value_or(std::string(USUAL_CHANNEL)), price);
    return formatText(is_translated ? TI18N(format) : std::string(format), {number});
}

std::string MoneyTool::GetChannelMoneyString2(const std::optional<std::string>& channel, double price) {
    // This channel is charged in the base currency, whatever its text shows.
    const bool is_base = channel == "k27wr";
    return toText(priceIn(is_base || !channel ? USUAL_CHANNEL : std::string_view(*channel), price).number);
}

bool MoneyTool::isSupportPrice(double price) {
    constexpr std::array<std::string_view, 4> CHANNELS = {"vor", "p802", "tam", "zu"};
    // On the four channels listed every price but 1 passes; on others it must be 10 or more. A
    // price of 6 therefore passes on "vor" but not on a channel outside the list.
    return std::ranges::count(CHANNELS, device::getChannel()) ? price != 1 : price >= 10;
}

std::vector<std::string> MoneyTool::split(std::string_view text, std::string_view separator) {
    if (!separator.empty()) return Split(text, separator);
    // Spent before the pieces are built, because each byte becomes a whole std::string and the
    // result is many times larger than the text.
    Allowance::spend(text.size() * sizeof(std::string));
    std::vector<std::string> bytes;
    for (const char byte : text) bytes.emplace_back(1, byte);
    return bytes;
}

std::string MoneyTool::join(const std::vector<std::string>& pieces, std::string_view separator) {
    return Join(pieces, separator);
}

void publishMoneyTool(Names& names) {
    using Amount = std::optional<double>;
    /// An amount that is absent counts as none.
    const auto offer = [](Value (*write)(double, bool)) {
        return makeFunction([write](Amount amount, std::optional<bool> separators) {
            // An absent amount gives the number 0 and not a text, even with separators on.
            return amount ? write(*amount, separators.value_or(true)) : Value(0);
        });
    };
    const auto unsupported = make<Table>();
    // Keyed by the charge's number, so a lookup tells whether a charge is in the set.
    for (const int charge : {3, 302, 708, 709, 802, 1101, 1601, 1801}) unsupported->set(charge, 1);
    names.set("MoneyTool",
              Table::record({{"GetMoneyString", offer(MoneyTool::GetMoneyString)},
                             {"moneyFormat", makeFunction(MoneyTool::moneyFormat)},
                             {"getMoneyString2", offer(MoneyTool::getMoneyString2)},
                             {"GetMoneyWanString", makeFunction([](Amount amount) {
                                  return MoneyTool::GetMoneyWanString(amount.value_or(0));
                              })},
                             {"GetChannelMoneyString", makeFunction(MoneyTool::GetChannelMoneyString)},
                             {"GetChannelMoneyString2", makeFunction(MoneyTool::GetChannelMoneyString2)},
                             {"isSupportPrice", makeFunction(MoneyTool::isSupportPrice)},
                             {"split", makeFunction(MoneyTool::split)},
                             {"join", makeFunction(MoneyTool::join)},
                             {"UnSupportId", unsupported}}));
}

}
