#pragma once

#include "window/tabs/radio_button.h"

namespace quest {

enum class RadioGroupDir { vertical = 1, horizontal };

/// One button of a group. What is left out has its default.
struct RadioEntry {
    /// Frames of a sprite sheet.
    std::string background, select_path;
    std::string label;
    double font_offset = 10;
    RadioButtonDir dir = RadioButtonDir::RIGHT;
    /// White at first, where there is none.
    std::optional<Colour> unselect_color;
    std::optional<Colour> select_color;
    std::optional<Colour> unselect_outline, select_outline;
    /// What the button takes in the layout instead of its own size.
    std::optional<double> width, height;
    /// By which the button is found; its position if there is none.
    Value name;
    template<class Visit>
    void members(Visit&& visit) {
        visit("background", background), visit("select_path", select_path), visit("label", label);
        visit("font_offset", font_offset), visit("dir", dir);
        visit("unselect_color", unselect_color), visit("select_color", select_color);
        visit("unselect_outline", unselect_outline), visit("select_outline", select_outline);
        visit("width", width), visit("height", height), visit("name", name);
    }
};

/// Gets the position that was selected, counted from 1, or nothing once there is none.
using ChangeItem = std::function<void(std::optional<size_t> position)>;

struct RadioGroupOptions {
    Node* parent = nullptr;
    RadioGroupDir direction = RadioGroupDir::horizontal;
    double spacing = 10;
    std::vector<RadioEntry> entries;
    ChangeItem on_change;
    template<class Visit>
    void members(Visit&& visit) {
        visit("parent", parent), visit("direction", direction), visit("spacing", spacing);
        visit("entries", entries), visit("on_change", on_change);
    }
};

/// Radio buttons in a row or a column, of which one is selected:
///
///     make<RadioGroup>(RadioGroupOptions{
///         .parent = panel,
///         .entries = {{.background = "check_box", .select_path = "check_mark", .label = TI18N("普通")},
///                     {.background = "check_box", .select_path = "check_mark", .label = TI18N("困難")}},
///         .on_change = [this](std::optional<size_t> level) { showStages(*level); }});
class RadioGroup : public Node {
public:
    explicit RadioGroup(const RadioGroupOptions& options = {});
    void DeleteMe();

    /// New buttons in place of those before; selects the first one.
    void setRadioArray(std::vector<RadioEntry> entries);

    enum Report { TELL, SILENT };
    /// Calls back before it records the selection. Only the selected button again is told elsewhere, by
    /// `curItemByIndex`.
    void setSelectByIndex(std::optional<size_t> position, Report report = TELL);
    std::optional<size_t> getSelectIndex() const { return per_select_index; }
    /// Clears the selection without a word.
    void unSelectedRadio();

    RadioButton* getBtnByName(const Value& name) const;
    RadioButton* getBtnByIndex(size_t position) const;
    RadioButton* getSelectedRadio() const;

    void setTitleSize(double size);
    void setTitleColor(Colour colour);
    /// An empty one is ignored.
    void setChangeItemByIndex(ChangeItem callback);

    ChangeItem changeItemByIndex, curItemByIndex;
    RadioGroupDir direction;
    double space_offset;
    /// Of buttons that are built later.
    std::optional<double> font_size;
    std::vector<RadioEntry> tab_array;
    std::vector<Handle<RadioButton>> btn_list;
    std::optional<size_t> per_select_index;

private:
    Ref<RadioButton> createButton(const RadioEntry& entry, size_t position);
    Size slotOf(size_t index) const;
    void layOut();

    int selections_ = 0; // so far; a callback may make another one, which then stands
};

void publishRadioGroup(Names& names);

}
