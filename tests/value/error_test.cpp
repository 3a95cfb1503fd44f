#include "value/error.h"

#include <gtest/gtest.h>

#include <functional>

using namespace quest;

namespace {

constexpr int INNER_LINE = __LINE__ + 2;
[[gnu::noinline]] void inner() {
    error("lost");
}

[[gnu::noinline]] void outer(const std::function<void()>& callback) {
    callback();
    asm volatile(""); // keeps the call from ending this one
}

std::string callIn(const char* function, int line) {
    return std::string(function) + " (tests/value/error_test.cpp:" + std::to_string(line) + ")\n";
}

}

TEST(Error, NamesTheCallsThatLedToIt) {
    try {
        outer(inner);
        FAIL();
    } catch (const Error& error) {
        EXPECT_STREQ(error.what(), "lost");
        const std::string calls = callIn("inner", INNER_LINE) + callIn("outer", INNER_LINE + 4);
        EXPECT_TRUE(error.trace().starts_with(calls)) << error.trace();
    }
    const std::string here = callIn("Error_NamesTheCallsThatLedToIt_Test::TestBody()", __LINE__ + 1);
    EXPECT_TRUE(stackTrace().starts_with(here)) << stackTrace();
}
