#pragma once

#include "core/game.h"

namespace quest {

/// Amounts of currency and prices as players read them.
struct MoneyTool {
    // Amounts are whole numbers. Large ones are never rounded up: a little less than 2億 shows as 1.9億.

    /// From 100,000 on in 萬, from a hundred million on in 億, with one decimal. Without separators, a
    /// smaller amount stays a number.
    static Value GetMoneyString(double amount, bool separators = true);
    /// "1,234,567".
    static std::string moneyFormat(double amount);
    static Value getMoneyString2(double amount, bool separators = true);
    static Value GetMoneyWanString(double amount);

    // The price of a product, whose base price is given, where it is sold: in the channel, or else in the
    // edition.

    static std::string GetChannelMoneyString(const std::optional<std::string>& channel, double price);
    /// The number alone.
    static std::string GetChannelMoneyString2(const std::optional<std::string>& channel, double price);
    /// Whether the channel of this app can charge it.
    static bool isSupportPrice(double price);

    // With an empty separator, a text falls into its bytes.
    static std::vector<std::string> split(std::string_view text, std::string_view separator);
    static std::string join(const std::vector<std::string>& pieces, std::string_view separator);
};

void publishMoneyTool(Names& names);

}
