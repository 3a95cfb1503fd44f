#include "value/error.h"

#include <gtest/gtest.h>

#include <functional>

using namespace quest;

namespace {

[[gnu::noinline]] void inner() { error("lost"); }
[[gnu::noinline]] void outer(const std::function<void()>& callback) {
    callback();
    asm volatile(""); // keeps the call from ending this one
}

}

TEST(Error, NamesTheCallsThatLedToIt) {
    try {
        outer(inner);
        FAIL();
    } catch (const Error& error) {
        EXPECT_STREQ(error.what(), "lost");
        const std::string trace = error.trace();
        EXPECT_TRUE(trace.starts_with("inner (tests/value/error_test.cpp:11)\n")) << trace;
        EXPECT_NE(trace.find("\nouter (tests/value/error_test.cpp:"), trace.npos) << trace;
    }
    EXPECT_NE(stackTrace().find("Error_NamesTheCallsThatLedToIt_Test::TestBody() (tests/value/error_test.cpp:"), std::string::npos);
}
