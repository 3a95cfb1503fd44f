/*
 * Shows the entries of one table as rows that can be edited, removed or opened. `variables` keeps
 * the place in the nested tables; whenever it moves or the filter changes, updateInfo() copies the
 * table and the matching keys into members and starts the rows afresh. Both making and removing
 * rows is spread over timed steps: createItems() eats up `keys`, and doDel() works through
 * `delList`. setUp() has to run before the labels and the filter are used, which open() sees to.
 */
#include "gm/inspectors/debug_ui_var.h"

#include "core/build_globals.h"
#include "core/log.h"
#include "core/modules.h"
#include "gm/helpers/tool_buttons.h"
#include "gm/helpers/value_texts.h"
#include "gm/inspectors/debug_ui_helper.h"
#include "runtime/helpers/factories.h"
#include "runtime/helpers/timing.h"
#include "runtime/view_manager.h"
#include "services/path_tool.h"

namespace quest {

namespace {

constexpr Colour BLACK = {0, 0, 0};
constexpr double ROW_HEIGHT = 35, TEXT_Y = 7;

Ref<Label> addText(Node& parent, std::string_view text, Point position, Point anchor = {}) {
    const auto label = createWithSystemFont(text, build().DEFAULT_FONT, 16);
    label->setTextColour(BLACK);
    label->setAnchor(anchor);
    label->setPosition(position);
    parent.addChild(label);
    return label;
}

Ref<EditBox> addBox(Node& parent, Size size, double font_size, Point position,
                    std::function<void(const std::string& text)> entered) {
    constexpr size_t LONGEST = 18;
    const auto box = createEditBox({.parent = &parent,
                                    .background = PathTool::getResFrame("common", "common_1048"),
                                    .size = size,
                                    .font_colour = 5,
                                    .font_size = font_size,
                                    .placeholder_colour = 1,
                                    .placeholder_size = font_size,
                                    .placeholder = "name",
                                    .position = position,
                                    .max_length = LONGEST,
                                    .load_type = LOADTEXT_TYPE_PLIST});
    box->setAnchor({0, 0});
    box->on_event = [entered = std::move(entered)](EditBox& box, EditBox::Event event) {
        if (event == EditBox::RETURNED) entered(box.text());
    };
    backPlaceholder(*box, {120, 90, 60});
    return box;
}

void addRowButton(Node& row, std::string_view title, double x, std::function<void()> tap) {
    // The position is the right edge of the button, so callers count back from the end of the row.
    addTextButton(row, title, {x, 0}, {30, ROW_HEIGHT}, 14, std::move(tap))->setAnchor({1, 0});
}

}

void DebugUIVar::setUp() {
    if (root && root->parent()) return;
    initUI();
    updateInfo();
}

void DebugUIVar::initUI() {
    // A run of doDel() waits on the container of its own panel. The new panel has another
    // container, and with the flag still up deleteObj() would not start a run there.
    deling = false;
    const Size screen = {build().SCREEN_WIDTH, build().SCREEN_HEIGHT};
    const auto whole = make<Layout>(Size{screen.width + 200, screen.height + 200});
    ViewManager::getInstance().addToLayerByTag(whole, ViewMgrTag::DEBUG_TAG, 100);
    root = whole;

    const auto panel = addToolPanel(*whole, {700, 460});
    container = panel;

    label_var = addText(*panel, "", {10, 440});
    label_info = addText(*panel, "", {10, 415});
    finder = addBox(*panel, {250, 25}, 26, {330, 415}, [this](const std::string&) { updateInfo(); });
    const auto addWay = [&](std::string_view title, double x, bool (VariableList::*way)()) {
        const auto button = addTextButton(*panel, title, {x, 415}, {30, 25}, 14, [this, way] { go(way); });
        button->setAnchor({0, 0});
        return button;
    };
    root_btn = addWay("root", 665, &VariableList::toRoot);
    parent_btn = addWay("父層", 630, &VariableList::toParent);
    back_btn = addWay("返回", 595, &VariableList::back);
    close_btn = addCloseButton(*panel, {698, 470}, {30, 30}, [this] { close(); }); // ends above "root"
    var_layer = createScrollView(680, 403, 3, 10, panel.get());
}

void DebugUIVar::open(const Value& table) {
    // Comes first, since updateInfo() needs the panel and does nothing without a root.
    setUp();
    root->setVisible(true);
    if (variables.open(table)) updateInfo();
}

void DebugUIVar::close() {
    if (root) root->setVisible(false);
}

void DebugUIVar::go(bool (VariableList::*way)()) {
    // When the step reports false, the filter and the rows stay. Otherwise the filter is emptied,
    // or it would hide entries of the table just reached.
    if (!(variables.*way)()) return;
    finder->setText("");
    updateInfo();
}

void DebugUIVar::updateInfo() {
    if (!root) return;
    list = variables.table();
    label_var->setText(variables.pathText());
    auto entries = variables.entries(finder->text());
    // A queue of its own that createItems() empties, which is why the counts below come from
    // `entries`.
    keys.assign(entries.keys.begin(), entries.keys.end());
    label_info->setText("變量數量:" + std::to_string(entries.keys.size()) + " function:" +
                        std::to_string(entries.functions) + " table:" + std::to_string(entries.tables));

    // The old rows vanish at once but are taken apart later, so the new ones can already take
    // their place.
    deleteObj(itemContainer.get());
    // 20 keys need 700, and the first row then lies at 665. A few keys get the height of the view,
    // so that they begin at its top.
    y = std::max(ROW_HEIGHT * static_cast<double>(keys.size()), var_layer->contentSize().height);
    var_layer->setInnerSize({var_layer->contentSize().width, y});
    const auto rows = make<Layout>();
    var_layer->content().addChild(rows);
    itemContainer = rows;
    createItems();
}

// Makes five rows and leaves the rest for the next step, so 12 keys take three steps of 5, 5 and
// 2. The queue, the height reached and the container are members, and each step goes on from
// there.
void DebugUIVar::createItems() {
    constexpr int ROWS_A_STEP = 5;
    for (int row = 0; row < ROWS_A_STEP && !keys.empty(); ++row) {
        const auto item = createItem(keys.front());
        keys.pop_front();
        item->setPosition({0, y -= ROW_HEIGHT});
        itemContainer->addChild(item);
    }
    if (!keys.empty()) delayRun(itemContainer.get(), 0.015, [this] { createItems(); });
}

Ref<Layout> DebugUIVar::createItem(const Value& key) {
    const double width = var_layer->contentSize().width;
    const Value value = list[key];
    const auto row = make<Layout>(Size{width, ROW_HEIGHT});
    const auto name = addText(*row, variableText(key), {200, TEXT_Y}, {1, 0});
    shrinkToFit(*name, 195);
    addValue(*row, key, value);
    addSecondButton(*row, key, value);

    const bool modules = list == Value(theModules().loaded);
    // The button keeps the table it was made for, because `list` changes when the browser moves
    // on. For the loaded modules the entry is emptied before require() is called with its name,
    // and the rows are not rebuilt.
    addRowButton(*row, modules ? "重載" : "刪除", width - 5, [this, table = list, key, modules] {
        assign(table, key, {});
        if (modules) return void(theModules().require(key.text()));
        updateInfo();
    });
    return row;
}

void DebugUIVar::addValue(Layout& row, const Value& key, const Value& value) {
    // A table has to be small enough to be written out in full; functions and objects are shown as
    // plain text.
    const bool editable =
        value.table() ? checkVarLen(*value.table()).has_value() : !value.function() && !value.object();
    if (!editable) return void(addText(row, variableText(value), {210, TEXT_Y}));
    // The kind is that of the value when the row was made. For a number, "12" is stored as a
    // number, while "abc" reads as nothing and leaves the entry alone. An entry can thus not be
    // removed by typing.
    const auto store = [table = list, key, kind = value.type()](const std::string& text) {
        if (const Value typed = readTyped(text, kind); !typed.isNothing()) assign(table, key, typed);
    };
    addBox(row, {250, ROW_HEIGHT}, 14, {210, 0}, store)->setText(variableText(value));
}

void DebugUIVar::addSecondButton(Layout& row, const Value& key, const Value& value) {
    const double x = var_layer->contentSize().width - 65;
    if (const Handle<Node> node = value.object<Node>()) {
        addRowButton(row, "調試", x, [node] {
            // The node may have gone since the row was made.
            if (!node) return;
            auto& inspector = DebugUIHelper::getInstance(node.get());
            // Needed because getInstance() takes the node only on its first call.
            inspector.setNewObj(node.get());
            inspector.open();
        });
    } else if (kindName(value) == "table") {
        addRowButton(row, "打開", x, [this, key] {
            variables.enter(key);
            finder->setText("");
            updateInfo();
        });
    }
}

void DebugUIVar::deleteObj(Node* node) {
    if (!node) return;
    node->setVisible(false);
    delList.push_back(node);
    // The flag lets only one chain of doDel() run; rows added meanwhile are reached by the chain
    // under way.
    if (!std::exchange(deling, true)) doDel();
}

// Takes away ten rows at a time, and a container with fewer than ten left goes as a whole: 23 rows
// take steps of 10, 10 and 3. A container that is already gone is just dropped from the list. The
// run after the last one finds the list empty and lowers the flag.
void DebugUIVar::doDel() {
    constexpr size_t ROWS_A_STEP = 10;
    if (delList.empty()) return void(deling = false);
    Node* rows = delList.front().get();
    if (!rows || rows->children().size() < ROWS_A_STEP) {
        if (rows) rows->removeFromParent();
        delList.pop_front();
        Debug::info("===================== " + std::to_string(delList.size()));
    } else {
        for (size_t row = 0; row < ROWS_A_STEP; ++row) rows->removeChild(rows->children().front().get());
    }
    delayRun(container.get(), 0.02, [this] { doDel(); });
}

}
