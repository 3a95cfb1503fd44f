#pragma once

#include "platform/nodes/button.h"

namespace quest {

/// Makes tabs of buttons that a layout has already. It lives as long as the buttons.
class EditorTab : public Object {
public:
    /// The two images, frames of a sprite sheet, are those of an unselected and of a selected button.
    explicit EditorTab(const std::vector<Handle<Button>>& buttons, std::vector<std::string> images = {},
                       std::optional<int> default_index = std::nullopt);
    void deleteMe();

    /// Gets the new and the last index, counted from 1; 0 is none.
    using SelectCallback = std::function<void(int index, int last)>;
    /// Selects the default button, if there is one.
    void setSelectCallback(SelectCallback callback);
    /// Calls back for the selected one too.
    void selectIndex(int index);

    using StyleCallback = std::function<void(Button& button)>;
    void setTabStypeCb(StyleCallback selected, StyleCallback unselected);
    void loadBtnTexture(Button* button, bool selected) const;

    std::vector<Handle<Button>> tab_btn_list;
    std::vector<std::string> tab_type_list;
    int default_index;
    int select_index = 0;
    SelectCallback select_cb;
    StyleCallback stypeSelectedCb, stypeUnSelectedCb;

private:
    void runStyle(const Handle<Button>& button, bool selected) const;
};

void publishEditorTab(Names& names);

}
