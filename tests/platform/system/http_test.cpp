/*
 * Runs requests, downloads and background work against a local web server and checks when and how
 * their results come back. Work is done by the workers, but callbacks wait for the next step of
 * the clock, so the helpers first finish the work and then step once. Answers that are cut short,
 * too long, padded or failed have to end in a callback too, and a failed download must leave the
 * old file alone.
 */
#include "platform/system/downloads.h"
#include "platform/system/files.h"
#include "platform/system/http.h"
#include "support/web_server.h"

#include <filesystem>
#include <gtest/gtest.h>

using namespace quest;
using test::WebServer;

namespace {

// Adds whole copies until the size is reached, so the result may be longer than asked: 1024 bytes
// of text for 10000 give ten copies, 10240 bytes. The text must not be empty, or the loop would
// never end.
std::string repeated(const std::string& text, size_t bytes) {
    std::string all;
    while (all.size() < bytes) all += text;
    return all;
}

/// Answers that say "ok" in the end, each with so many bytes that are no part of that. A redirect leads to
/// "/ok".
std::map<std::string, std::string> paddedAnswers(size_t bytes) {
    const std::string chunked = "Transfer-Encoding: chunked\r\n\r\n",
                      success = "HTTP/1.1 200 OK\r\n" + chunked;
    // 0x400 bytes, the same length that the chunks of the redirect announce as "400" in
    // hexadecimal.
    const std::string filler(0x400, 'x');
    // The padding sits in a different place each time: the body of the redirect, the extension of
    // a chunk's size, the trailer after the last chunk, and interim answers before the real one. A
    // limit on the body alone would miss the last three.
    return {
        {"/redirect", "HTTP/1.1 302 Found\r\nLocation: /ok\r\n" + chunked +
                          repeated("400\r\n" + filler + "\r\n", bytes) + "0\r\n\r\n"},
        {"/mark", success + "2;" + repeated(filler, bytes) + "\r\nok\r\n0\r\n\r\n"},
        {"/trailer", success + "2\r\nok\r\n0\r\n" + repeated("More: " + filler + "\r\n", bytes) + "\r\n"},
        {"/wait", repeated("HTTP/1.1 100 Continue\r\nMore: " + filler + "\r\n\r\n", bytes) + success +
                      "2\r\nok\r\n0\r\n\r\n"},
    };
}

struct HttpTest : testing::Test {
    Game game;
    WebServer server;

    // The callback writes to a local variable, so the clock has to step before this returns.
    HttpAnswer get(const std::string& address) {
        std::optional<HttpAnswer> answer;
        httpGet(address, [&](const HttpAnswer& got) { answer = got; });
        theWorkers().finish();
        EXPECT_FALSE(answer) << "an answer came between frames";
        theClock().step();
        return answer.value_or(HttpAnswer{.problem = "never called back"});
    }
};

struct DownloadTest : HttpTest {
    Downloads downloads;
    std::string file = theFiles().writablePath() + "piece";

    // Starts from 12345, so a callback that never came can't be mistaken for a status. The 300000
    // is an upper limit and no exact size: two bytes pass, 300001 fail.
    int fetch(const std::string& address) {
        int result = 12345;
        downloads.download(
            address, file,
            [&](int status, const std::string& destination) {
                EXPECT_EQ(destination, file);
                result = status;
            },
            300000);
        downloads.finish();
        theClock().step();
        return result;
    }
};

}

TEST_F(HttpTest, AnswersAtTheStartOfAFrameWhateverComesOfIt) {
    server.put("/version.txt", {"130"});
    // Announces three bytes and sends two.
    server.put("/short.txt", {"13", 200, 3});
    server.put("/broken.txt", {"oops", 500});

    EXPECT_EQ(get(server.address("/version.txt?ts=1")).body, "130");
    // The server finds its answer without the query, yet the query has been sent along.
    EXPECT_EQ(server.asked().front(), "/version.txt?ts=1");

    const HttpAnswer cut = get(server.address("/short.txt"));
    EXPECT_FALSE(cut.ok());
    // The two bytes that did arrive are not handed out as if they were the answer.
    EXPECT_EQ(cut.body, "");
    EXPECT_EQ(get(server.address("/broken.txt")).status, 500);
    EXPECT_EQ(get(server.address("/missing.txt")).status, 404);
    EXPECT_EQ(get("file:///etc/passwd").status, 0);
    EXPECT_NE(get("http://127.0.0.1:1/").problem, "");
}

TEST_F(DownloadTest, LeavesWhatWasThereUnlessAllArrived) {
    server.put("/whole", {std::string(300000, 'x')});
    // All 300000 bytes come, but one more was announced, so this counts as cut off.
    server.put("/short", {std::string(300000, 'x'), 200, 300001});
    server.put("/long", {std::string(300001, 'x')});
    server.put("/error", {std::string(300000, 'x'), 503});

    ASSERT_TRUE(writeFile(file, "before"));
    EXPECT_EQ(fetch(server.address("/short")), -1);
    EXPECT_EQ(fetch(server.address("/long")), -1);
    // An error of the server is passed on as its status, while broken transfers give -1.
    EXPECT_EQ(fetch(server.address("/error")), 503);
    EXPECT_EQ(fetch("http://127.0.0.1:1/"), -1);
    EXPECT_EQ(readFile(file), "before");
    // The one entry is the old file itself, so the failed attempts left no partial files behind.
    EXPECT_EQ(std::ranges::distance(std::filesystem::directory_iterator(theFiles().writablePath())), 1);
    EXPECT_EQ(fetch(server.address("/whole")), 0);
    EXPECT_EQ(theFiles().size(file), 300000);
}

TEST_F(DownloadTest, BoundsAlsoWhatComesAroundAnAnswer) {
    server.put("/ok", {"ok"});
    for (const auto& [path, answer] : paddedAnswers(10000)) {
        server.put(path, {.raw = answer});
        EXPECT_EQ(fetch(server.address(path)), 0) << path;
        EXPECT_EQ(readFile(file), "ok") << path;
    }
    // 4 << 20 is 4194304 bytes of padding around an answer of two, far above the limit of the
    // download.
    for (const auto& [path, answer] : paddedAnswers(4 << 20)) {
        server.put(path, {.raw = answer});
        EXPECT_EQ(fetch(server.address(path)), -1) << path;
    }

    // A plain request has a bound of its own and tells of it in words. This padding is 41943040
    // bytes.
    server.put("/redirect", {.raw = paddedAnswers(40 << 20)["/redirect"]});
    EXPECT_EQ(get(server.address("/redirect")).problem, "The answer is too long");
}

TEST_F(DownloadTest, FetchesAsManyFilesAtATimeAsItHasWorkers) {
    server.put("/piece", {"piece", 200, {}, 6});
    downloads.startThread(6);
    int arrived = 0;
    for (int number = 0; number < 6; ++number)
        downloads.download(server.address("/piece"), file + std::to_string(number),
                           [&](int status, const std::string&) {
                               EXPECT_EQ(status, 0);
                               ++arrived;
                           });
    // Stopping does not drop what was asked for: all six still arrive, and a later download works
    // as well.
    downloads.stopThread();
    downloads.finish();
    theClock().step();
    EXPECT_EQ(arrived, 6);

    server.put("/piece", {"again"});
    EXPECT_EQ(fetch(server.address("/piece")), 0);
}

TEST(Workers, HandOverResultsAndErrorsOneByOneBetweenFrames) {
    Game game;
    std::vector<std::string> seen;
    theClock().on_error = [&](const std::exception& failure) { seen.push_back(failure.what()); };
    // With a single worker the jobs run one after the other, which makes the order of the results
    // below certain.
    theWorkers().setCount(1);
    theWorkers().run([] { return 1; }, [&](int) { error("callback failed"); });
    // Work that throws never reaches its callback; the error goes to the clock's handler instead.
    theWorkers().run([]() -> int { throw std::runtime_error("work failed"); },
                     [&](int) { seen.push_back("never"); });
    theWorkers().run([] { return std::string("result"); },
                     [&](std::string result) {
                         seen.push_back(std::move(result));
                         theWorkers().run([] { return 2; }, [&](int) { seen.push_back("next frame"); });
                         // The new job is finished right here, but its callback still waits for
                         // the next step, so a callback can't keep a frame going by adding work.
                         theWorkers().finish();
                     });
    theWorkers().finish();
    EXPECT_TRUE(seen.empty());
    theClock().step();
    EXPECT_EQ(seen, (std::vector<std::string>{"callback failed", "work failed", "result"}));
    theClock().step();
    EXPECT_EQ(seen.back(), "next frame");
}
