/*
 * Checks the call trace that an error carries and the error raised by following a handle whose
 * object is gone. The expected lines are worked out from __LINE__, so the distances between the
 * helpers matter.
 */
#include "value/class.h"
#include "value/error.h"

#include <gtest/gtest.h>

#include <functional>

using namespace quest;

namespace {

// Two lines down is the call of error. The call in outer stands four lines below that, so a line
// added between them breaks the test.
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

TEST(Error, IsRaisedByFollowingWhatIsGone) {
    auto object = make<Object>();
    const Handle<Object> handle = object;
    int calls = 0;
    // The first call drops the last owner, yet handle is still set and the answer is 1, not -1.
    // The second finds no object, skips the function and answers 0.
    const std::function<int()> callback = whileAlive(object.get(), [&] {
        object = nullptr;
        return handle ? ++calls : -1;
    });
    EXPECT_EQ(callback(), 1) << "the object stays while the callback runs";
    EXPECT_EQ(callback(), 0);
    EXPECT_THROW(handle->type(), Error);
    EXPECT_THROW(*object, Error);
}
