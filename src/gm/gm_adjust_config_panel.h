#pragma once

#include "gm/tool_screen.h"
#include "platform/nodes/edit_box.h"
#include "window/lists/common_scroll_view_single_layout.h"

namespace quest {

/// The live data editor: shows the design data that is loaded, and changes single fields of its rows while
/// the game runs.
class GmAdjustConfigPanel : public ToolScreen {
public:
    /// On screen at once.
    GmAdjustConfigPanel();

    /// Lists the tables of a namespace.
    void showSubConfigListByKey(const std::string& space);
    /// Opens a table, or a function that gives rows, to search in.
    void showChangeLayer(const std::string& entry);
    /// Lists the fields of the row under a typed key.
    void showChangeCfgListByKey(std::string_view key);

    Handle<Layout> change_layer;
    Handle<CommonScrollViewSingleLayout> namespaces, entries, fields;
    Handle<EditBox> key_input;
    Handle<Label> search_tips;

private:
    /// One line of a list, made by the caller's function.
    using MakeLine = std::function<Ref<Node>(size_t index)>;
    static void fill(CommonScrollViewSingleLayout& list, size_t lines, MakeLine make_line);

    void createRootWnd();
    void buildChangeLayer();
    void showConfigList();
    void onClickCfgKey(const std::string& space);
    Ref<Node> makeField(const Ref<Table>& row, const Value& key);

    /// What the optional file config_gm says: which namespaces to show, and captions in place of names.
    Value captions;
    std::string space;
    std::string entry;
};

}
