/*
 * Runs the download manager against a local web server, from the manifest to files in their final
 * place. offer() enters a file in the manifest and gives the server its page; downloadResAll()
 * starts the scan of the manifest, and run() lets transfers, workers and frames go on. Files are
 * then fetched by themselves, on request through checkResouces(), or for a loader. The last two
 * tests kill a process in the middle of its work and check that the next start copes with what it
 * left.
 */
#include "runtime/fixture.h"

#include "core/build_globals.h"
#include "core/events.h"
#include "platform/graphics/sheets.h"
#include "platform/graphics/texture.h"
#include "platform/system/downloads.h"
#include "runtime/resources/resources_load.h"
#include "runtime/resources/resources_load_mgr.h"
#include "services/event_ids.h"
#include "services/feature_functions.h"
#include "services/features.h"
#include "support/kill.h"
#include "support/web_server.h"

#include <csignal>
#include <unistd.h>

using namespace quest;
using test::WebServer;

namespace {

struct DownloadTest : RuntimeTest {
    DownloadTest() {
        build().IS_REQUIRE_RES_GY = build().GAME_INITED = build().AUTO_DOWN_RES = true;
        // The manager shares these two tables with the fixture, so what a test adds later is seen
        // by the next downloadResAll().
        build().ALL_DOWNLOAD_RES_FILE = Table::list({manifest, first});
        FeatureFunctions::getInstance().error_log_report = [this](std::string_view text) {
            reports.emplace_back(text);
        };
        MainuiController::getInstance().setFunctionTipsStatus = [this](int, bool shown) { complete = shown; };
    }

    /// A file of the manifest; the server answers with the page.
    void offer(const std::string& path, size_t size, WebServer::Page page) {
        if (!server) {
            server.emplace();
            build().CDN_RES_GY_URL = server->address("/res");
        }
        // The number of entries so far names the file on the server: the first offer is 0.bin, the
        // second 1.bin. Tests that replace a page later rely on this order.
        const std::string name = std::to_string(manifest->size()) + ".bin";
        // The size is what the manifest promises. It is independent of the page, so a test can
        // make the two disagree.
        manifest->set(path, Table::list({name, size, ResourcesLoadMgr::getDir(path)}));
        server->put("/res/" + name, std::move(page));
    }
    void offer(const std::string& path) { offer(path, 5, {"12345"}); }

    void run(double seconds = 1) {
        for (int frame = 0; frame < seconds * 60; ++frame) {
            // Transfers and workers are finished before the step, so that each frame finds their
            // results ready and the outcome does not depend on the speed of the machine.
            game.the<Downloads>().finish();
            theWorkers().finish();
            theClock().step();
        }
    }
    static bool isThere(const std::string& path) { return theFiles().exists(path); }
    static ResourcesLoadMgr& manager() { return ResourcesLoadMgr::getInstance(); }

    std::optional<WebServer> server; // runs from the first offer on
    Ref<Table> manifest = make<Table>(), first = make<Table>();
    std::vector<std::string> reports;
    bool complete = false;
};

}

TEST_F(DownloadTest, OnlyWholeFilesAppear) {
    offer("ui/whole.png");
    // The page announces 5 bytes and breaks off after 3, unlike the next one, which is complete
    // but shorter than the manifest says.
    offer("ui/broken_off.png", 5, {"123", 200, 5});
    offer("ui/short.png", 5, {"123"});
    offer("ui/long.png", 5, {"1234567"});
    offer("ui/error.png", 5, {"12345", 503});
    offer("ui/empty.png", 0, {""});
    // These three paths lead out of the folder or hold a line break. They are neither asked for
    // nor counted.
    offer("../outside.png");
    offer("ui/../../outside.png");
    offer("ui/two\n../names.png");
    // A file that is there is not fetched again, even though its 2 bytes differ from the 5 in the
    // manifest.
    putFile("ui/old.png", "12");
    offer("ui/old.png");
    manager().downloadResAll();
    run();

    EXPECT_TRUE(isThere("ui/whole.png"));
    for (const char* path :
         {"ui/broken_off.png", "ui/short.png", "ui/long.png", "ui/error.png", "ui/empty.png"}) {
        EXPECT_FALSE(isThere(path)) << path;
        // A failed transfer must not leave its file under the temporary name either.
        EXPECT_FALSE(isThere(path + std::string(ResourcesLoadMgr::tag))) << path;
    }
    EXPECT_EQ(server->asked().size(), 1 + 5 * 3u) << "each gets three tries";
    EXPECT_EQ(reports.size(), 1u);
    // The whole file and the old one count as done, 5 + 5 = 10. Left are the four failed files of
    // 5 bytes, 4 * 5 = 20; the empty one adds 0.
    EXPECT_EQ(manager().getCurNum(), 10);
    EXPECT_EQ(manager().getLeftNum(), 20);
    EXPECT_FALSE(complete);
}

TEST_F(DownloadTest, ASkeletonAppearsWithAllItsFiles) {
    offer("spine/H1/action.json");
    // The manifest promises 6 bytes but the page has 5, so this file fails and holds back the two
    // that did arrive.
    offer("spine/H1/action.atlas", 6, {"12345"});
    offer("spine/H1/action.png");
    int events = 0;
    GlobalEvent::getInstance().Bind(EventId::ON_SPINE_DOWNLOADED, [&](Args) { ++events; });
    manager().downloadResAll();
    run();
    EXPECT_FALSE(isThere("spine/H1/action.json"));
    EXPECT_FALSE(manager().checkDirFull("spine/H1/action.json"));

    // 1.bin is the atlas, the second offer. Once it arrives, the files already fetched appear with
    // it, and the event comes once for the whole skeleton.
    server->put("/res/1.bin", {"123456"});
    const int before = events;
    manager().checkResouces("spine/H1/action.atlas", true);
    run();
    for (const char* path : {"spine/H1/action.json", "spine/H1/action.atlas", "spine/H1/action.png"})
        EXPECT_TRUE(isThere(path)) << path;
    EXPECT_TRUE(manager().checkDirFull("spine/H1/action.json"));
    EXPECT_EQ(events, before + 1);
    EXPECT_TRUE(complete);
}

TEST_F(DownloadTest, RequestsAreAnswered) {
    // Without the automatic download just the files in first and those asked for are fetched.
    build().AUTO_DOWN_RES = false;
    offer("ui/a.png");
    offer("ui/b.png", 5, {"123"});
    offer("ui/c.png");
    first->append("ui/c.png");
    std::string answers;
    const auto request = [&](const std::string& path) {
        // The path is passed along as data and comes back in the answer, followed by + for success
        // or - for failure.
        manager().checkResouces(
            path, true,
            [&](const Value& data, bool failed) { answers += toText(data) + (failed ? "- " : "+ "); }, path);
    };
    manager().downloadResAll();
    request("ui/a.png"); // before anything can be fetched
    request("ui/a.png");
    // A path outside the manifest is refused at once and reported, while the two requests for
    // a.png wait and are each answered.
    request("ui/unknown.png");
    EXPECT_EQ(answers, "ui/unknown.png- ");
    EXPECT_EQ(reports.size(), 1u);
    run();
    EXPECT_EQ(answers, "ui/unknown.png- ui/a.png+ ui/a.png+ ");
    EXPECT_TRUE(isThere("ui/c.png")) << "one of those to fetch first";

    answers.clear();
    request("ui/b.png");
    request("ui/a.png");
    run();
    // a.png is there already, so its answer overtakes that of b.png, which was asked for earlier
    // but has to fail first.
    EXPECT_EQ(answers, "ui/a.png+ ui/b.png- ");
}

TEST_F(DownloadTest, ALoaderGetsWhatTheDeviceLacks) {
    build().AUTO_DOWN_RES = false;
    const std::string image = Bitmap(4, 4).png();
    offer("icon/late.png", image.size(), {image});
    manager().downloadResAll();
    // Gives the manager time to scan the manifest before the loader asks for the picture.
    run(0.2);
    const auto loader = make<ResourcesLoad>();
    bool loaded = false;
    loader->addDownloadList("icon/late.png", ResourcesType::single, [&] { loaded = true; });
    run();
    EXPECT_TRUE(loaded);
    EXPECT_EQ(theTextures().load("icon/late.png").size(), (Size{4, 4}));
}

TEST_F(DownloadTest, ASheetComesWithItsListOfFrames) {
    build().AUTO_DOWN_RES = false;
    const std::string image = Bitmap(4, 4).png();
    for (const std::string name : {"both_missing", "list_missing"}) {
        const std::string list = "{" + name + " = {0, 0, 2, 2}}";
        offer("sheet/" + name + ".png", image.size(), {image});
        offer("sheet/" + name + ".plist", list.size(), {list});
    }
    // With the picture on the device just the list is missing, which must be noticed and fetched
    // as well.
    putImage("sheet/list_missing.png");
    manager().downloadResAll();
    bool has_frames = false;
    // The test keeps no reference to the loader, so the load has to last until its answer without
    // one.
    make<ResourcesLoad>()->addAllList(
        {{"sheet/both_missing.png", ResourcesType::plist}, {"sheet/list_missing.png", ResourcesType::plist}},
        [&] { has_frames = theSheets().has("both_missing") && theSheets().has("list_missing"); });
    run();
    EXPECT_TRUE(has_frames);
}

TEST_F(DownloadTest, ALoaderIsAnsweredWhateverComesOfASkeleton) {
    build().AUTO_DOWN_RES = false;
    for (const char* path : {"spine/s/a.png", "spine/s/a.json", "resource/spinebg/a.png",
                             "spine/broken/a.png", "spine/later/a.png", "spine/later/a.json"})
        offer(path);
    offer("spine/broken/a.json", 5, {"123"});
    int views = 0;
    // Adds one for each opening of the view and takes one off for each closing, so 0 means that no
    // view is left open.
    LoginController::getInstance().openDownLoadView = [&](bool open) { views += open ? 1 : -1; };
    // Loads one file with a new loader, expects exactly one answer whether it succeeds or not, and
    // tells whether the file is there afterwards.
    const auto load = [&](const std::string& path) {
        int answers = 0;
        const auto loader = make<ResourcesLoad>(true);
        loader->addAllList({{path}}, [&] { ++answers; });
        run(0.5);
        EXPECT_EQ(answers, 1) << path;
        EXPECT_EQ(views, 0) << path;
        loader->DeleteMe();
        theClock().run(15); // until the cache has forgotten it
        return isThere(path);
    };
    manager().downloadResAll();
    EXPECT_TRUE(load("spine/s/a.png"));
    EXPECT_TRUE(load("resource/spinebg/a.png"));
    EXPECT_FALSE(load("spine/broken/a.png")) << "another file of the skeleton fails";
    EXPECT_FALSE(load("spine/broken/a.png")) << "and fails again";
    // 6.bin is the json of the broken skeleton, the seventh offer. After two failures a sound page
    // must still be accepted.
    server->put("/res/6.bin", {"12345"});
    EXPECT_TRUE(load("spine/broken/a.png"));
    EXPECT_FALSE(load("spine/s/unknown.png"));

    build().MAKELIFEBETTER = true;
    // Plays the arrival of a transfer by hand: the file lies under its temporary name and the
    // manager is told about it.
    putFile("spine/later/a.png" + std::string(ResourcesLoadMgr::tag), "12345");
    manager().onResourcesDownLoaded(FetchedFiles::inTransit("spine/later/a.png"));
    EXPECT_FALSE(load("spine/later/a.png")) << "it has arrived, but the other file may not be fetched";
}

TEST_F(DownloadTest, ARequestedSkeletonIsFetchedWholeHoweverMuchIsOnItsWay) {
    build().AUTO_DOWN_RES = false;
    for (const char* path : {"spine/H1/a.json", "spine/H1/a.atlas", "spine/H1/a.png"}) offer(path);
    manager().downloadResAll();
    run(0.2);
    // Claims four transfers under way. A request for one file must still bring the other two of
    // the skeleton.
    manager().download_pro_num = 4;
    manager().checkResouces("spine/H1/a.json", true);
    run();
    EXPECT_TRUE(manager().checkDirFull("spine/H1/a.json"));
}

TEST_F(DownloadTest, WhatIsThereAlreadyIsSkippedAndCountedOnce) {
    build().AUTO_DOWN_RES = false;
    for (const char* path : {"ui/a.png", "ui/there.png", "ui/there_too.png", "ui/b.png"}) {
        offer(path);
        // Each path is now in both tables, but must be counted once.
        first->append(path);
    }
    putFile("ui/there.png", "12345");
    putFile("ui/there_too.png", "12345");
    manager().downloadResAll();
    run();
    EXPECT_TRUE(isThere("ui/b.png"));

    manager().addDownloadList("ui");
    // Adding the folder again doubles nothing: the list keeps the two files that were missing, and
    // the sum stays 4 * 5 = 20.
    EXPECT_EQ(manager().download_list["ui"].size(), 2u);
    EXPECT_EQ(manager().getSumNum(), 20);
}

TEST_F(DownloadTest, AFileThatALaterManifestAddsArrives) {
    build().AUTO_DOWN_RES = false;
    offer("ui/a.png");
    manager().downloadResAll();
    run(0.2);
    offer("ui/b.png");
    // The second scan must take in b.png without counting a.png again: the sum is 5 + 5 = 10, not
    // 15. Just b.png is asked for, so 5 are done and the server sees one request.
    manager().downloadResAll();
    run(0.2);
    std::vector<bool> failures;
    manager().checkResouces("ui/b.png", true, [&](const Value&, bool failed) { failures.push_back(failed); });
    run();
    EXPECT_EQ(failures, std::vector{false});
    EXPECT_EQ(server->asked().size(), 1u);
    EXPECT_EQ(manager().getSumNum(), 10);
    EXPECT_EQ(manager().getCurNum(), 5);
}

TEST_F(DownloadTest, TheManifestIsScannedOverManyFrames) {
    // With 101 files the scan is still going after two frames and over after four. Until then
    // getLeftNum() gives 100000 in place of a real figure; afterwards the sum is 101 * 5 = 505.
    for (int file = 0; file < 101; ++file) offer("ui/" + std::to_string(file));
    manager().downloadResAll();
    theClock().step();
    theClock().step();
    EXPECT_TRUE(manager().in_calc);
    EXPECT_EQ(manager().getLeftNum(), 100000);
    theClock().step();
    theClock().step();
    EXPECT_FALSE(manager().in_calc);
    EXPECT_EQ(manager().getSumNum(), 505);
}

TEST_F(DownloadTest, WhatAKilledTransferLeftIsFetchedAnew) {
    const std::string unfinished = FetchedFiles::inTransit("ui/a.png");
    // The transfer below writes to the path directly, without the manager, so the folder has to
    // exist first.
    ResourcesLoadMgr::mkdir(FetchedFiles::inPlace("ui"));
    // The limit of 50000 lies halfway through the page of 100000 bytes, so that what stays behind
    // is an incomplete file.
    EXPECT_TRUE(test::killedWhileWriting(50000, [&] {
        WebServer server;
        server.put("/a.png", {std::string(100000, 'x')});
        Downloads downloads;
        downloads.download(server.address("/a.png"), unfinished, [](int, const std::string&) {});
        downloads.finish();
    }));
    EXPECT_GT(theFiles().size(unfinished + ".new"), 0u);
    putFile("ui/a.png" + std::string(ResourcesLoadMgr::tag), "of a still earlier run");

    // The new page consists of y and the old one of x, so a transfer that continued the remains
    // would show in the content.
    offer("ui/a.png", 100000, {std::string(100000, 'y')});
    manager().downloadResAll();
    run();
    EXPECT_EQ(theFiles().read("ui/a.png"), std::string(100000, 'y'));
}

TEST_F(DownloadTest, ASkeletonIsWholeAfterAKillInTheMiddle) {
    std::vector<std::string> paths;
    // As many as 500 files make it likely that the kill strikes while some are moved and others
    // are not.
    for (int file = 0; file < 500; ++file) {
        paths.push_back("spine/H1/" + std::to_string(file));
        putFile(paths.back() + std::string(ResourcesLoadMgr::tag), "1");
    }
    EXPECT_TRUE(test::killedDuring([&] {
        std::thread([&] {
            // Waits without sleeping for the first file to reach its final place, so that the kill
            // follows as early as possible. SIGKILL cannot be caught, so the process gets no
            // chance to tidy up.
            while (access(FetchedFiles::inPlace(paths.front()).c_str(), F_OK) != 0) {
            }
            kill(getpid(), SIGKILL);
        }).detach();
        FetchedFiles::putInPlace(paths);
        pause(); // in case the renames were faster
    }));

    manager(); // the next start
    // Nothing but getting the manager has happened since the kill, so that alone must complete the
    // moves that were cut short.
    for (const std::string& path : paths) EXPECT_TRUE(isThere(path)) << path;
}
