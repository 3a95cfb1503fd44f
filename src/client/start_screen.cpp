/*
 * Builds a screen with a picture, a title and a column of buttons that open an explanation, a
 * reward alert, a hero list or the widget gallery. show() makes the root node first, since
 * addButton hangs each button on it and moves next_button_ down for the one after. The hero window
 * sets up its tabs in the constructor and leaves the rest to callbacks: opening creates the scroll
 * view, and choosing a tab refills it. The explanation window is kept in explain_window_, so that
 * opening it again replaces the one before.
 */
#include "client/start_screen.h"

#include "client/widget_gallery.h"
#include "core/build_globals.h"
#include "core/modules.h"
#include "core/row.h"
#include "core/translation.h"
#include "platform/graphics/sheets.h"
#include "platform/nodes/button.h"
#include "runtime/device/display.h"
#include "runtime/helpers/buttons.h"
#include "runtime/helpers/factories.h"
#include "services/feature_functions.h"
#include "services/features.h"
#include "window/dialogs/common_alert.h"

namespace quest {

namespace {

/// The heroes of the game, a tab for each camp.
class HeroWindow : public BaseView {
public:
    HeroWindow() {
        title_str = TI18N("英雄圖鑑");
        // The size is read before the new entry is in, so the tabs are numbered 1 to 5. The same
        // number reaches showHeroes as the camp to look for in camp_type.
        for (const char* camp : {"水系", "火系", "風系", "光系", "暗系"})
            tab_info_list2.push_back({TI18N(camp), static_cast<int>(tab_info_list2.size()) + 1, true});
        // showHeroes uses list_ without a test, so this has to run before the first tab is
        // selected.
        open_callback = [this] {
            const Size size = container->contentSize();
            list_ = createScrollView(size.width, size.height, 0, 0, container.get());
        };
        openRootWnd = [this](Args) { setSelecteTab(1); };
        selectedTabCallBack = [this](int camp) { showHeroes(camp); };
    }

private:
    static constexpr double ROW_HEIGHT = 60;

    // Rebuilds the list at each change of tab. The matching rows are gathered first, because their
    // number sets the inner height, and the labels are placed from the top of that height.
    void showHeroes(int camp) {
        std::vector<Row> heroes;
        for (const auto& [_, hero] : *follow(follow(config("PartnerData"))->get("data_partner_base").table()))
            if (hero["camp_type"] == Value(camp)) heroes.emplace_back(hero);
        list_->content().removeAllChildren();
        list_->setInnerSize({list_->contentSize().width, heroes.size() * ROW_HEIGHT});
        // Heights count from the bottom. With 10 heroes and an inner height of 600 the rows are
        // centred at 570, 510 and so on down to 30.
        double y = list_->innerSize().height - ROW_HEIGHT / 2;
        for (const Row& hero : heroes) {
            createImage(
                {.parent = &list_->content(), .image = PathTool::getHeroCampTypeIcon(camp), .x = 40, .y = y});
            addText(hero.text<"name">(), 80, y);
            addText(hero.text<"hero_pos">(), 360, y);
            y -= ROW_HEIGHT;
        }
        list_->scrollToPercentVertical(0);
    }
    void addText(std::string_view text, double x, double y) {
        createLabel({.font_size = 24,
                     .text_colour = 175,
                     .x = x,
                     .y = y,
                     .text = std::string(text),
                     .parent = &list_->content(),
                     .anchor = {0, 0.5}});
    }

    Handle<ScrollView> list_;
};

void openRewards() {
    CommonAlert::showItemApply({.message = TI18N("是否領取以下獎勵？"),
                                .items = {{1, 5000}, {3, 100}, {10102, 20}},
                                .confirm_callback = [](Args) { message(TI18N("領取成功")); },
                                .cancel_label = TI18N("取消"),
                                .title = TI18N("每日獎勵")});
}

}

void StartScreen::show() {
    const Point middle = {build().SCREEN_WIDTH / 2, build().SCREEN_HEIGHT / 2};
    root_ = make<Node>();
    ViewManager::getInstance().addToLayerByTag(root_, ViewMgrTag::Scene_LAYER_TAG);
    createImage({.parent = root_.get(),
                 .image = PathTool::getTargetRes("bigbg", "bigbg_2"),
                 .x = middle.x,
                 .y = middle.y})
        ->setScale(display().getMaxScale());
    createLabel({.font_size = 72,
                 .outline_colour = 264,
                 .x = middle.x,
                 .y = 960,
                 .text = "Questline",
                 .parent = root_.get(),
                 .outline_width = 3,
                 .anchor = {0.5, 0.5}});
    addButton(TI18N("規則說明"), [this] { openCommonExplainView(true); });
    addButton(TI18N("領取獎勵"), openRewards);
    addButton(TI18N("英雄圖鑑"), [] { make<HeroWindow>()->open(); });
    addButton(TI18N("元件展示"), [] { make<WidgetGallery>()->open(); });
    MainSceneController::getInstance().handleSceneStatus = [this](bool shown) { root_->setVisible(shown); };
}

void StartScreen::addButton(std::string_view caption, std::function<void()> open) {
    const auto button = make<Button>(theSheets().frame("button_yellow"));
    button->setNineSlice(true);
    button->setContentSize({280, 76});
    // The four buttons of show() stand at 620, 520, 420 and 320.
    button->setPosition({build().SCREEN_WIDTH / 2, next_button_});
    button->title().setText(caption);
    button->title().setFontSize(30);
    button->title().setOutline(PaletteColour(264).rgba(), 2);
    registerButtonEventListener(button.get(), [open](auto&&...) { open(); }, {.animation = true});
    root_->addChild(button);
    next_button_ -= 100;
}

void StartScreen::openCommonExplainView(bool open) {
    // The member is emptied before close() runs. Should closing call this method again with false,
    // it finds nothing left to close and does not go round in a circle.
    if (const auto last = std::exchange(explain_window_, nullptr)) last->close();
    if (!open) return;
    // The window gets this same method as its callback, so a close asked for by the window also
    // clears explain_window_.
    explain_window_ = make<CommonExplainWindow>([this](bool open) { openCommonExplainView(open); });
    explain_window_->open(follow(config("PartnerGemstoneData"))->get("data_explain"));
}

}
