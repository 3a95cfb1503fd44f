/*
 * Keeps a row or column of radio buttons and the position of the selected one. setRadioArray turns
 * entries into buttons, places them and selects the first; a finished touch on a button ends in
 * setSelectByIndex, which moves the mark, repaints the titles, calls back and only then records
 * the position. tab_array and btn_list run in parallel: position n, counted from 1, is index n - 1
 * in both.
 */
#include "window/tabs/radio_group.h"

#include "platform/scene/touch.h"

namespace quest {

namespace {

constexpr double OUTLINE_WIDTH = 2;

void colourTitle(RadioButton& button, std::optional<Colour> outline, std::optional<Colour> text) {
    // A colour left out changes nothing: without a select_color a title stays in the colour it had
    // before.
    if (outline) button.enableOutline(*outline, OUTLINE_WIDTH);
    if (text) button.setTitleColor(*text);
}

}

RadioGroup::RadioGroup(const RadioGroupOptions& options)
    : changeItemByIndex(options.on_change), direction(options.direction), space_offset(options.spacing) {
    if (options.parent) options.parent->addChild(this);
    // Selects the first button and so calls on_change while the constructor still runs; the
    // callback is in its field by then.
    if (!options.entries.empty()) setRadioArray(options.entries);
}

void RadioGroup::DeleteMe() {
    btn_list.clear();
    removeAllChildren();
    removeFromParent();
}

void RadioGroup::setRadioArray(std::vector<RadioEntry> entries) {
    tab_array = std::move(entries);
    btn_list.clear();
    removeAllChildren();
    if (tab_array.empty()) return;
    for (const RadioEntry& entry : tab_array) btn_list.push_back(createButton(entry, btn_list.size() + 1));
    // Needs all the buttons, as the place of the first one in a column depends on the height of
    // the rest.
    layOut();
    setSelectByIndex(1);
}

Ref<RadioButton> RadioGroup::createButton(const RadioEntry& entry, size_t position) {
    const auto button = make<RadioButton>(RadioButtonOptions{.parent = this,
                                                             .background = entry.background,
                                                             .mark = entry.select_path,
                                                             .label = entry.label,
                                                             .gap = entry.font_offset,
                                                             .dir = entry.dir,
                                                             .font_size = font_size.value_or(25)});
    button->setTitleColor(entry.unselect_color.value_or(Colour()));
    // An unnamed button is named by its position, so getBtnByName finds the second one by the
    // number 2.
    button->setName(entry.name.isNothing() ? Value(position) : entry.name);
    // Only the end of a touch selects. The handler calls into the group, hence whileAlive, and
    // holds a position instead of the button.
    button->on_touch = whileAlive(this, [this, position](Node&, const Touch& touch) {
        if (touch.phase == Touch::ENDED) setSelectByIndex(position);
    });
    return button;
}

// Each side is chosen on its own: an entry with only a width of 120 still takes the height of its
// button.
Size RadioGroup::slotOf(size_t index) const {
    const Size size = btn_list[index]->contentSize();
    return {tab_array.at(index).width.value_or(size.width), tab_array.at(index).height.value_or(size.height)};
}

// Measures first and places after, since a column is filled from the top down. With heights 30 and
// 40 and a space_offset of 10 the total is 90, and the buttons stand at y = 50 and y = 0; the
// space is counted once for each button, the last included.
void RadioGroup::layOut() {
    const bool is_vertical = direction == RadioGroupDir::vertical;
    Size size;
    for (size_t index = 0; index < btn_list.size(); ++index) {
        const Size slot = slotOf(index);
        size = is_vertical ? Size{std::max(size.width, slot.width), size.height + slot.height + space_offset}
                           : Size{size.width + slot.width + space_offset, std::max(size.height, slot.height)};
    }
    setContentSize(size);

    double x = 0, y = size.height;
    for (size_t index = 0; index < btn_list.size(); ++index) {
        const Size slot = slotOf(index);
        if (is_vertical) y -= slot.height + space_offset;
        btn_list[index]->setPosition({x, is_vertical ? y : 0});
        if (!is_vertical) x += slot.width + space_offset;
    }
}

void RadioGroup::setSelectByIndex(std::optional<size_t> position, Report report) {
    const int count = static_cast<int>(btn_list.size());
    for (size_t index = 0; index < btn_list.size(); ++index) {
        // Goes by the marks and not by per_select_index, so a mark set on a button directly is
        // cleared as well.
        if (!btn_list[index] || !btn_list[index]->isSelected()) continue;
        const RadioEntry& entry = tab_array.at(index);
        btn_list[index]->setSelected(false);
        // One below the selected button: of three, the new one gets 3 and the one it replaces 2.
        btn_list[index]->setOrder(count - 1);
        colourTitle(*btn_list[index], entry.unselect_outline, entry.unselect_color);
    }
    if (RadioButton* next = position ? getBtnByIndex(*position) : nullptr) {
        const RadioEntry& entry = tab_array.at(*position - 1);
        next->setSelected(true);
        next->setOrder(count);
        colourTitle(*next, entry.select_outline, entry.select_color);
    }
    // A callback may select again. If this call is number 5 and the one inside it 6, the inner one
    // records its position, and the outer one then finds 6 and records nothing.
    const int selection = ++selections_;
    if (report == TELL) {
        // per_select_index still holds the previous position, which tells a repeat from a change
        // and which the callback can read. The copy keeps the function alive if the callback
        // replaces the field.
        const ChangeItem callback = position == per_select_index ? curItemByIndex : changeItemByIndex;
        if (callback) callback(position);
    }
    if (selection == selections_) per_select_index = position;
}

void RadioGroup::unSelectedRadio() {
    RadioButton* selected = getSelectedRadio();
    if (!selected) return;
    selected->setSelected(false);
    // With the record gone, choosing the same button again counts as a change.
    per_select_index = std::nullopt;
}

RadioButton* RadioGroup::getBtnByName(const Value& name) const {
    for (const Handle<RadioButton>& button : btn_list)
        if (button && button->getName() == name) return button.get();
    return nullptr;
}

RadioButton* RadioGroup::getBtnByIndex(size_t position) const {
    return position >= 1 && position <= btn_list.size() ? btn_list[position - 1].get() : nullptr;
}

RadioButton* RadioGroup::getSelectedRadio() const {
    // Goes by the record, so during a callback this is still the button selected before.
    return per_select_index ? getBtnByIndex(*per_select_index) : nullptr;
}

void RadioGroup::setTitleSize(double size) {
    font_size = size;
    for (const Handle<RadioButton>& button : btn_list)
        if (button) button->setFontSize(size);
}

void RadioGroup::setTitleColor(Colour colour) {
    // The entries keep their own colours, which come back as the selection moves.
    for (const Handle<RadioButton>& button : btn_list)
        if (button) button->setTitleColor(colour);
}

void RadioGroup::setChangeItemByIndex(ChangeItem callback) {
    if (callback) changeItemByIndex = std::move(callback);
}

void publishRadioGroup(Names& names) {
    names.set("RadioGroupDir", Table::record({{"vertical", 1}, {"horizontal", 2}}));
    names.type<RadioGroup, Node>("RadioGroup")
        .constructor<RadioGroupOptions>()
        .field("direction", &RadioGroup::direction)
        .field("space_offset", &RadioGroup::space_offset)
        .field("tab_array", &RadioGroup::tab_array)
        .field("changeItemByIndex", &RadioGroup::changeItemByIndex)
        .field("curItemByIndex", &RadioGroup::curItemByIndex)
        .field("btn_list", &RadioGroup::btn_list)
        .field("per_select_index", &RadioGroup::per_select_index)
        .field("font_size", &RadioGroup::font_size)
        .method("setRadioArray", &RadioGroup::setRadioArray)
        .method("setSelectByIndex",
                [](RadioGroup& group, std::optional<size_t> position, const Value& silent) {
                    // Any third argument that is not nothing silences the call.
                    group.setSelectByIndex(position,
                                           silent.isNothing() ? RadioGroup::TELL : RadioGroup::SILENT);
                })
        .method("getSelectIndex", &RadioGroup::getSelectIndex)
        .method("setChangeItemByIndex", &RadioGroup::setChangeItemByIndex)
        .method("setTitleSize", &RadioGroup::setTitleSize)
        .method("setTitleColor", &RadioGroup::setTitleColor)
        .method("getBtnByName", &RadioGroup::getBtnByName)
        .method("getBtnByIndex", &RadioGroup::getBtnByIndex)
        .method("getSelectedRadio", &RadioGroup::getSelectedRadio)
        .method("unSelectedRadio", &RadioGroup::unSelectedRadio)
        .method("DeleteMe", &RadioGroup::DeleteMe);
}

}
