/*
 * Builds a bar of buttons from data and keeps one of them selected. setData() fills one segment
 * per entry, reusing those it has, and selects through tapped(), the same path a touch takes; from
 * there showSelection() redraws the segments and the callback gets the index. Positions count from
 * 1 and decide place and frame, while the index is the caller's own number and decides what is
 * selected. The two may differ, so don't use one for the other.
 */
#include "window/tabs/common_sub_btn_list.h"

#include "runtime/helpers/buttons.h"
#include "runtime/helpers/factories.h"
#include "runtime/helpers/marks.h"
#include "runtime/helpers/node_filters.h"
#include "services/feature_functions.h"
#include "services/path_tool.h"
#include "services/tips_format.h"

namespace quest {

namespace {

constexpr double EDGE = 3; // of the background around the segments
constexpr std::string_view UNSELECTED = "<div fontcolor=#CFB593 outline=2,#2A160E>%s</div>";
constexpr std::string_view SELECTED = "<div fontcolor=#FFEDD6 outline=2,#2A160E>%s</div>";

}

CommonSubBtnList::CommonSubBtnList(const SubBtnListOptions& options)
    : btn_size(options.btn_size), call_back(options.on_select) {
    setAnchor(options.anchor);
    setPosition(options.position);
    if (options.parent) options.parent->addChild(this);
}

// Leaving the parent comes last, as that may end the list itself.
void CommonSubBtnList::DeleteMe() {
    btn_objects.clear();
    removeAllChildren();
    removeFromParent();
}

// Empty data changes nothing. Later data without an index keeps cur_index and doesn't call back,
// so a segment with the same index stays selected even at another position.
void CommonSubBtnList::setData(std::vector<SubBtnInfo> segments, std::optional<int> select_index) {
    if (segments.empty()) return;
    data = std::move(segments);
    // Three segments of 129 make 3 * 129 + 2 * 3 = 393.
    setContentSize({data.size() * btn_size.width + 2 * EDGE, btn_size.height});
    if (!image_bg)
        image_bg = createImage({.parent = this,
                                .image = PathTool::getResFrame("common", "common_2020"),
                                .x = 0,
                                .y = 0,
                                .anchor = {0, 0},
                                .from_sheet = true,
                                .nine_slice = true});
    image_bg->setContentSize(contentSize());

    // Hides all segments first, and fill() shows again those that are needed: going from four
    // entries to two leaves the last two hidden for later use.
    for (const Segment& segment : btn_objects) segment.btn->setVisible(false);
    for (size_t position = 1; position <= data.size(); ++position) fill(position);
    showSelection();
    if (!init_flag && !select_index) return;
    init_flag = false;
    // Without this, tapped() would return early for the index that is already selected, and the
    // callback wouldn't run.
    cur_index = std::nullopt;
    // The 1 is an index, not a position: it means the entry whose index is 1, wherever it stands.
    tapped(select_index.value_or(1));
}

void CommonSubBtnList::fill(size_t position) {
    // One new segment is enough, because setData() asks for the positions in order from 1.
    if (btn_objects.size() < position) btn_objects.push_back(createSegment(position));
    Segment& segment = btn_objects[position - 1];
    const SubBtnInfo& info = data[position - 1];
    segment.index = info.index;
    segment.title = info.title;
    segment.btn->setVisible(true);
    if (info.status) setBtnOpenStatus(segment.btn.get(), *info.status);
    for (const bool selected : {false, true}) {
        Sprite& skin = selected ? *segment.select_bg : *segment.normal_bg;
        // Loaded anew at every fill, since the frame also depends on the number of entries:
        // position 2 is an end of two segments but the middle of three.
        loadSpriteTexture(&skin, getBtnResByIndex(position, selected));
        skin.setScale(position == 1 ? -1 : 1, 1);
    }
}

CommonSubBtnList::Segment CommonSubBtnList::createSegment(size_t position) {
    const auto button = make<Node>();
    button->setContentSize(btn_size);
    button->setCascadeOpacity(true);
    // The first segment starts at 3, the second at 3 + 129 = 132 with the default size.
    button->setPosition({EDGE + (position - 1) * btn_size.width, 0});
    addChild(button);
    // Keeps the position and looks up the index at the time of the tap, because fill() may have
    // given this segment another entry since.
    registerButtonEventListener(button.get(), whileAlive(this, [this, position](auto&&...) {
                                    tapped(btn_objects.at(position - 1).index);
                                }));

    const Point middle = {btn_size.width / 2, btn_size.height / 2};
    const auto createSkin = [&] {
        const auto skin =
            createImage({.parent = button.get(), .x = middle.x, .y = middle.y, .nine_slice = true});
        skin->setContentSize(btn_size);
        return skin;
    };
    // The initializers run from left to right, so normal_bg becomes a child before select_bg, and
    // the label follows both.
    Segment segment = {.btn = button, .normal_bg = createSkin(), .select_bg = createSkin()};
    const auto label = createRichLabel({.font_size = 24,
                                        .colour = Colour{207, 181, 147},
                                        .anchor = {0.5, 0.5},
                                        .position = middle,
                                        .max_width = btn_size.width});
    button->addChild(label);
    segment.label = label;
    return segment;
}

std::string CommonSubBtnList::getBtnResByIndex(size_t position, bool selected) const {
    // A single segment is an end too. Of three unselected segments the outer ones get common_2023
    // and the middle one common_2022.
    const bool is_end = position == 1 || position == data.size();
    return PathTool::getResFrame("common", is_end ? (selected ? "common_2021" : "common_2023")
                                                  : (selected ? "common_2024" : "common_2022"));
}

void CommonSubBtnList::tapped(int index) {
    if (cur_index == index) return;
    const auto info = std::ranges::find(data, index, &SubBtnInfo::index);
    // Only a status that is set to false locks a segment; one left out counts as open. A locked
    // segment leaves the selection as it was and calls nobody.
    if (info != data.end() && info->status == false) {
        if (!info->tips.empty()) message(info->tips);
        return;
    }
    cur_index = index;
    showSelection();
    // The index is already stored, so a callback that reads cur_index finds the new one. Calling a
    // copy lets the callback replace call_back while it runs.
    if (const auto callback = call_back) callback(index);
}

void CommonSubBtnList::showSelection() {
    for (const Segment& segment : btn_objects) {
        // Without a selection cur_index equals no index, and all segments look unselected.
        const bool selected = segment.index == cur_index;
        segment.normal_bg->setVisible(!selected);
        segment.select_bg->setVisible(selected);
        segment.label->setString(tipsFormat(selected ? SELECTED : UNSELECTED, {segment.title}));
    }
}

void CommonSubBtnList::setBtnOpenStatus(Node* button, bool open) {
    setChildUnEnabled(!open, button);
}

// Goes by the caller's index, not the position; an index that no segment has is ignored.
void CommonSubBtnList::setBtnRedStatus(int index, bool shown) {
    const auto segment = std::ranges::find(btn_objects, index, &Segment::index);
    if (segment != btn_objects.end()) addRedPointToNodeByStatus(segment->btn.get(), shown, {.x = 2, .y = 8});
}

// The name "bag" gives guide_btn_bag1, guide_btn_bag2 and so on by position. Only segments that
// exist by now are named, so call it after setData(), and again when longer data has added some.
void CommonSubBtnList::setGuideName(std::string_view name) {
    for (size_t index = 0; index < btn_objects.size(); ++index)
        btn_objects[index].btn->setName("guide_btn_" + std::string(name) + std::to_string(index + 1));
}

void publishCommonSubBtnList(Names& names) {
    names.type<CommonSubBtnList, Node>("CommonSubBtnList")
        .constructor<SubBtnListOptions>()
        .property("btn_size", [](CommonSubBtnList& list) { return list.btn_size; })
        .field("call_back", &CommonSubBtnList::call_back)
        .field("init_flag", &CommonSubBtnList::init_flag)
        .field("data", &CommonSubBtnList::data)
        .property("btn_num", [](CommonSubBtnList& list) { return list.data.size(); })
        .field("btn_objects", &CommonSubBtnList::btn_objects)
        .field("cur_index", &CommonSubBtnList::cur_index)
        .field("image_bg", &CommonSubBtnList::image_bg)
        .method("setData", &CommonSubBtnList::setData)
        .method("getBtnResByIndex", &CommonSubBtnList::getBtnResByIndex)
        .method("setBtnOpenStatus", [](CommonSubBtnList&, Node* button,
                                       bool open) { CommonSubBtnList::setBtnOpenStatus(button, open); })
        .method("setBtnRedStatus", &CommonSubBtnList::setBtnRedStatus)
        .method("setGuideName", &CommonSubBtnList::setGuideName)
        .method("DeleteMe", &CommonSubBtnList::DeleteMe);
}

}
