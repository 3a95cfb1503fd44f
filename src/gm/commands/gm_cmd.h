#pragma once

#include "gm/commands/debug_actions.h"
#include "gm/commands/gm_messages.h"
#include "gm/commands/gm_panel.h"
#include "gm/commands/tap_watch.h"
#include "gm/data_editor/gm_adjust_config_panel.h"
#include "platform/nodes/button.h"
#include "platform/nodes/edit_box.h"
#include "runtime/helpers/colours.h"

namespace quest {

/// The game-master tools: a button on a layer above the game, with a command box beside it and a panel of
/// commands below it. There is one for the whole run.
class GmCmd : public Singleton<GmCmd> {
public:
    GmCmd();

    /// Puts everything on its layer, once. The button shows only while the tools are on.
    void add_gm_button(Layout& gm_layer);
    /// Carries out what a player types behind "@" in the chat, if it is one of the codes of this build, and
    /// answers whether it was.
    bool show_from_chat(std::string_view text);
    void show();

    /// Runs the line in the command box and keeps it in the history; see gm/commands/command_line.h.
    void gm_callback(EditBox& box);
    /// Puts an older (-1) or a newer (1) line into the command box.
    void changeGm(int step);
    /// Puts a table into the command box, as code.
    void log(const Table& table);
    /// Opens the live data editor.
    void showConfigPanel();

    GmPanel panel;
    GmMessages messages;
    TapWatch taps;
    DebugActions actions;

    // Owned, so that they last as long as the tools, whatever a script takes off the screen.
    Ref<Layout> root_wnd;
    Ref<Button> open_button;
    Ref<EditBox> gm_editbox;

    /// The lines that were run, {msg = line}, the oldest first.
    Ref<Table> edit_list;
    int edit_list_index = 0;
    int edit_max = 10;

    /// Whether the button is being dragged, and when the finger came down on it.
    bool in_move = false;
    double touch_time = 0;

    Ref<GmAdjustConfigPanel> config_panel;

private:
    void addCommandBox();
    void remember(const std::string& line);
    void touchButton(Node& button, const Touch& touch);
};

/// A plain button of the tools. It hands on every phase of a touch.
Ref<Button> addGmButton(Node& parent, std::string_view caption, Point position, int depth, ButtonTap tap,
                        PaletteColour colour = 100, std::string_view frame = "common_1017");

}
