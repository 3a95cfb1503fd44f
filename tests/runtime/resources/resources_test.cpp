/*
 * Checks how long textures and sheets stay in memory and how a loader works through its list, all
 * on a clock that the tests move by hand. The fixture replaces two hooks: the download view only
 * notes that it was opened or closed, and a fetch is queued in fetches until a test runs it. So a
 * test decides when a missing file arrives, and can free a loader before that. Most tests then
 * compare what the cache counts with what is really loaded.
 */
#include "runtime/fixture.h"

#include "platform/graphics/sheets.h"
#include "runtime/resources/resources_cache.h"
#include "runtime/resources/resources_load.h"
#include "services/features.h"

using namespace quest;

namespace {

// Only the files put here exist at first. A path such as "icon/late.png" is left out on purpose,
// so that loading it has to go through fetch_resource.
struct ResourcesTest : RuntimeTest {
    ResourcesTest() {
        putImage("icon/a.png");
        putImage("icon/b.png");
        putImage("battle/field.png");
        putImage("no.dots.png");
        putImage("sheet/items.png");
        putFile("sheet/items.plist", "{item_1 = {0, 0, 2, 2}}");
        LoginController::getInstance().openDownLoadView = [this](bool open) { view.push_back(open); };
        PathTool::getInstance().fetch_resource = [this](const ResourceEntry& entry, auto callback) {
            // Copies of entry and callback go into the queue, because the closure runs long after
            // this call has returned. It puts the image in place before it calls back, so whoever
            // is told finds the file there.
            fetches.push_back([this, entry, callback] {
                putImage(entry.path);
                callback(entry);
            });
        };
    }

    void hold(const std::string& path) {
        theTextures().load(path);
        cache.increaseReferenceCount(path, ResourcesType::single);
    }
    /// How many seconds it takes until the texture is gone.
    int secondsLeft(const std::string& path) {
        // Moves the clock as it measures, so whatever else is waiting for its time gets older too.
        // The limit of 100 ends the loop for a texture that is still held; a result of 100 thus
        // means that it never went.
        int seconds = 0;
        while (theTextures().find(path) && seconds < 100) {
            theClock().run(1);
            ++seconds;
        }
        return seconds;
    }

    ResourcesCacheMgr& cache = ResourcesCacheMgr::getInstance();
    std::vector<bool> view;
    std::vector<std::function<void()>> fetches;
};

}

TEST_F(ResourcesTest, TexturesOutliveTheirLastUseForAWhile) {
    hold("icon/a.png");
    cache.increaseReferenceCount("icon/a.png", ResourcesType::single);
    // hold and the line before it made two holds, and this gives back one. The count is 1, so no
    // time starts to run.
    cache.decreaseReferenceCount("icon/a.png");
    theClock().run(20);
    EXPECT_TRUE(theTextures().find("icon/a.png")) << "somebody still holds it";

    cache.decreaseReferenceCount("icon/a.png");
    // One release more than there were holds. It must not leave a debt: the single increase below
    // has to count as a full hold again, which a count of -1 would turn into 0.
    cache.decreaseReferenceCount("icon/a.png");
    // Nine seconds are one short of the ten measured below. In that time nobody holds the texture,
    // but it is still in memory, which is why the two checks differ.
    theClock().run(9);
    EXPECT_FALSE(cache.checkResource("icon/a.png"));
    EXPECT_TRUE(cache.checkCacheResources("icon/a.png"));
    cache.increaseReferenceCount("icon/a.png", ResourcesType::single);
    theClock().run(20);
    EXPECT_TRUE(theTextures().find("icon/a.png")) << "it was taken up again in time";

    cache.decreaseReferenceCount("icon/a.png");
    EXPECT_EQ(secondsLeft("icon/a.png"), 10);
    EXPECT_FALSE(cache.checkCacheResources("icon/a.png"));

    hold("icon/b.png");
    // The delay of 3 is given with this release only. The later release names none and still gets
    // 3 seconds, not the usual 10.
    cache.decreaseReferenceCount("icon/b.png", 3);
    cache.increaseReferenceCount("icon/b.png", ResourcesType::single);
    cache.decreaseReferenceCount("icon/b.png");
    EXPECT_EQ(secondsLeft("icon/b.png"), 3) << "a delay stays with its file";
    hold("battle/field.png");
    // The 3 given here does not decide: this path keeps its texture for 60 seconds.
    cache.decreaseReferenceCount("battle/field.png", 3);
    EXPECT_EQ(secondsLeft("battle/field.png"), 60);
}

TEST_F(ResourcesTest, ASheetGoesWithItsFrames) {
    theSheets().load("sheet/items.plist");
    theSheets().frame("item_1");
    cache.increaseReferenceCount("sheet/items.png", ResourcesType::plist);
    cache.decreaseReferenceCount("sheet/items.png");
    EXPECT_EQ(secondsLeft("sheet/items.png"), 10);
    EXPECT_FALSE(theSheets().has("item_1"));
    // has only looks, while frame loads the sheet again when its frames are gone. The size 2 by 2
    // is that of item_1 in the fixture's plist.
    EXPECT_EQ(theSheets().frame("item_1").size(), (Size{2, 2})) << "it comes back for whoever still shows it";

    cache.increaseReferenceCount("sheet/items.png", ResourcesType::plist);
    // Drops the frames although the increase above was not given back. The cache still counts the
    // sheet as present, so only the call to frame brings it back.
    cache.cleanAllTexture();
    EXPECT_FALSE(theSheets().has("item_1"));
    EXPECT_TRUE(cache.checkCacheResources("sheet/items.png")) << "no loader will load it";
    EXPECT_EQ(theSheets().frame("item_1").size(), (Size{2, 2}));
}

TEST_F(ResourcesTest, TestBuildsRememberWhatWasLoaded) {
    cache.increaseReferenceCount("icon/a.png", ResourcesType::single);
    EXPECT_TRUE(cache.getLoadRes()->empty());
    cache.plat_form = "demo";
    cache.increaseReferenceCount("icon/a.png", ResourcesType::single);
    EXPECT_EQ(cache.getLoadRes()->get("icon/a.png"), "icon/a.png");
}

TEST_F(ResourcesTest, ALoaderBringsItsListInOrder) {
    const auto loader = make<ResourcesLoad>(true);
    int completed = 0;
    // An empty list does not call back, neither at once nor later: completed is still 0 after the
    // finishLoading below.
    loader->addAllList({}, [&] { ++completed; });
    EXPECT_EQ(completed, 0);

    loader->addAllList({{"icon/a.png"},
                        {"sheet/items.png", ResourcesType::plist},
                        {"no.dots.png", ResourcesType::plist},
                        {"icon/late.png", ResourcesType::single, 2},
                        {"icon/b.png"}},
                       [&] { ++completed; });
    finishLoading();
    EXPECT_EQ(completed, 0);
    EXPECT_TRUE(theSheets().has("item_1"));
    // This file is on disk, but it stands behind "icon/late.png" in the list and has to wait for
    // that fetch.
    EXPECT_FALSE(theTextures().find("icon/b.png"));
    ASSERT_EQ(fetches.size(), 1u) << "the wrong sheet path is neither fetched nor waited for";
    EXPECT_EQ(view, std::vector{true});

    fetches.front()();
    finishLoading();
    EXPECT_EQ(completed, 1);
    EXPECT_EQ(view, (std::vector{true, false}));
    EXPECT_TRUE(cache.checkResource("icon/late.png"));

    // All in memory: done within the call.
    const auto second = make<ResourcesLoad>(true);
    second->addAllList({{"icon/a.png"}, {"icon/b.png"}}, [&] { ++completed; });
    EXPECT_EQ(completed, 2);
    EXPECT_EQ(view.size(), 2u);

    // Gives back the holds of the first loader alone. The second still holds "icon/a.png", whereas
    // "icon/late.png" had no other holder.
    loader->DeleteMe();
    EXPECT_TRUE(cache.checkResource("icon/a.png"));
    EXPECT_FALSE(cache.checkResource("icon/late.png"));
    second->DeleteMe();
    EXPECT_FALSE(cache.checkResource("icon/a.png"));
}

TEST_F(ResourcesTest, ABrokenSheetHoldsNothingUp) {
    putFile("sheet/items.plist", "{item_1 = {0, 0,");
    const auto loader = make<ResourcesLoad>();
    bool completed = false;
    loader->addAllList({{"sheet/items.png", ResourcesType::plist}, {"icon/a.png"}},
                       [&] { completed = true; });
    finishLoading();
    EXPECT_TRUE(completed);
    ASSERT_FALSE(log.empty());
    EXPECT_TRUE(log.front().starts_with("sheet/items.plist, line 1")) << "but somebody is told";
}

TEST_F(ResourcesTest, ASheetWithoutAPathHoldsNothingUp) {
    PathTool::getInstance().fetch_resource = nullptr;
    bool completed = false;
    // No handle to the loader is kept beyond this statement, yet the list must still come to its
    // end and call back.
    make<ResourcesLoad>()->addAllList({{"", ResourcesType::plist}, {"icon/a.png"}},
                                      [&] { completed = true; });
    finishLoading();
    EXPECT_TRUE(completed);
}

TEST_F(ResourcesTest, AFreedLoaderFetchesNoMoreOfItsSheet) {
    const auto loader = make<ResourcesLoad>(true);
    loader->addDownloadList("sheet/late.png", ResourcesType::plist, nullptr);
    loader->DeleteMe();
    // The queue is emptied before the fetch runs, so that anything found in it afterwards was
    // asked for by the callback. A sheet needs a second file, and a freed loader must not ask for
    // it.
    std::exchange(fetches, {}).front()();
    EXPECT_TRUE(fetches.empty());
    EXPECT_EQ(view, (std::vector{true, false}));
}

TEST_F(ResourcesTest, AFreedLoaderHoldsNothingThatComesLate) {
    auto loader = make<ResourcesLoad>(true);
    bool completed = false;
    loader->addAllList({{"icon/a.png"}, {"icon/b.png"}}, [&] { completed = true; });
    loader->DeleteMe();
    loader = nullptr;
    finishLoading();
    EXPECT_FALSE(completed);
    EXPECT_FALSE(cache.checkResource("icon/a.png"));
    // The first texture still arrives after the loader is gone. As nobody holds it, its ten
    // seconds run at once instead of it staying for good; the second file of the list is never
    // loaded.
    EXPECT_EQ(secondsLeft("icon/a.png"), 10);
    EXPECT_FALSE(theTextures().find("icon/b.png"));

    loader = make<ResourcesLoad>(true);
    loader->addDownloadList("icon/late.png", ResourcesType::single, nullptr);
    // The fetch has not run at this point, so it is DeleteMe itself that closes the view.
    loader->DeleteMe();
    EXPECT_EQ(view, (std::vector{true, false})) << "nobody else would take the download view away";
}

TEST_F(ResourcesTest, TheCallbackMayFreeTheLoader) {
    auto loader = make<ResourcesLoad>();
    loader->addAllList({{"icon/a.png"}}, [&] {
        // Drops the last handle while the loader is still calling this function, so the loader may
        // not rely on its own members once the callback has returned.
        loader->DeleteMe();
        loader = nullptr;
    });
    finishLoading();
    EXPECT_FALSE(loader);
}
