#include "value/table.h"

#include <gtest/gtest.h>

namespace quest {
namespace {

TEST(TableTest, a_chain_of_a_million_tables_can_be_freed) {
    auto chain = make<Table>();
    for (int depth = 0; depth < 1'000'000; ++depth) chain = Table::list({chain});
    chain = nullptr;
}

}
}
