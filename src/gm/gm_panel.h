#pragma once

#include "platform/nodes/button.h"
#include "platform/nodes/scroll_view.h"

namespace quest {

/// The panel of commands that hangs below the GM button. Most of them are rows of `Config.GmData.data_list`:
/// tapped, a row sends its command to the server or opens the list of further rows that it names.
class GmPanel {
public:
    // Sizes of the panel, of what scrolls in it, and of a button.
    static constexpr double view_width = 620, view_height = 360, view_in_height = 750;
    static constexpr double button_width = 102, button_height = 59;

    /// Hangs the empty, hidden panel below the button.
    void build(Button& open_button);
    /// Opens or closes it. Its buttons are made when it first opens.
    void toggle();
    void hide();

    Handle<ScrollView> scroll_view;
    /// Taps by caption; the rows that are tapped most stand in a list of their own from the next start on.
    Ref<Table> button_click_time;

private:
    struct Entry {
        std::string caption;
        std::function<void(Button&)> tap;
    };
    using Entries = std::vector<Entry>;

    void init_button();
    Entries basicActions() const;
    /// The rows, up to one that isn't there.
    Entries rows(const Value& ids);
    Value frequentRows() const;

    /// Shows or hides the list that belongs to a button, and hides that of any other.
    void showGmList(Button& sender, size_t count, const Entries& entries);
    Ref<Layout> buildList(Button& sender, size_t count, const Entries& entries);
    void addButtons(Node& parent, const Entries& entries, size_t columns, double top, int depth);
    void makeRoom(double height);

    void tapRow(Button& button, const Value& row);
    void count(Button& button, const std::string& caption);
    double taps(std::string_view caption) const { return button_click_time->get(caption).number(); }

    bool is_init_button = false;
    Handle<Button> last_sender;
};

}
