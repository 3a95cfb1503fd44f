#pragma once

#include "core/names.h"
#include "platform/nodes/button.h"
#include "platform/nodes/page_view.h"
#include "platform/nodes/sprite.h"

namespace quest {

struct CustomPageViewOptions {
    Size view_size;
    /// Arrows to turn the pages with.
    bool is_arrow = false;
    /// A row of dots that shows the current page.
    bool is_light = false;
    /// Between two dots, and from the lower edge of the view.
    double light_gap = 20, light_y = 20;
    /// Until there is data.
    size_t tot_page = 2;
    template<class Visit>
    void members(Visit&& visit) {
        visit("view_size", view_size), visit("is_arrow", is_arrow), visit("is_light", is_light);
        visit("light_gap", light_gap), visit("light_y", light_y), visit("tot_page", tot_page);
    }
};

/// Pages side by side, one for each entry of a list. Its owner fills a page shortly before players can get
/// there.
///
///     const auto pages = make<CustomPageView>(
///         CustomPageViewOptions{.view_size = {600, 400}, .is_light = true});
///     pages->addCreatePageCallBack([](const Ref<Table>& skins, size_t page, Layout& layout) {
///         showSkin(layout, skins->get(page));
///     });
///     pages->setViewData(skins);
class CustomPageView : public Node {
public:
    explicit CustomPageView(const CustomPageViewOptions& options = {});
    void dispose();

    // Pages count from 1.
    void addTurnCallBack(std::function<void(size_t page)> callback) { turn_call_back = std::move(callback); }
    using CreatePage = std::function<void(const Ref<Table>& data, size_t page, Layout& layout)>;
    void addCreatePageCallBack(CreatePage callback) { create_call_back = std::move(callback); }
    /// Shows the first page. Pages that were made for earlier data stay as they are; `removeAllLayouts` first
    /// if they are to be made anew.
    void setViewData(Ref<Table> list);
    /// Brings the dots and arrows in line with the page.
    void showPage(size_t page);

    // Looks.
    void adjustLightPos(double gap = 10, double height = 10, double offset_x = 0);
    /// Puts the arrows so far outside the view.
    void adjustArrowGap(double gap);
    void adjustArrowPos(double left_x, double right_x, double y);
    /// Lets the view fade while a finger moves it, until the finger lets go.
    void MoveFadeIn();

    // These count from 0.
    void createPageItem(size_t index);
    void removePageAtIndex(size_t index);
    void removeAllLayouts();

    const Size view_size;
    const bool is_arrow, is_light;
    double light_gap, light_y;
    size_t tot_page;
    size_t cur_page = 1;
    static constexpr size_t per_page = 1;
    Ref<Table> data_list;
    Handle<PageView> page_view;
    Handle<Button> left_btn, right_btn;
    struct Light {
        Handle<Sprite> image;
        /// Whether it shows the lit frame.
        std::optional<bool> shine;
        template<class Visit>
        void members(Visit&& visit) {
            visit("image", image), visit("shine", shine);
        }
    };
    std::vector<Light> lights;
    std::function<void(size_t page)> turn_call_back;
    CreatePage create_call_back;
    /// Whether the last touch was one that fades the view.
    bool cur_Location = false;

private:
    void showArrow();
    Handle<Button> addArrow(double x, int direction);
    void enableArrow(const Handle<Button>& arrow, bool enabled);
    void showLight();
    void turned();
    void fade(const Touch& touch);
};

void publishCustomPageView(Names& names);

}
