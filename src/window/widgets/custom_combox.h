#pragma once

#include "platform/nodes/sprite.h"
#include "runtime/helpers/factories.h"

namespace quest {

/// Where the menu opens, as seen from the box.
enum class CustomComboxDirection { TOP = 1, BOTTOM };

struct CustomComboxOptions {
    Node* parent = nullptr;
    CustomComboxDirection direction = CustomComboxDirection::BOTTOM;
    /// That of the background if it is left out.
    std::optional<Size> combox_size;
    // Frames of a sprite sheet: the box and its arrow, the menu (which `setComboxArray` chooses anew) and
    // each of its rows.
    std::string bg_1, bg_2, bg_3, button_bg;
    template<class Visit>
    void members(Visit&& visit) {
        visit("parent", parent), visit("direction", direction), visit("combox_size", combox_size);
        visit("bg_1", bg_1), visit("bg_2", bg_2), visit("bg_3", bg_3), visit("button_bg", button_bg);
    }
};

struct ComboxItem {
    std::string label;
    template<class Visit>
    void members(Visit&& visit) {
        visit("label", label);
    }
};

struct ComboxMenu {
    /// The usual one if it is left out.
    std::string background;
    /// At least that of the widest label; that of the box if it is left out.
    std::optional<double> width;
    /// Stands in the box.
    std::string icon;
    int icon_load_type = LOADTEXT_TYPE_PLIST;
    template<class Visit>
    void members(Visit&& visit) {
        visit("background", background), visit("width", width);
        visit("icon", icon), visit("icon_load_type", icon_load_type);
    }
};

/// A box that shows the selected one of some labels. A tap opens a menu of them.
///
///     const auto sorting = make<CustomCombox>(
///         CustomComboxOptions{.parent = panel, .combox_size = Size{200, 50}});
///     sorting->setSkinType(1);
///     sorting->addCallBack([this](size_t row) { sortBy(row); });
///     sorting->setComboxArray({{TI18N("等級")}, {TI18N("戰力")}});
class CustomCombox : public Node {
public:
    explicit CustomCombox(const CustomComboxOptions& options = {});

    // The box.
    /// The usual one.
    void setSkinType(int type);
    void initComBoxView(const std::string& background, const std::string& arrow);
    void setContentSize(Size size) override;
    /// The arrow.
    void setBg2Show(bool shown);

    // The menu. What is told before `setComboxArray` shows in it.
    void setFontLabel(double size, std::optional<PaletteColour> colour = std::nullopt,
                      std::optional<PaletteColour> outline = std::nullopt);
    /// An image that lies under the selected row.
    void setSelectedBg(std::string image) { select_bg = std::move(image); }
    /// Gets the row that was selected, counted from 1.
    void addCallBack(std::function<void(size_t row)> callback) { click_call_back = std::move(callback); }
    /// Selects the first row.
    void setComboxArray(std::vector<ComboxItem> items, const ComboxMenu& menu = {});
    /// Of the menu's background.
    void setComboxBgSize(Size size);
    void setComboxMenuVisible(bool shown);
    bool isComboxMenuVisible() const { return combox_layout && combox_layout->isVisible(); }

    /// Closes the menu. Calls back before it records the selection, unless the row is selected already.
    void changeIndexHander(size_t row);

    const CustomComboxDirection direction;
    std::optional<Size> combox_size;
    std::string button_bg, select_bg;
    std::optional<int> type_index;
    double font_size = 20;
    std::optional<PaletteColour> font_color, font_outline;
    std::function<void(size_t row)> click_call_back;
    std::vector<ComboxItem> combox_list;
    std::optional<size_t> pre_select_index;

    Handle<Sprite> combox_bg, combox_right;
    Handle<Label> select_label;
    Handle<Layout> combox_layout;
    Handle<Sprite> combox_bg_3, combox_select_bg;
    std::vector<Handle<Layout>> menu_list;

private:
    Ref<Label> createText(std::string_view text) const;
    void buildMenu(const ComboxMenu& menu);
    void showIcon(const std::string& image, int load_type);
    void addRow(const Ref<Label>& label, size_t row);
    double heightOf(size_t row) const;
    Ref<Sprite> addBackground(const std::string& image, Size size, double y);

    double row_height_ = 0;
    int selections_ = 0; // so far; a callback may make another one, which then stands
    Handle<Sprite> icon_;
};

void publishCustomCombox(Names& names);

}
