/*
 * Walks from a namespace to its tables, to a typed key, to the fields of one row, and writes edits
 * straight into that row. Each step leaves state for the next: a tapped namespace sets space, an
 * opened table sets entry, and a search uses both before it fills the field list. All three lists
 * go through fill, which makes lines on demand from names or keys collected beforehand. The search
 * layer is built on first use and afterwards only emptied, shown and hidden.
 */
#include "gm/gm_adjust_config_panel.h"

#include "core/modules.h"
#include "core/translation.h"
#include "gm/data_editing.h"
#include "gm/tool_buttons.h"
#include "gm/value_texts.h"
#include "platform/system/files.h"
#include "runtime/helpers/factories.h"
#include "runtime/view_manager.h"
#include "services/feature_functions.h"
#include "services/path_tool.h"
#include "value/literal.h"

namespace quest {

namespace {

constexpr double LINE = 30, GAP = 5, LIST_HEIGHT = 880;
constexpr double HEAD = 120; // below the GM button and its box
constexpr std::string_view GUIDE =
    "修改配置GM指北:\n"
    "1、左側為配置列表，選擇想要修改的配置表名稱後，右側將列出該配置表中每個分頁的內容。\n"
    "2、選擇右側配置名稱進入修改界面。\n"
    "3、輸入想要修改的鍵值後點擊搜索按鈕，將列出該鍵值對應的配置，點擊輸入框即可進行修改。";

// Without the file this is an empty Value, and captionOr then falls back to the plain names.
Value readCaptions() {
    const auto text = theFiles().read("config_gm");
    return text ? readLiteral(*text, {.file = "config_gm", .comments = true}) : Value();
}

std::string captionOr(const Value& caption, const Value& name) {
    return toText(caption ? caption : name);
}

Ref<Label> addText(Node& parent, std::string_view text, double font_size, Point position) {
    return createLabel({.font_size = font_size,
                        .x = position.x,
                        .y = position.y,
                        .text = std::string(text),
                        .parent = &parent,
                        .anchor = {0, 0.5}});
}

Ref<CommonScrollViewSingleLayout> addList(Node& parent, Point position, double width) {
    const auto list = make<CommonScrollViewSingleLayout>(SingleScrollListOptions{
        .parent = &parent,
        .pos = position,
        .size = {width, LIST_HEIGHT},
        .setting = {.space_x = 0, .space_y = GAP, .item_width = width, .item_height = LINE, .col = 1}});
    list->setSwallowTouches(false);
    return list;
}

Ref<Layout> makeLine(double width, std::string_view caption, double font_size) {
    const auto line = make<Layout>(Size{width, LINE});
    addText(*line, caption, font_size, {0, LINE / 2});
    return line;
}

Ref<EditBox> addBox(Node& parent, Size size, double font_size, Point position) {
    const auto box = createEditBox({.parent = &parent,
                                    .background = PathTool::getResFrame("common", "common_1021"),
                                    .size = size,
                                    .font_colour = Colour{0, 0, 0},
                                    .font_size = font_size,
                                    .position = position,
                                    .load_type = LOADTEXT_TYPE_PLIST});
    box->setAnchor({0, 0.5});
    return box;
}

}

// The order matters: showConfigList reads captions and fills the list that createRootWnd makes.
GmAdjustConfigPanel::GmAdjustConfigPanel() : captions(readCaptions()) {
    createRootWnd();
    showConfigList();
}

void GmAdjustConfigPanel::createRootWnd() {
    const auto root = createRoot();
    const Size screen = root->contentSize();
    root->setBackgroundColour(Colour{80, 80, 80, 250});
    ViewManager::getInstance().addToLayerByTag(root, ViewMgrTag::DIALOGUE_TAG);

    const auto guide = createLabel({.font_size = 22,
                                    .x = 10,
                                    .y = screen.height - HEAD,
                                    .text = std::string(GUIDE),
                                    .parent = root.get(),
                                    .anchor = {0, 1}});
    guide->setMaxWidth(640);
    guide->setLineSpacing(5);
    addCloseButton(*root, {screen.width - 5, screen.height - 5}, whileAlive(this, [this] { hide(); }));
    namespaces = addList(*root, {10, 60}, 300);
    entries = addList(*root, {315, 60}, 400);
}

// Sets the three callbacks before the reload, so that the reload already uses the new ones. The
// number of lines is fixed here; when the data behind a list changes, it has to be filled again.
// The list counts positions from 1, while make_line gets an index from 0.
void GmAdjustConfigPanel::fill(CommonScrollViewSingleLayout& list, size_t lines, MakeLine make_line) {
    list.NumberOfCells = [=] { return lines; };
    list.CreateNewCell = [](double width, double height) { return make<Layout>(Size{width, height}); };
    list.UpdateCellByIndex = [make_line = std::move(make_line)](Node& cell, size_t position) {
        // A cell may still hold the line of an earlier update, which would otherwise stay beneath
        // the new one.
        cell.removeAllChildren();
        cell.addChild(make_line(position - 1));
    };
    list.reloadData();
}

void GmAdjustConfigPanel::showConfigList() {
    const auto names = loadedNamespaces(captions["Config_Gm_Show"]);
    fill(*namespaces, names.size(), whileAlive(this, [this, names](size_t index) {
        const std::string& name = names[index];
        const auto line = makeLine(namespaces->contentSize().width, name, 24);
        onClick(*line, whileAlive(this, [this, name] { onClickCfgKey(name); }));
        // Compared when the line is made, not when the list is filled, so refreshing the cells is
        // enough to move the tick.
        if (name == space)
            createSprite({.image = PathTool::getResFrame("common", "common_1043"),
                          .x = line->contentSize().width,
                          .y = LINE / 2,
                          .parent = line.get(),
                          .anchor = Point{1, 0.5}});
        return line;
    }));
}

// space has to change before the cells are refreshed, because the lines compare their names with
// it.
void GmAdjustConfigPanel::onClickCfgKey(const std::string& name) {
    showSubConfigListByKey(name);
    namespaces->resetCurrentItems(); // the tick moves
}

void GmAdjustConfigPanel::showSubConfigListByKey(const std::string& name) {
    space = name;
    const auto names = namespaceEntries(Ref<Table>(config(name)));
    const Value shown = captions["Config_Gm_Cfg_Name"][Value(name)];
    fill(*entries, names.size(), whileAlive(this, [this, names, shown](size_t index) {
        const auto line =
            makeLine(entries->contentSize().width, captionOr(shown[Value(names[index])], names[index]), 28);
        onClick(*line, whileAlive(this, [this, entry = names[index]] { showChangeLayer(entry); }));
        return line;
    }));
}

// Looks the entry up again, since the list only holds names from the time it was filled. If it is
// gone, nothing changes and entry keeps its old value. Otherwise the key and the fields of the
// previous search are cleared, so that no box for a row of another table stays on show.
void GmAdjustConfigPanel::showChangeLayer(const std::string& name) {
    const Value data = config(space) ? config(space)->get(Value(name)) : Value();
    if (data.isNothing()) return;
    entry = name;
    if (!change_layer) buildChangeLayer();
    change_layer->setVisible(true);
    search_tips->setText(keyHint(data));
    key_input->setText("");
    // With no lines make_line isn't called, so it may be null.
    fill(*fields, 0, nullptr);
}

void GmAdjustConfigPanel::buildChangeLayer() {
    const Size screen = root_wnd->contentSize();
    const auto layer = make<Layout>(screen);
    layer->setTouchEnabled(true);
    layer->setBackgroundColour(Colour{80, 80, 80});
    root_wnd->addChild(layer, 1);
    change_layer = layer;

    const double top = screen.height - HEAD - 30;
    addText(*layer, TI18N("鍵值:"), 24, {60, top});
    key_input = addBox(*layer, {220, 60}, 28, {140, top});
    addImageButton(*layer, "common_1093", {430, top}, {}, "", whileAlive(this, [this] {
        if (!key_input->text().empty()) showChangeCfgListByKey(key_input->text());
    }));
    search_tips = addText(*layer, "", 16, {60, top - 60});
    // The upper edge lies 90 below the key line, under the hint. On a screen 1280 high top is 1280
    // - 120 - 30 = 1130, so the list starts at 160 and reaches up to 1040.
    fields = addList(*layer, {60, top - 90 - LIST_HEIGHT}, 520);
    addImageButton(*layer, "common_1050", {screen.width / 2, 60}, {160, 60}, TI18N("關閉"),
                   whileAlive(this, [this] { change_layer->setVisible(false); }));
}

// Fetches the namespace anew at each search. When no row is found, a message appears and the
// fields of the last search stay listed.
void GmAdjustConfigPanel::showChangeCfgListByKey(std::string_view key) {
    const Ref<Table> row = findRow(Value(Ref(config(space)))[Value(entry)], key);
    if (!row) return message(TI18N("找不到相關配置數據"));
    std::vector<Value> keys;
    // fill asks for lines by index, so the keys go into a vector first. A field added to the row
    // later shows up after the next search.
    for (auto [name, value] : *row) keys.push_back(name);
    fill(*fields, keys.size(),
         whileAlive(this, [this, row, keys](size_t index) { return makeField(row, keys[index]); }));
}

/// A field with a box that writes what is typed into the row itself.
Ref<Node> GmAdjustConfigPanel::makeField(const Ref<Table>& row, const Value& key) {
    const Value value = row->get(key);
    const auto line = make<Layout>(Size{200, LINE});
    const auto caption =
        addText(*line, captionOr(captions["Config_Gm_Sym_Name"][Value(entry)][key], key), 24, {0, LINE / 2});
    const auto box = addBox(*line, {200, LINE}, 20, {caption->contentSize().width + 10, LINE / 2});
    box->setText(fieldText(value));
    // kind is the type the field had when the line was made, and it decides how the typed text is
    // read. Returning without an edit writes nothing, and when readTyped gives nothing the row
    // keeps its value. The handler holds the row itself and doesn't use the panel, so it needs no
    // whileAlive.
    box->on_event = [row, key, kind = value.type()](EditBox& box, EditBox::Event event) {
        if (event != EditBox::RETURNED || !box.isEdited()) return;
        const Value typed = readTyped(box.text(), kind);
        if (typed.isNothing()) return;
        row->set(key, typed);
        message("修改成功");
    };
    return line;
}

}
