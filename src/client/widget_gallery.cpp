/*
 * Fills a tabbed window with samples of the widgets, one page for each tab. The constructor pairs
 * tabs with page methods through addPage and sets two callbacks; choosing a tab leads to showPage,
 * which drops the old page node, makes a fresh one and runs the method for it. A page method calls
 * addSection before each group of widgets and places them around the height it answers, so that y_
 * carries the layout down the page. The camp box and the hero list share heroes_: the box fills it
 * and the list reads it.
 */
#include "client/widget_gallery.h"

#include "core/modules.h"
#include "core/translation.h"
#include "lookups/item_data.h"
#include "platform/graphics/sheets.h"
#include "runtime/helpers/factories.h"
#include "runtime/helpers/marks.h"
#include "services/feature_functions.h"
#include "window/dialogs/common_options_list.h"
#include "window/lists/common_scroll_view_layout.h"
#include "window/lists/common_scroll_view_single_layout.h"
#include "window/lists/custom_page_view.h"
#include "window/lists/empty_icon.h"
#include "window/lists/item_row.h"
#include "window/tabs/common_sub_btn_list.h"
#include "window/tabs/common_tab_btn.h"
#include "window/tabs/editor_tab.h"
#include "window/tabs/tab_select_bar.h"
#include "window/widgets/attributes.h"
#include "window/widgets/camp_counts.h"
#include "window/widgets/common_num.h"
#include "window/widgets/common_num_bar.h"
#include "window/widgets/countdowns.h"
#include "window/widgets/custom_button.h"
#include "window/widgets/custom_combox.h"
#include "window/widgets/player_head.h"
#include "window/widgets/rolling_label.h"

namespace quest {

namespace {

// The order matters: the place of a name, counted from 1, is used as the number of the camp, both
// for the choice in the combo box and for the camp icons.
constexpr std::array CAMPS = {"水系", "火系", "風系", "光系", "暗系"};
constexpr int TEXT_COLOUR = 175;

const Table& heroes() {
    return *follow(follow(config("PartnerData"))->get("data_partner_base").table());
}

std::string heroName(int hero) {
    return toText(heroes().get(hero)["name"]);
}

// The anchor is the middle of the left edge, so x is where the text begins and y the middle of its
// line. An empty text gives a label that can be filled later.
Ref<Label> addText(Node& parent, std::string_view text, double x, double y) {
    return createLabel({.font_size = 22,
                        .text_colour = TEXT_COLOUR,
                        .x = x,
                        .y = y,
                        .text = std::string(text),
                        .parent = &parent,
                        .anchor = {0, 0.5}});
}

/// A line of a virtual list.
struct HeroLine : Node {
    // The Node base is complete before the members are made, so the labels can already take this
    // line as their parent.
    HeroLine() : name(addText(*this, "", 10, 22)), place(addText(*this, "", 250, 22)) {
        setContentSize({440, 44});
    }
    // Sets both texts each time, so that nothing of a hero shown before stays in a line that is
    // filled again.
    void show(const Value& hero) {
        name->setText(hero["name"].text());
        place->setText(hero["hero_pos"].text());
    }
    Handle<Label> name, place;
};

/// An item of a grid.
struct ItemCell : CommonScrollItem {
    ItemCell() {
        const Ref<BackPackItem> icon = BackPackItem::New(true, true);
        icon->setScale(0.75);
        icon->setDefaultTip();
        setContentSize(icon->contentSize());
        addChild(icon);
        // Reads the "id" of the record it is given, so each entry of the list's data needs one.
        setData = [icon = Handle(icon.get())](const Value& item, bool) {
            icon->setBaseData(item["id"].number(), 1);
        };
    }
};

}

WidgetGallery::WidgetGallery() {
    title_str = TI18N("元件展示");
    // The order of these calls is the order of the tabs, as addPage numbers each page by its
    // place.
    addPage("按鈕", &WidgetGallery::showButtons);
    addPage("清單", &WidgetGallery::showLists);
    addPage("分頁", &WidgetGallery::showTabs);
    addPage("數量", &WidgetGallery::showNumbers);
    addPage("玩家", &WidgetGallery::showPlayers);
    addPage("道具", &WidgetGallery::showItems);
    openRootWnd = [this](Args) { setSelecteTab(1); };
    // Tabs count from 1 and pages_ from 0, so tab 1 opens the first page. A tab without a page
    // makes at() throw.
    selectedTabCallBack = [this](int tab) { showPage(pages_.at(tab - 1)); };
}

// The page is stored first, so the size is already the number of the new tab: 1 for the first
// page, 2 for the second.
void WidgetGallery::addPage(std::string_view title, Page page) {
    pages_.push_back(page);
    tab_info_list2.push_back({TI18N(title), static_cast<int>(pages_.size()), true});
}

// Builds the page anew at every choice, so a widget's state does not outlast a change of tab. The
// new node and y_ must be ready before the page method runs, because addSection uses both.
void WidgetGallery::showPage(Page page) {
    if (page_) page_->removeFromParent();
    page_ = make<Node>();
    page_->setContentSize(container->contentSize());
    container->addChild(page_);
    // Heights count from the bottom, so the first section starts at the full height and y_ sinks
    // from there.
    y_ = page_->contentSize().height;
    (this->*page)();
}

// Takes the height asked for and 40 more for the caption. With y_ at 900 and a height of 80 the
// caption lies at 880, y_ sinks to 780 and the answer is 820, so the widget has the space from 780
// to 860.
double WidgetGallery::addSection(std::string_view caption, double height) {
    addText(*page_, caption, 10, y_ - 20);
    y_ -= height + 40;
    return y_ + height / 2;
}

void WidgetGallery::showButtons() {
    // Answers the button, so that each sample can add the one feature it shows.
    const auto add = [this](const std::string& label, double x, double y,
                            const std::string& image = "button_yellow") {
        const auto button = createButton(
            {.parent = page_.get(), .label = TI18N(label), .x = x, .y = y, .normal = image, .font_size = 26});
        button->enableOutline(PaletteColour(264).rgba(), 2);
        return button;
    };
    double y = addSection("createButton", 80);
    // The listener is told of the phases of a touch, and the test picks its end, so one press
    // gives one message.
    add("領取", 100, y)->addTouchEventListener([](Node&, const Touch& touch) {
        if (touch.phase == Touch::ENDED) message(TI18N("領取成功"));
    });
    add("有紅點", 290, y, "button_blue")->showRedPoint(true);
    add("有數字", 480, y, "button_green")->showRedPoint(true, {.number = 12});

    y = addSection("setGrayAndUnClick, setImageLabel, setRichText", 80);
    add("不可點", 100, y)->setGrayAndUnClick(true);
    add("", 290, y, "button_blue")
        ->setImageLabel(PathTool::getResFrame("common", "common_1093"), 1, LOADTEXT_TYPE_PLIST);
    add("", 480, y, "button_green")
        ->setRichText({.text = "<div fontcolor=#ffe27a>100</div> 購買", .font_size = 24});

    y = addSection("RadioGroup", 60);
    std::vector<RadioEntry> levels;
    for (const char* label : {"簡單", "普通", "困難"})
        levels.push_back({.background = "check_box",
                          .select_path = "check_mark",
                          .label = TI18N(label),
                          .unselect_color = PaletteColour(TEXT_COLOUR).rgba(),
                          .width = 150,
                          .height = 44});
    const auto chosen = addText(*page_, "", 500, y);
    // The group counts its entries from 1: level 2 reads levels.at(1), "普通". The entries are
    // copied into the callback because it is still called after this method has returned.
    const auto choose = [chosen = Handle(chosen.get()), levels](std::optional<size_t> level) {
        chosen->setText(TI18N("難度：") + levels.at(level.value() - 1).label);
    };
    // The entries are 44 high, so taking off 22 centres the row in its section.
    make<RadioGroup>(RadioGroupOptions{.parent = page_.get(), .entries = levels, .on_change = choose})
        ->setPosition({20, y - 22});

    y = addSection("RadioButton", 60);
    const auto single = make<RadioButton>(RadioButtonOptions{.parent = page_.get(),
                                                             .background = "check_box",
                                                             .mark = "check_mark",
                                                             .label = TI18N("今日不再提示")});
    single->setPosition({20, y - 20});
    single->setTitleColor(PaletteColour(TEXT_COLOUR).rgba());
    single->setSelected(true);
    // The cast relies on the node handed in being the RadioButton that on_touch was set on. The
    // state turns over once, at the end of the touch.
    single->on_touch = [](Node& button, const Touch& touch) {
        auto& radio = static_cast<RadioButton&>(button);
        if (touch.phase == Touch::ENDED) radio.setSelected(!radio.isSelected());
    };
}

void WidgetGallery::showLists() {
    double y = addSection("CustomCombox", 60);
    const auto camps =
        make<CustomCombox>(CustomComboxOptions{.parent = page_.get(), .combox_size = Size{200, 46}});
    camps->setPosition({120, y});
    camps->setOrder(1); // its menu lies over the list
    camps->setSkinType(1);

    y = addSection("CommonScrollViewSingleLayout", 240);
    // y is the middle of the section, so y - 120 is the bottom of a list 240 high. The other lists
    // and layouts on these pages take off half their height in the same way.
    const auto list = make<CommonScrollViewSingleLayout>(
        SingleScrollListOptions{.parent = page_.get(),
                                .pos = {20, y - 120},
                                .size = {440, 240},
                                .setting = {.item_width = 440, .item_height = 44, .col = 1}});
    // The list draws on heroes_ through these callbacks: it asks for the count, has lines made and
    // has them filled. Places count from 1, so place 1 shows heroes_[0].
    list->NumberOfCells = whileAlive(this, [this] { return heroes_.size(); });
    // UpdateCellByIndex casts its cells to HeroLine without a check, so the two must be changed
    // together.
    list->CreateNewCell = [](double, double) { return make<HeroLine>(); };
    list->UpdateCellByIndex = whileAlive(
        this, [this](Node& cell, size_t place) { static_cast<HeroLine&>(cell).show(heroes_.at(place - 1)); });
    // heroes_ is complete before reloadData, since the list reads its count and its lines from
    // there. The order of the heroes is that of the table.
    camps->addCallBack(whileAlive(this, [this, list = Handle(list.get())](size_t camp) {
        heroes_.clear();
        for (const auto& [_, hero] : heroes())
            if (hero["camp_type"] == Value(camp)) heroes_.push_back(hero);
        list->reloadData();
    }));
    std::vector<ComboxItem> names;
    for (const char* camp : CAMPS) names.push_back({TI18N(camp)});
    camps->setComboxArray(names);

    y = addSection("CommonScrollViewLayout", 210);
    const auto items = make<Table>();
    // These 18 items fill three lines of six. Three lines of 95 need 285, more than the 210 in
    // view, so there is something to scroll.
    for (const int item : {1, 2, 3, 5, 7, 908, 10102, 23001, 24700, 40101, 40201, 40301, 40401, 60011, 85001,
                           100401, 200101, 1010001})
        items->append(Table::record({{"id", item}}));
    make<CommonScrollViewLayout>(ScrollItemListOptions{.parent = page_.get(),
                                                       .pos = {20, y - 105},
                                                       .size = {600, 210},
                                                       .setting = {.item_class = ItemClass::of<ItemCell>(),
                                                                   .item_width = 95,
                                                                   .item_height = 95,
                                                                   .row = 6,
                                                                   .col = 6}})
        ->setData(items);

    y = addSection("CustomPageView", 150);
    const auto pages = make<CustomPageView>(
        CustomPageViewOptions{.view_size = {500, 150}, .is_arrow = true, .is_light = true});
    pages->setPosition({80, y - 75});
    page_->addChild(pages);
    pages->adjustArrowGap(30);
    // The page number is used as it comes as the key into the data, which is the list of three
    // descriptions handed to setViewData below.
    pages->addCreatePageCallBack([](const Ref<Table>& data, size_t page, Layout& layout) {
        addText(layout, data->get(page).text(), 20, 90);
    });
    pages->setViewData(Table::list({itemRow(1).desc(), itemRow(2).desc(), itemRow(3).desc()}));
}

void WidgetGallery::showTabs() {
    std::vector<TabEntry> tabs;
    for (const char* label : {"背包", "碎片", "符文"})
        tabs.push_back({.select_path = "tab_selected",
                        .unselect_path = "tab_normal",
                        .label = TI18N(label),
                        .icon_path = "common_1014",
                        .name = label});
    double y = addSection("TabSelectBar", 80);
    // The label for the answer is made while the callback is set up, and each change of tab writes
    // to that same label. Tabs count from 1, so the second one reads tabs.at(1). The entries are
    // copied in, as the callback outlives this method.
    const auto bar = make<TabSelectBar>(TabSelectBarOptions{
        .parent = page_.get(),
        .tabs = tabs,
        .on_change = [shown = Handle(addText(*page_, "", 500, y).get()), tabs](std::optional<size_t> tab) {
            shown->setText(tabs.at(tab.value() - 1).label.value());
        }});
    bar->setPosition({10, y - 29});
    bar->setCircleNumByName("碎片", 3);
    bar->setCircleByName("符文", true);

    y = addSection("CommonSubBtnList", 70);
    const auto segments = make<CommonSubBtnList>(
        SubBtnListOptions{.parent = page_.get(), .anchor = {0, 0.5}, .position = {20, y}});
    segments->setData({{1, TI18N("日常")},
                       {2, TI18N("周常")},
                       {3, TI18N("成就")},
                       {4, TI18N("活動"), false, TI18N("活動未開啟")}});
    segments->setBtnRedStatus(2, true);

    y = addSection("CommonTabBtn", 80);
    // The three tabs get a parent of their own, because the callback goes through all children of
    // that parent and casts each to CommonTabBtn. On page_ it would meet captions and other
    // widgets, and the cast of a reference throws std::bad_cast for those.
    const auto row = make<Node>();
    page_->addChild(row);
    for (int index = 1; index <= 3; ++index) {
        const auto tab = make<CommonTabBtn>();
        row->addChild(tab);
        // Every tab is set anew, not just the chosen one, so that the one selected before loses
        // its mark.
        tab->addCallBack([](CommonTabBtn& chosen) {
            for (const Ref<Node>& each : chosen.parent()->children())
                dynamic_cast<CommonTabBtn&>(*each).setBtnSelectStatus(each == &chosen);
        });
        // The tabs stand at 100, 260 and 420 and carry the names of the heroes 10101, 10201 and
        // 10301. Each shows a state of its own: the first is selected, the second has the red mark
        // and the third is not open.
        tab->setPosition({index * 160.0 - 60, y});
        tab->setData({.index = index, .title = heroName(10001 + index * 100), .notice = TI18N("尚未解鎖")});
        tab->setBtnSelectStatus(index == 1);
        tab->setRedStatus(index == 2, 120);
        tab->setBtnOpenStatus(index != 3);
    }

    y = addSection("EditorTab", 80);
    std::vector<Handle<Button>> buttons;
    for (const char* label : {"攻擊", "防禦", "速度"}) {
        const auto button = make<Button>(theSheets().frame("button_blue"));
        // The number of buttons so far gives the place: 100, 270 and 440. The button must
        // therefore be added to the vector after this line.
        button->setPosition({100 + buttons.size() * 170.0, y});
        button->title().setText(TI18N(label));
        page_->addChild(button);
        buttons.push_back(button);
    }
    // Works on buttons that are already on the page. Going from the first to the third shows "1 →
    // 3"; when last is 0 there is no message.
    make<EditorTab>(buttons, std::vector<std::string>{"button_blue", "button_yellow"}, 1)
        ->setSelectCallback([](int index, int last) {
            if (last) message(toText(last) + " → " + toText(index));
        });
}

void WidgetGallery::showNumbers() {
    double y = addSection("CommonNumBar", 90);
    const auto bar = make<CommonNumBar>(CommonNumBarOptions{.parent = page_.get()});
    bar->setPosition({100, y - 25});
    bar->suffix_str = 50;
    bar->setMinSuffix(1);
    bar->setMaxSuffix(50);
    bar->setNum(1);

    y = addSection("CommonNum", 60);
    make<CommonNum>(CommonNumOptions{.parent = page_.get(), .num = 12580, .anchor = {0, 0}})
        ->setPosition({20, y});

    y = addSection("commonCountDownTime", 40);
    commonCountDownTime(addText(*page_, "", 20, y).get(), 3600, {.time_title = TI18N("剩餘時間：")});
    y = addSection("setCountDownTime", 40);
    setCountDownTime(addText(*page_, "", 20, y).get(), 200000);

    y = addSection("commonShowRollStr", 40);
    // The layout clips at 300, the same width as max_width below, so that the part of a long text
    // that has rolled out is not drawn over the page.
    const auto view = make<Layout>(Size{300, 30});
    view->setClipping(true);
    view->setPosition({20, y - 15});
    page_->addChild(view);
    commonShowRollStr(addText(*view, "", 0, 15).get(),
                      {.content = std::string(itemRow(1).desc()), .max_width = 300});

    y = addSection("commonShowEmptyIcon", 260);
    const auto list = make<Layout>(Size{page_->contentSize().width, 260});
    list->setPosition({0, y - 130});
    page_->addChild(list);
    commonShowEmptyIcon(list.get(), true);
}

void WidgetGallery::showPlayers() {
    double y = addSection("PlayerHead", 130);
    // Sees y through a reference, so heads added after the next addSection land in that new
    // section. This works because addHead is used within this method alone; the touch callback is
    // kept by the head and so copies hero.
    const auto addHead = [&](double x, int hero, PlayerHeadOptions options = {}) {
        const auto head = make<PlayerHead>(options);
        head->setPosition({x, y});
        head->setHeadRes(hero);
        head->addCallBack([hero](PlayerHead&) { message(heroName(hero)); });
        page_->addChild(head);
        return head;
    };
    const auto first = addHead(70, 10101);
    first->setLev(88);
    first->setSex(0, Point{74, 4});
    const auto second = addHead(210, 10201);
    second->showBg(26);
    second->showLeader(true);
    second->showOnline(true, true);
    addHead(350, 10301, {.type = PlayerHeadOptions::square})->showBattleResultIcon(1);
    const auto away = addHead(490, 10301);
    away->setGray(true);
    away->showOnline(true, false);

    y = addSection("PlayerHead: clearHead, addDesc", 120);
    // The head is given a hero first, so that clearHead has something to take away.
    const auto empty = addHead(70, 10101);
    empty->clearHead();
    empty->addDesc(true);

    y = addSection("CommonOptionsList", 330);
    const auto menu = make<CommonOptionsList>(page_.get(), Point{0, 0.5}, Point{20, y});
    const OptionsTarget target = {.rid = 1, .srv_id = "robot_1", .name = heroName(10101)};
    menu->setDataList({1, 2, 15, 16, 18}, target);
    createButton({.parent = page_.get(),
                  .label = TI18N("打開選單"),
                  .x = 400,
                  .y = y,
                  .normal = "button_blue",
                  .font_size = 24})
        ->addTouchEventListener([menu = Handle(menu.get())](Node&, const Touch& touch) {
            // The menu may be gone by the time of a touch, so the handle is tested before it is
            // used.
            if (touch.phase == Touch::ENDED && menu) menu->setVisible(true);
        });
}

void WidgetGallery::showItems() {
    const std::vector<RowItem> items = {{1, 5000},  {3, 100},   {10102, 20}, {24700, 50},
                                        {40101, 1}, {40201, 1}, {10200, 3},  {1010001, 1}};
    // Each call takes a section of its own, 100 high, and fills it with a view that scrolls
    // sideways. The rows share the same items, so they differ only by their options.
    const auto addRow = [&](std::string_view caption, const ItemRowOptions& options) {
        const double y = addSection(caption, 100);
        const auto view = createScrollView(page_->contentSize().width - 20, 100, 10, y - 50, page_.get(),
                                           ScrollViewDir::horizontal);
        commonShowSingleRowItemList(view.get(), nullptr, items, options);
    };
    addRow("commonShowSingleRowItemList", {.scale = 0.8, .is_show_action = true});
    addRow("commonShowSingleRowItemList: lock", {.scale = 0.8, .lock = true});
    addRow("commonShowSingleRowItemList: is_get_status", {.scale = 0.8, .is_get_status = true});

    double y = addSection("commonGetAttrInfoByKeyValue", 40);
    // The attributes stand side by side at 30, 185, 340 and 495, each text 22 to the right of its
    // icon.
    double x = 30;
    for (const char* key : {"atk", "hp_max", "def", "crit_rate"}) {
        // The answer is used without a test, so a key added to this list must be one that
        // commonGetAttrInfoByKeyValue knows.
        const auto info = commonGetAttrInfoByKeyValue(key, 155);
        createSprite(
            {.image = PathTool::getResFrame("common", info->icon), .x = x, .y = y, .parent = page_.get()});
        addText(*page_, info->name + " " + toText(info->value), x + 22, y);
        x += 155;
    }

    y = addSection("showAttrChangeAni", 100);
    // The label is made once, when the listener is set up, and each later press plays the change
    // on that same label.
    createButton({.parent = page_.get(),
                  .label = TI18N("提升"),
                  .x = 100,
                  .y = y,
                  .normal = "button_yellow",
                  .font_size = 26})
        ->addTouchEventListener(
            [place = Handle(addText(*page_, "", 260, y).get())](Node&, const Touch& touch) {
                if (touch.phase == Touch::ENDED) showAttrChangeAni(place.get(), {120, 2400, 60, 5});
            });

    y = addSection("addCountForCampIcon", 90);
    // Counts from 1 because the number is the camp itself. The icons stand from 60 to 500 in steps
    // of 110. The counts grow with the camp: camp 1 gives 1, 0 and -2, camp 5 gives 5, 4 and 2, so
    // zero and negative counts are seen too.
    for (int camp = 1; camp <= static_cast<int>(CAMPS.size()); ++camp) {
        const auto icon = createImage({.parent = page_.get(),
                                       .image = PathTool::getHeroCampTypeIcon(camp),
                                       .x = camp * 110.0 - 50,
                                       .y = y});
        icon->setContentSize({86, 86});
        addCountForCampIcon(icon.get(),
                            {.top = camp * 1.0, .bottom = camp - 1.0, .second_bottom = camp - 3.0});
    }
}

}
