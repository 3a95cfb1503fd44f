#pragma once

#include "gm/inspectors/variable_list.h"
#include "platform/nodes/button.h"
#include "platform/nodes/edit_box.h"
#include "platform/nodes/scroll_view.h"

#include <deque>

namespace quest {

/// The variable browser: lists a table of the running program, its own global table at first, and lets
/// developers go through it, change it and load modules again.
class DebugUIVar : public Singleton<DebugUIVar> {
public:
    /// Builds the panel unless it stands; somebody may have cleared its layer.
    void setUp();

    /// Shows the panel, with another table if one is given. The same table keeps its place and its rows.
    void open(const Value& root = {});
    void close();
    /// Lists the table anew.
    void updateInfo();

    Handle<Layout> root, container, itemContainer;
    Handle<Label> label_var, label_info;
    Handle<Button> close_btn, root_btn, parent_btn, back_btn;
    Handle<EditBox> finder;
    Handle<ScrollView> var_layer;
    VariableList variables;

private:
    void initUI();
    /// Moves to another table.
    void go(bool (VariableList::*way)());

    // Rows come and go a few at a time, so that a long list holds up no frame.
    void createItems();
    Ref<Layout> createItem(const Value& key);
    void addValue(Layout& row, const Value& key, const Value& value);
    void addSecondButton(Layout& row, const Value& key, const Value& value);
    void deleteObj(Node* node);
    void doDel();

    Value list;
    std::deque<Value> keys;
    double y = 0;
    std::deque<Handle<Node>> delList;
    bool deling = false;
};

}
