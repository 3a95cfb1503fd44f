/*
 * Covers the screen while resources are being fetched, with a turning wheel and a percentage that
 * is read again five times a second. The login controller's openDownLoadView leads here once
 * installDownloadView has run. Calls to open and close are counted in the DownloadView of the
 * current game: the first opening builds the screen, and it is removed when the count is back at
 * zero.
 */
#include "client/download_view.h"

#include "core/build_globals.h"
#include "core/translation.h"
#include "platform/scene/action.h"
#include "runtime/device/display.h"
#include "runtime/helpers/factories.h"
#include "runtime/resources/resources_load_mgr.h"
#include "runtime/view_manager.h"
#include "services/features.h"

namespace quest {

namespace {

struct DownloadView : Object {
    Handle<Node> root;
    int openings = 0; // several loaders may wait at once
};

constexpr Size BAR = {360, 24};

/// What is there of the content, in per cent, brought up to date while the view is open.
void showProgress(Node& panel) {
    const auto [track, bar] = createLoadingBar({.background = "bar_track",
                                                .bar = "bar_blue",
                                                .size = BAR,
                                                .parent = &panel,
                                                .y = -70,
                                                .from_sheet = true});
    const auto text = createLabel({.font_size = 20, .parent = &panel, .anchor = {0.5, 0.5}});
    text->setPosition({0, -104});
    // The closure is copied into an action of the panel and therefore holds handles to the bar and
    // label, which are the panel's own children.
    const auto update = [bar = Handle<ProgressBar>(bar), text = Handle<Label>(text)] {
        // The fraction is cut off, so 99.9 still shows as 99% and 100% appears only when it is
        // reached.
        const int percent = static_cast<int>(ResourcesLoadMgr::getInstance().getPercentage());
        bar->setPercent(percent);
        text->setText(TI18N("遊戲資源") + " " + std::to_string(percent) + "%");
    };
    // Called once directly, or bar and text would stay unset for the first 0.2 seconds.
    update();
    panel.runAction(act::repeatForever(act::sequence({act::delay(0.2), act::call(update)})));
}

Ref<Node> build() {
    const auto root = make<Layout>(display().size);
    root->setAnchor({0.5, 0.5});
    // The qualifier is needed: inside this namespace a plain build() would mean this very
    // function.
    root->setPosition({quest::build().SCREEN_WIDTH / 2, quest::build().SCREEN_HEIGHT / 2});
    root->setTouchEnabled(true); // nothing below can be tapped meanwhile
    showLayoutRect(root.get(), 160);

    const auto panel = make<Node>();
    panel->setPosition(display().center);
    root->addChild(panel);
    const auto wheel =
        createImage({.parent = panel.get(), .image = "resource/common/common_waiting.png", .x = 0, .y = 40});
    wheel->runAction(act::repeatForever(act::rotateBy(1, 360)));
    createLabel({.font_size = 26,
                 .x = 0,
                 .y = -30,
                 .text = TI18N("正在下載資源，請稍候…"),
                 .parent = panel.get(),
                 .anchor = {0.5, 0.5}});
    showProgress(*panel);
    return root;
}

void openDownLoadView(bool open) {
    DownloadView& view = Game::current().the<DownloadView>();
    // After two openings and one closing the count is 1 and the screen stays. A closing without an
    // opening leaves it at 0 and can't cancel a later opening.
    view.openings = std::max(view.openings + (open ? 1 : -1), 0);
    if (view.openings > 0 && !view.root) {
        const auto root = build();
        ViewManager::getInstance().addToLayerByTag(root, ViewMgrTag::LOADING_TAG);
        view.root = root;
    } else if (view.openings == 0 && view.root) {
        view.root->removeFromParent();
        view.root = nullptr;
    }
}

}

void installDownloadView() {
    LoginController::getInstance().openDownLoadView = openDownLoadView;
}

}
