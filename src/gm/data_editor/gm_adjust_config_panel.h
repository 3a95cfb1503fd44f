#pragma once

#include "gm/data_editor/config_cells.h"
#include "gm/helpers/tool_screen.h"
#include "window/lists/common_scroll_view_single_layout.h"

namespace quest {

/// The live data editor: shows the design data that is loaded, and changes single fields of its rows while
/// the game runs.
///
/// The optional file config_gm is one data literal with up to three tables: `Config_Gm_Show` names the
/// namespaces to list, `Config_Gm_Cfg_Name[namespace][table]` and `Config_Gm_Sym_Name[table][field]` give
/// captions.
class GmAdjustConfigPanel : public ToolScreen {
public:
    /// On screen at once.
    GmAdjustConfigPanel();

    /// Lists the namespaces that are loaded.
    void showConfigList();
    /// Ticks a namespace and lists its tables.
    void onClickCfgKey(const std::string& space);
    void showSubConfigListByKey(const std::string& space);
    /// Opens a table of the chosen namespace, if it is still there.
    void onClickSubCfgKey(const Value& name);
    /// Shows the layer in which a table, or a function that gives rows, is searched; or hides it.
    void showChangeLayer(bool show, const Value& entry = {}, const Value& name = {});
    /// Lists the fields of the row under a typed key, as they are now.
    void showChangeCfgListByKey(std::string_view key, const Value& name);

    /// A list on screen, and the items that its cells show.
    struct List {
        Handle<CommonScrollViewSingleLayout> view;
        Ref<Table> items = make<Table>();

        /// Without its view it does nothing.
        void show(Ref<Table> new_items);
    };
    List namespaces, entries, fields;

    Ref<Table> cur_config;
    Value cur_cfg_data;
    Handle<Layout> change_layer;
    Handle<EditBox> key_input;
    Handle<Button> search_btn, close_layer_btn;
    Handle<Label> search_tips;

private:
    void createRootWnd();
    void buildChangeLayer();
    template<class Cell>
    void buildList(List& list, Node& parent, Point position, double width,
                   std::function<void(const Value& key)> tap = nullptr);

    Value entry_name;
};

}
