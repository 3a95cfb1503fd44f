/*
 * Checks rows that divide a range into bands, for gaps and overlaps and for rewards that fall from
 * band to band.
 */
#include "data/helpers/bands.h"

#include "data/helpers/goods.h"

namespace quest::test {

void expectGapless(const Rows& bands, const Banding& banding) {
    ASSERT_FALSE(bands.empty());
    int64_t next = banding.first;
    for (const Value& band : bands) {
        const Value end = band[banding.to];
        EXPECT_EQ(band[banding.from], next);
        ASSERT_TRUE(end.isNumber()) << "the band from " << next << " has no end";
        EXPECT_GE(end.integer(), next);
        // After a band from 4 to 10 the next has to begin at 11, or at 10 where ends are shared.
        next = end.integer() + (banding.shares_ends ? 0 : 1);
    }
    if (banding.last) {
        EXPECT_EQ(bands.back()[banding.to], *banding.last);
    }
}

void expectEachPaysLess(const Rows& bands, const char* reward, Prizes prizes) {
    for (size_t index = 1; index < bands.size(); ++index)
        for (const auto& [item, count] : goodsOf(bands[index][reward])) {
            const double above = countOf(item, bands[index - 1][reward]);
            // Skips items that the band above has once or not at all, since such prizes may be
            // swapped.
            if (prizes == Prizes::CHANGE && above <= 1) continue;
            EXPECT_LT(count, above) << "of item " << item << " in band " << index + 1;
        }
}

}
