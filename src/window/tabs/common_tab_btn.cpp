/*
 * Fills one tab of a scroll list from a layout, a style shared by the list and a record of its
 * own. The list works through the function slots of CommonScrollItem, which the constructor ties
 * to the methods here. Style and callback must come before the record: showRecord() names the tab
 * by the style and, if the tab is the default one, selects it and calls back at once. Taps only
 * reach the callback; the selected look changes when someone calls setBtnSelectStatus().
 */
#include "window/tabs/common_tab_btn.h"

#include "runtime/helpers/buttons.h"
#include "runtime/helpers/factories.h"
#include "runtime/helpers/node_filters.h"
#include "services/feature_functions.h"
#include "services/path_tool.h"

namespace quest {

namespace {

constexpr double OUTLINE_WIDTH = 2;
constexpr double MOST_SHOWN = 99;

}

// The slots need the base class in front of their names, because methods of the same names in this
// class hide them.
CommonTabBtn::CommonTabBtn() {
    CommonScrollItem::setExtendData = [this](const Value& extend) {
        setExtendData(fromValue<CommonTabStyle>(extend));
    };
    CommonScrollItem::setData = [this](const Value& record, bool) { showRecord(record); };
    CommonScrollItem::addCallBack = [this](const ItemCallback& callback) { clickCallBack = callback; };
    setContentSize({147, 64});
    setAnchor({0.5, 0.5});
    const Ref<Node> layout = createCSBNote(PathTool::getTargetCSB("common/common_tab_btn"));
    if (!layout) error("the layout common/common_tab_btn is missing");
    addChild(layout);
    root_wnd = layout;
    container = layout->childByName("container");
    const auto find = [this](std::string_view name) {
        return container ? container->childByName(name) : nullptr;
    };
    unselect_bg = dynamic_cast<Sprite*>(find("unselect_bg"));
    select_bg = dynamic_cast<Sprite*>(find("select_bg"));
    title = dynamic_cast<Label*>(find("title"));
    red_num = dynamic_cast<Label*>(find("red_num"));
    tab_tips = find("tab_tips");
    // Without a container find() answers null for every part, so this check covers it too. A part
    // of another type than expected also counts as missing, as the cast gives null.
    if (!unselect_bg || !select_bg || !title || !red_num || !tab_tips)
        error("the layout common/common_tab_btn lacks a part of a tab");

    container->setSwallowTouches(false);
    // The tab starts without a mark and unselected, whatever the layout shows.
    setRedStatus(false);
    setBtnSelectStatus(false);
    registerButtonEventListener(container.get(), whileAlive(this, [this](auto&&...) { tapped(); }),
                                {.sound = REGISTER_BUTTON_SOUND_TAB_BUTTON_TYPY, .ignore_drag = true});
}

void CommonTabBtn::tapped() {
    // An open tab calls a copy of the callback, so that the callback may replace itself. A locked
    // one doesn't call it and reads its notice from the stored record; an empty notice shows
    // nothing.
    if (open_status) {
        if (const Callback callback = clickCallBack) callback(*this);
    } else if (const Value notice = data["notice"]; !notice.text().empty()) {
        message(notice.text());
    }
}

void CommonTabBtn::setExtendData(const CommonTabStyle& new_style) {
    if (!root_wnd) return;
    // A style without a name keeps the earlier name, which must be read before the style is
    // overwritten. All else is replaced, so a style with a default_index makes the tab wait for
    // that index again.
    const auto name = new_style.tab_name ? new_style.tab_name : style.tab_name;
    style = new_style;
    style.tab_name = name;
    tab_tips->setScale(style.red_scale);
    loadSpriteTexture(select_bg.get(), style.select_res);
    loadSpriteTexture(unselect_bg.get(), style.normal_res);
    // Without a rectangle the backgrounds keep the slicing they have.
    if (style.img_rect)
        for (const auto& background : {select_bg, unselect_bg})
            background->setNineSlice(true, style.img_rect);
    if (style.tab_size) resize(*style.tab_size);
}

void CommonTabBtn::resize(Size size) {
    setContentSize(size);
    root_wnd->setContentSize(size);
    container->setContentSize(size);
    const Point middle = {size.width / 2, size.height / 2};
    for (const auto& background : {select_bg, unselect_bg}) {
        background->setContentSize(size);
        background->setPosition(middle);
    }
    // The mark sits near the upper right corner: at 147 x 64 without an offset that is (129.36,
    // 57.6), with the number 2 further left.
    const Point corner = Point{size.width * 0.88, size.height * 0.9} + style.red_offset;
    tab_tips->setPosition(corner);
    red_num->setPosition(corner - Point{2, 0});
    title->setPosition(middle + style.title_offset);
}

void CommonTabBtn::showRecord(const Value& record) {
    // An empty record leaves the tab as it is.
    if (record.isNothing() || !root_wnd) return;
    const auto info = fromValue<CommonTabInfo>(record);
    // With the name "tab_" and index 3 the container is called "tab_3".
    if (style.tab_name) container->setName(*style.tab_name + std::to_string(info.index));
    data = record;
    index = info.index;
    // Only while a default is awaited does a record change the selected look; afterwards new data
    // leaves it alone.
    if (style.default_index) setBtnSelectStatus(index == *style.default_index);
    title->setText(info.title);
    // True as well when no default is set, since an empty optional differs from every index.
    if (style.default_index != index) return;
    // Cleared before the call, so that the default fires once per style, even if the callback sets
    // data again. Without a callback it is used up all the same.
    style.default_index = std::nullopt;
    if (const Callback callback = clickCallBack) callback(*this);
}

void CommonTabBtn::setBtnSelectStatus(bool selected) {
    if (!root_wnd) return;
    unselect_bg->setVisible(!selected);
    select_bg->setVisible(selected);
    // Colours are read from the style here and not in setExtendData(), so a new style colours the
    // title only at the next call.
    title->setTextColour(selected ? style.select_color : style.normal_color);
    title->setOutline(selected ? style.select_outline : style.normal_outline, OUTLINE_WIDTH);
}

// The greying is only the look; tapped() goes by open_status.
void CommonTabBtn::setBtnOpenStatus(bool open) {
    open_status = open;
    setChildUnEnabled(!open, this);
}

void CommonTabBtn::setRedStatus(bool shown, double number) {
    if (!root_wnd) return;
    tab_tips->setVisible(shown);
    // With 0 only the mark shows; 5 shows the mark and "5", and 120 is cut to 99.
    red_num->setVisible(shown && number > 0);
    red_num->setText(toText(std::min(number, MOST_SHOWN)));
}

void publishCommonTabBtn(Names& names) {
    names.type<CommonTabBtn, CommonScrollItem>("CommonTabBtn")
        .constructor<>()
        .field("index", &CommonTabBtn::index)
        .field("open_status", &CommonTabBtn::open_status)
        .field("data", &CommonTabBtn::data)
        .field("clickCallBack", &CommonTabBtn::clickCallBack)
        .field("root_wnd", &CommonTabBtn::root_wnd)
        .field("container", &CommonTabBtn::container)
        .field("unselect_bg", &CommonTabBtn::unselect_bg)
        .field("select_bg", &CommonTabBtn::select_bg)
        .field("title", &CommonTabBtn::title)
        .field("tab_tips", &CommonTabBtn::tab_tips)
        .field("red_num", &CommonTabBtn::red_num)
        .property("tabExtendName", [](CommonTabBtn& tab) { return tab.style.tab_name; })
        .property("default_index", [](CommonTabBtn& tab) { return tab.style.default_index; })
        .property("red_offset", [](CommonTabBtn& tab) { return tab.style.red_offset; })
        .property("red_scale", [](CommonTabBtn& tab) { return tab.style.red_scale; })
        .property("title_offset", [](CommonTabBtn& tab) { return tab.style.title_offset; })
        .property("select_color", [](CommonTabBtn& tab) { return tab.style.select_color; })
        .property("select_outline", [](CommonTabBtn& tab) { return tab.style.select_outline; })
        .property("normal_color", [](CommonTabBtn& tab) { return tab.style.normal_color; })
        .property("normal_outline", [](CommonTabBtn& tab) { return tab.style.normal_outline; })
        .property("size", &Node::contentSize)
        .method("addCallBack", &CommonTabBtn::addCallBack)
        .method("setExtendData",
                [](CommonTabBtn& tab, std::optional<CommonTabStyle> style) {
                    // A call without a style changes nothing.
                    if (style) tab.setExtendData(*style);
                })
        .method("getIndex", &CommonTabBtn::getIndex)
        .method("setBtnSelectStatus", &CommonTabBtn::setBtnSelectStatus)
        .method("setBtnOpenStatus", &CommonTabBtn::setBtnOpenStatus)
        .method("setRedStatus", [](CommonTabBtn& tab, bool shown, std::optional<double> number) {
            // Without a number the mark stands alone.
            tab.setRedStatus(shown, number.value_or(0));
        });
}

}
