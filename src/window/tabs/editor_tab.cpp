/*
 * Turns a set of existing buttons into tabs of which one is selected. The constructor numbers them
 * from 1 by tag, and a touch that ends on one leads to selectIndex(), which swaps images, runs the
 * style callbacks and then tells the select callback the new and the last index. An index of 0
 * stands for no selection. The default is selected only when setSelectCallback() is called, so
 * that the callback hears of it.
 */
#include "window/tabs/editor_tab.h"

#include "platform/graphics/sheets.h"
#include "platform/scene/touch.h"

namespace quest {

EditorTab::EditorTab(const std::vector<Handle<Button>>& buttons, std::vector<std::string> images,
                     std::optional<int> default_index)
    : tab_btn_list(buttons), tab_type_list(std::move(images)), default_index(default_index.value_or(0)) {
    int tag = 0;
    for (const Handle<Button>& button : tab_btn_list) {
        // Missing buttons are counted too, so that a tag always matches the position in the list.
        ++tag;
        if (!button) continue;
        button->setTag(tag);
        button->setTouchEnabled(true);
        button->on_touch = [self = Ref(this)](Node& sender, const Touch& touch) {
            // A touch on the selected tab is ignored here only; selectIndex() itself runs again
            // for the same index and then reports it as the last one too.
            if (touch.phase == Touch::ENDED && sender.tag() != self->select_index)
                self->selectIndex(sender.tag());
        };
    }
}

// The buttons keep their handlers, but a later touch finds no buttons to change and no callback to
// run.
void EditorTab::deleteMe() {
    tab_btn_list.clear();
    tab_type_list.clear();
    select_cb = nullptr;
}

void EditorTab::setSelectCallback(SelectCallback callback) {
    select_cb = std::move(callback);
    // Every new callback selects the default again, even if another tab was chosen meanwhile.
    if (default_index != 0) selectIndex(default_index);
}

void EditorTab::selectIndex(int index) {
    // Stored before any callback runs, so they find the new index. An index outside the list
    // unselects all buttons and is still reported.
    const int last = std::exchange(select_index, index);
    const auto buttons = tab_btn_list; // a callback may end the tabs
    for (int position = 1; position <= static_cast<int>(buttons.size()); ++position) {
        loadBtnTexture(buttons[position - 1].get(), position == index);
        runStyle(buttons[position - 1], position == index);
    }
    if (const auto callback = select_cb) callback(index, last);
}

void EditorTab::setTabStypeCb(StyleCallback selected, StyleCallback unselected) {
    stypeSelectedCb = std::move(selected);
    stypeUnSelectedCb = std::move(unselected);
    // Styles that come after a selection are applied at once; otherwise the first selection does
    // it.
    if (select_index == 0) return;
    for (int position = 1; position <= static_cast<int>(tab_btn_list.size()); ++position)
        runStyle(tab_btn_list[position - 1], position == select_index);
}

void EditorTab::runStyle(const Handle<Button>& button, bool selected) const {
    const auto& style = selected ? stypeSelectedCb : stypeUnSelectedCb;
    if (button && style) style(*button);
}

void EditorTab::loadBtnTexture(Button* button, bool selected) const {
    // The flag serves as the position: image 0 is for unselected, image 1 for selected. With fewer
    // than two images the buttons keep their own.
    if (button && tab_type_list.size() >= 2)
        button->setNormalImage(theSheets().frame(tab_type_list[selected]));
}

void publishEditorTab(Names& names) {
    names.type<EditorTab>("EditorTab")
        .constructor<std::vector<Handle<Button>>, std::vector<std::string>, std::optional<int>>()
        .property("tab_list", [](EditorTab& tab) { return tab.tab_btn_list; })
        .field("tab_btn_list", &EditorTab::tab_btn_list)
        .field("tab_type_list", &EditorTab::tab_type_list)
        .field("default_index", &EditorTab::default_index)
        .field("select_index", &EditorTab::select_index)
        .field("select_cb", &EditorTab::select_cb)
        .field("stypeSelectedCb", &EditorTab::stypeSelectedCb)
        .field("stypeUnSelectedCb", &EditorTab::stypeUnSelectedCb)
        .method("setSelectCallback", &EditorTab::setSelectCallback)
        .method("selectIndex", &EditorTab::selectIndex)
        .method("setTabStypeCb", &EditorTab::setTabStypeCb)
        .method("loadBtnTexture", &EditorTab::loadBtnTexture)
        .method("deleteMe", &EditorTab::deleteMe);
}

}
