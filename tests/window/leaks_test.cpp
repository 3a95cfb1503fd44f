/*
 * Opens and closes thousands of windows of mixed kinds in random order, then compares the heap in
 * use with what it was before. A first, smaller batch lets whatever is kept for good settle, so
 * that the measured batch shows growth per window and not the cost of a first use. Afterwards the
 * cache, the window maps and the layers are asked whether anything stayed behind.
 */
#include "fixture.h"

#include "core/log.h"
#include "platform/scene/action.h"
#include "runtime/resources/resources_cache.h"
#include "window/dialogs/common_alert.h"
#include "window/dialogs/common_explain_window.h"

#include <malloc.h>
#include <random>

extern "C" size_t __sanitizer_get_current_allocated_bytes();

using namespace quest;

namespace {

size_t bytesInUse() {
#ifdef __SANITIZE_ADDRESS__
    // AddressSanitizer brings its own malloc, whose blocks mallinfo2 does not count.
    return __sanitizer_get_current_allocated_bytes();
#else
    return mallinfo2().uordblks;
#endif
}

/// Holds one of everything that a window can hold.
struct BusyView : BaseView {
    explicit BusyView(int win_type) {
        this->win_type = win_type;
        layout_name = "test/view";
        is_csb_action = true;
        res_list = {{"resource/test/big.png"}};
        register_event = [this] {
            addGlobalEvent("event", [this](Args) { setVisible(true); });
            onClicked(getChildByName("row"), [this](const ClickEvent&) { close(); });
            // Does not finish by itself, so it outlives the window unless closing removes it.
            root_wnd->runAction(act::repeatForever(act::delay(1)));
        };
    }
};

struct LeaksTest : WindowTest {
    LeaksTest() : WindowTest({72, 128}) { // small, since it is drawn all the time
        putFile("csb/test/view.csb",
                R"({{name = "row"}, animations = {ui_end = {events = {{0.1, "end_frame"}}}}})");
        putImage("resource/test/big.png");
        game.the<Log>().write = [](std::string_view) {};
    }

    Ref<BaseView> open() {
        // 0, 1 and 2 are special windows; the other 97 kinds are spread over four consecutive
        // types, as 3 gives Tips + 3 and 4 gives Tips + 0.
        const int kind = static_cast<int>(random() % 100);
        if (kind == 0)
            return CommonAlert::show({.message = "text", .cancel_label = "No", .options = {.timer = 3}});
        if (kind == 1) {
            const auto rules = make<CommonExplainWindow>([](bool) {});
            rules->open(Table::list({Table::record({{"title", "One"}, {"desc", "text"}})}));
            return rules;
        }
        const auto view = kind == 2 ? make<BaseView>() : make<BusyView>(WinType::Tips + kind % 4);
        if (kind == 2) view->tab_info_list = {{"One", 1}, {"Two", 2}};
        view->open();
        return view;
    }

    void openAndClose(int times) {
        std::vector<Ref<BaseView>> opened;
        while (times > 0 || !opened.empty()) {
            if (times > 0 && random() % 2) {
                opened.push_back(open());
                --times;
            } else if (!opened.empty()) {
                // Swapping with the last one lets pop_back() drop a random window, so they do not
                // close in the order of opening.
                std::swap(opened[random() % opened.size()], opened.back());
                opened.back()->close();
                opened.pop_back();
            }
            // About one round in eight passes a frame, so many windows close before they have been
            // drawn.
            if (random() % 8 == 0) theClock().step();
        }
        finishLoading();
        theClock().run(12); // what nobody holds any more is unloaded then
    }

    std::minstd_rand random;
};

}

TEST_F(LeaksTest, TenThousandWindowsLeaveNothingBehind) {
    openAndClose(500);
    const size_t before = bytesInUse();
    openAndClose(10'000);
    EXPECT_LT(bytesInUse(), before + 20'000) << "two bytes a window";
    EXPECT_FALSE(ResourcesCacheMgr::getInstance().checkResource("resource/test/big.png"));
    EXPECT_EQ(BaseView::winMap()->length() + BaseView::winTipsMap()->length(), 0u);
    for (int tag = ViewMgrTag::Scene_LAYER_TAG; tag <= ViewMgrTag::LOADING_TAG; ++tag)
        EXPECT_TRUE(ViewManager::getInstance().getLayerByTag(tag).children().empty());
}
