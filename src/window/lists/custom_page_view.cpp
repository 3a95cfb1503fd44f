/*
 * Shows a table of data as pages side by side and makes their layouts step by step: setViewData
 * makes the first two, and a turn to the last page made schedules the one after it. The inner page
 * view reports turns to turned, which moves cur_page, tells the owner and lets showPage bring dots
 * and arrows in line. Indexes into the page view count from 0, while cur_page, showPage and the
 * callbacks count from 1. Owners set their callbacks before setViewData, because it calls them
 * right away.
 */
#include "window/lists/custom_page_view.h"

#include "platform/scene/touch.h"
#include "runtime/helpers/factories.h"
#include "runtime/helpers/node_filters.h"
#include "runtime/helpers/node_guards.h"
#include "runtime/helpers/timing.h"
#include "services/path_tool.h"

namespace quest {

namespace {

constexpr double ARROW_INSET = 28;
// Taken as the width of each dot when the row is laid out; the image itself isn't measured.
constexpr double LIGHT_WIDTH = 12;
constexpr size_t MOST_LIGHTS = 100; // more than fit any screen
/// Lets a turn get under way before the next page is made.
constexpr double BEFORE_NEXT_PAGE = 0.05;

}

CustomPageView::CustomPageView(const CustomPageViewOptions& options)
    : view_size(options.view_size), is_arrow(options.is_arrow), is_light(options.is_light),
      light_gap(options.light_gap), light_y(options.light_y), tot_page(options.tot_page) {
    setContentSize(view_size);
    setCascadeOpacity(true);
    const auto view = make<PageView>(view_size);
    view->on_turn = whileAlive(this, [this] { turned(); });
    addChild(view);
    page_view = view;
    // These come after the page view. Dots are made for the tot_page of the options and get their
    // frames with the first showPage.
    if (is_arrow) showArrow();
    if (is_light) showLight();
}

void CustomPageView::dispose() {
    removeAllChildren();
    removeFromParent();
}

// Pages.

void CustomPageView::setViewData(Ref<Table> list) {
    if (!page_view) return;
    data_list = std::move(list);
    tot_page = data_list ? data_list->length() : 0;
    cur_page = 1;
    // Cuts from the end, so the pages that stay keep their indexes. With 5 pages made and a new
    // list of 3, indexes 4 and 3 go. One page stays even for an empty list.
    while (page_view->pageCount() > std::max<size_t>(tot_page, 1))
        removePageAtIndex(page_view->pageCount() - 1);
    // Made for an empty list too, so the create callback has to cope with page 1 of null or empty
    // data.
    createPageItem(0);
    if (tot_page > 1) createPageItem(1);
    // cur_page is already 1 here, so a turn to page 1 reported by this scroll is dropped in turned
    // and the owner isn't told twice.
    page_view->scrollToPage(0, 0);
    // The callback is copied before the call, so it may replace turn_call_back while it runs.
    if (const auto callback = turn_call_back) callback(1);
    if (is_light && lights.size() != tot_page) showLight();
    showPage(1);
}

void CustomPageView::createPageItem(size_t index) {
    // A page that exists is left alone and the create callback isn't called for it again, which
    // makes repeated calls harmless.
    if (!page_view || page_view->page(index)) return;
    const auto layout = make<Layout>(view_size);
    layout->setCascadeOpacity(true);
    page_view->addPage(layout, index);
    if (const auto callback = create_call_back) callback(data_list, index + 1, *layout);
}

void CustomPageView::removePageAtIndex(size_t index) {
    if (page_view) page_view->removePage(index);
}

void CustomPageView::removeAllLayouts() {
    if (page_view) page_view->removeAllPages();
}

void CustomPageView::turned() {
    const size_t page = page_view->currentPage() + 1;
    // A drag that falls back to the same page counts as no turn.
    if (page == cur_page) return;
    cur_page = page;
    if (const auto callback = turn_call_back) callback(page);
    // Asked when the time has come: there may be other data by then.
    const auto prepare = [this, page] {
        // The current page counted from 1 is also the index of the next one counted from 0. On
        // page 2 of 5 with two pages made, index 2 is free and page 3 is made; with three made,
        // nothing happens. Pages are thus added without gaps.
        if (page < tot_page && page == page_view->pageCount()) createPageItem(page);
    };
    delayRun(page_view.get(), BEFORE_NEXT_PAGE, whileAlive(this, prepare));
    showPage(page);
}

void CustomPageView::showPage(size_t page) {
    // For an empty list this also stops the showPage(1) of setViewData.
    if (page < 1 || page > tot_page) return;
    for (size_t index = 0; index < lights.size(); ++index) {
        const bool shines = index + 1 == page;
        // Stores the new state and compares it with the old, so a turn from page 2 to 3 loads
        // textures for those two dots alone. A new dot has no state yet, which equals neither true
        // nor false, so it gets its first texture here. From page 101 on no dot shines.
        if (std::exchange(lights[index].shine, shines) == shines) continue;
        loadSpriteTexture(lights[index].image.get(),
                          PathTool::getResFrame("common", shines ? "common_1065" : "common_1066"));
    }
    enableArrow(left_btn, page > 1);
    enableArrow(right_btn, page < tot_page);
}

// Arrows.

void CustomPageView::showArrow() {
    left_btn = addArrow(ARROW_INSET, -1);
    right_btn = addArrow(view_size.width - ARROW_INSET, 1);
}

// The direction, -1 or 1, serves twice: as the step in pages and as the horizontal scale, which
// mirrors the one image for the left arrow.
Handle<Button> CustomPageView::addArrow(double x, int direction) {
    const auto arrow =
        make<Button>(findImage(PathTool::getResFrame("common", "common_90034"), LOADTEXT_TYPE_PLIST));
    arrow->setPosition({x, view_size.height / 2});
    arrow->setScale(direction, 1);
    arrow->on_touch = whileAlive(this, [this, direction](Node&, const Touch& touch) {
        // The sum is made in int, so that -1 is a step back and doesn't wrap around as an unsigned
        // number would.
        if (touch.phase == Touch::ENDED)
            doScrollToPage(page_view.get(), static_cast<int>(page_view->currentPage()) + direction);
    });
    addChild(arrow, 1);
    return arrow;
}

void CustomPageView::enableArrow(const Handle<Button>& arrow, bool enabled) {
    // Without is_arrow there are no buttons, and showPage still calls this for both.
    if (!arrow) return;
    setChildUnEnabled(!enabled, arrow.get());
    arrow->setTouchEnabled(enabled);
}

// Sets places from the edges of the view and so discards earlier shifts by adjustArrowPos. A gap
// of 10 at a width of 600 gives x = -10 and x = 610.
void CustomPageView::adjustArrowGap(double gap) {
    if (left_btn) left_btn->setPosition({-gap, view_size.height / 2});
    if (right_btn) right_btn->setPosition({view_size.width + gap, view_size.height / 2});
}

// Moves the arrows from where they are, so repeated calls add up. Both arrows get the same y.
void CustomPageView::adjustArrowPos(double left_x, double right_x, double y) {
    if (left_btn) left_btn->setPosition(left_btn->position() + Point{left_x, y});
    if (right_btn) right_btn->setPosition(right_btn->position() + Point{right_x, y});
}

// Dots.

void CustomPageView::showLight() {
    const size_t count = std::min(tot_page, MOST_LIGHTS);
    // Drops dots from the end; the others keep their state and needn't load their textures again.
    for (; lights.size() > count; lights.pop_back()) doRemoveFromParent(lights.back().image.get());
    while (lights.size() < count) lights.push_back({createSprite({.parent = this, .depth = 1})});
    adjustLightPos(light_gap, light_y);
}

// The values aren't kept: the next showLight lays the row out by light_gap and light_y again.
void CustomPageView::adjustLightPos(double gap, double height, double offset_x) {
    const double step = LIGHT_WIDTH + gap;
    // Each dot counts with one gap. Three dots with a gap of 20 in a width of 600 take 3 * 32 =
    // 96, so they stand at x = 252, 284 and 316.
    double x = (view_size.width - step * static_cast<double>(lights.size())) / 2 + offset_x;
    for (const Light& light : lights) {
        if (light.image) light.image->setPosition({x, height});
        x += step;
    }
}

// Fading.

void CustomPageView::MoveFadeIn() {
    if (page_view) page_view->on_touch = whileAlive(this, [this](Node&, const Touch& touch) { fade(touch); });
}

void CustomPageView::fade(const Touch& touch) {
    constexpr int DIMMED = 55, TAG = 1;
    constexpr double TIME = 0.3;
    if (touch.phase == Touch::BEGAN) {
        // Settled once per touch, and the later phases go by it. A single page has nowhere to turn
        // and doesn't fade.
        cur_Location = page_view->pageCount() > 1;
        if (cur_Location) page_view->setOpacity(DIMMED);
        return;
    }
    if (!cur_Location) return;
    // Stopped before either way on: two fades never run together, and a fade left running would
    // overwrite the full opacity set when the touch ends.
    page_view->stopActionByTag(TAG);
    if (touch.phase != Touch::MOVED) return page_view->setOpacity(255);
    const Ref<Action> action = act::fadeOut(TIME);
    action->tag = TAG;
    page_view->runAction(action);
}

namespace {

/// The first position is a size, which is a table just as a record of all options.
Ref<Object> constructByName(Args arguments) {
    if (!arguments[0]["view_size"].isNothing())
        return make<CustomPageView>(fromValue<CustomPageViewOptions>(arguments[0]));
    CustomPageViewOptions options;
    size_t position = 0;
    // Arguments are matched by the order in which members visits them, so changing that order
    // changes what callers by name must pass. Nothing in a position keeps the default: (size,
    // true, nothing, 30) gives arrows, no dots and a gap of 30.
    options.members([&]<class Member>(std::string_view, Member& member) {
        if (const Value& value = arguments[position++]; !value.isNothing()) member = fromValue<Member>(value);
    });
    return make<CustomPageView>(options);
}

}

void publishCustomPageView(Names& names) {
    auto type = names.type<CustomPageView, Node>("CustomPageView");
    names.get("CustomPageView").object<Class>()->construct = constructByName;
    type.property("view_size", [](CustomPageView& view) { return view.view_size; })
        .property("is_arrow", [](CustomPageView& view) { return view.is_arrow; })
        .property("is_light", [](CustomPageView& view) { return view.is_light; })
        .property("per_page", [](CustomPageView& view) { return view.per_page; })
        .field("light_gap", &CustomPageView::light_gap)
        .field("light_y", &CustomPageView::light_y)
        .field("tot_page", &CustomPageView::tot_page)
        .field("cur_page", &CustomPageView::cur_page)
        .field("data_list", &CustomPageView::data_list)
        .field("page_view", &CustomPageView::page_view)
        .field("left_btn", &CustomPageView::left_btn)
        .field("right_btn", &CustomPageView::right_btn)
        .field("lights", &CustomPageView::lights)
        .field("turn_call_back", &CustomPageView::turn_call_back)
        .field("create_call_back", &CustomPageView::create_call_back)
        .field("cur_Location", &CustomPageView::cur_Location)
        .method("addTurnCallBack", &CustomPageView::addTurnCallBack)
        .method("addCreatePageCallBack", &CustomPageView::addCreatePageCallBack)
        .method("setViewData", &CustomPageView::setViewData)
        .method("showPage", &CustomPageView::showPage)
        .method("adjustLightPos",
                [](CustomPageView& view, std::optional<double> gap, std::optional<double> height,
                   std::optional<double> offset_x) {
                    // The defaults repeat those of the declaration and have to change together
                    // with them.
                    view.adjustLightPos(gap.value_or(10), height.value_or(10), offset_x.value_or(0));
                })
        .method("adjustArrowGap", &CustomPageView::adjustArrowGap)
        .method("adjustArrowPos", &CustomPageView::adjustArrowPos)
        .method("MoveFadeIn", &CustomPageView::MoveFadeIn)
        .method("createPageItem", &CustomPageView::createPageItem)
        .method("removePageAtIndex", &CustomPageView::removePageAtIndex)
        .method("removeAllLayouts", &CustomPageView::removeAllLayouts)
        .method("dispose", &CustomPageView::dispose);
}

}
