#pragma once

#include "gm/inspectors/memory_monitor.h"
#include "gm/inspectors/recent_output.h"
#include "gm/previews/adjust_bezier_panel.h"

#include <vector>

namespace quest {

/// What the first list of the panel does on this device, without the server.
class DebugActions {
public:
    struct Action {
        std::string_view caption;
        std::string_view name;
        void (DebugActions::*run)();
    };
    /// In the order of the panel.
    static const std::vector<Action> LIST;

    // What goes on in the client.

    void dumpTextureInfo() { memory.dumpTextureInfo(); }
    void dumpCachedTextureInfo();
    void showSysSize();
    void showOutput() { output.show(); }
    void getNodeTotal();
    /// How many nodes the GM button is made of, with all that hangs on it.
    static int getButtonNodeTotal();
    void checkInEmulator();
    /// Adds what was loaded in this run to the list of what new players fetch first.
    void saveResourcesList();

    // The screen.

    void ui();
    void closeMe();
    void closeFPS();
    /// Taps anywhere, five times a second, until it is called again.
    void random_click();
    void takePhoto();
    // Each captures the screen first.
    void savePhoto();
    void wx_share();
    void wx_share_url();

    // Code and connection.

    /// Loads all design data and every module of the game again.
    void hot_fix();
    /// Loads the modules again that the module table names.
    void reloadModules();
    void clearVerFile();
    void disconnect();
    void reconnect();
    void net_ping();

    // Other panels, and features.

    void ui_debug();
    void ui_var();
    void showBezierPos();
    void battle_debug();
    void exitbattle();
    void openCustomWindow();
    void join_qq();
    void testPerfer();
    /// Shows the filters of the feature layer, or takes them away again.
    void lj();
    void nothing() {}

    Ref<AdjustBezierPanel> bezierPanel;
    MemoryMonitor memory;
    RecentOutput output;
    std::optional<int> start_click_time; // the timer of the random taps
    bool is_auto = true;                 // whether the frame rate shows

private:
    /// Where the screen was captured to, or nothing after a failure.
    std::optional<std::string> captureScreen();

    std::vector<Ref<Node>> filtered_;
};

}
