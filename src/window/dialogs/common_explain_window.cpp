/*
 * Shows a page of explanations as a column of blocks, each a text with or without a title bar, in
 * a scroll view. Opening hands the entries to `addBlocks`, which spreads them over the coming
 * frames; each `addBlock` then builds one, lengthens the scroll view and places the whole column
 * again. `cache_list` and `max_height` describe that column and have to change together. Taps
 * don't close the window directly but call the function given to the constructor.
 */
#include "window/dialogs/common_explain_window.h"

#include "core/translation.h"
#include "runtime/device/display.h"
#include "runtime/helpers/buttons.h"
#include "runtime/helpers/factories.h"
#include "runtime/helpers/node_guards.h"
#include "runtime/helpers/timing.h"
#include "services/features.h"
#include "services/tips_format.h"
#include "window/rich_text/rich_label.h"

namespace quest {

namespace {

constexpr int TEXT_COLOUR = 175;
constexpr double LEFT = 8;
/// Above each title and each text.
constexpr double ABOVE = 8;
constexpr double BETWEEN_BLOCKS = 30;
constexpr double TEXT_WIDTH = 605;
constexpr Size TITLE_BAR = {617, 44};

constexpr Size LINK_ICON = {41, 46};
// Both ends count: entries with ids 2, 3, 4 and 5 can have a link.
constexpr double FIRST_POOL = 2, LAST_POOL = 5;
constexpr int PREVIEW_KIND = 1;

// The anchor is the upper left corner, so the caller gives the height of the bar's top edge.
Ref<Sprite> createTitleBar(const std::string& title) {
    const auto bar = createScale9Sprite(PathTool::getResFrame("common", "common_90025"));
    bar->setContentSize(TITLE_BAR);
    bar->setAnchor({0, 1});
    createLabel({.font_size = 26,
                 .text_colour = TEXT_COLOUR,
                 .x = 5,
                 .y = TITLE_BAR.height / 2,
                 .text = title,
                 .parent = bar.get(),
                 .anchor = {0, 0.5}});
    return bar;
}

}

// `close_callback` stops the blocks still waiting to be built and reports the closing, even when
// it didn't start with a tap. As a tap calls the same function, it must bear being called with
// `false` more than once.
CommonExplainWindow::CommonExplainWindow(OpenCommonExplainView openCommonExplainView,
                                         std::optional<std::string> title, bool is_summon)
    : is_summon(is_summon), openCommonExplainView_(std::move(openCommonExplainView)) {
    win_type = WinType::Mini;
    view_tag = ViewMgrTag::DIALOGUE_TAG;
    layout_name = "common/common_explain_view";
    title_str = title.value_or(TI18N("規則"));
    open_callback = [this] { findNodes(); };
    register_event = [this] { bindButtons(); };
    openRootWnd = [this](Args arguments) { addBlocks(fromValue<std::vector<ExplainEntry>>(arguments[0])); };
    close_callback = [this] {
        doStopAllActions(container.get());
        openCommonExplainView_(false);
    };
}

void CommonExplainWindow::findNodes() {
    if (!root_wnd) return;
    background = getChildByName<Layout>("background");
    background->setScale(display().getMaxScale());
    container = getChildByName("container");
    close_btn = getChildByName("container/close_btn");
    scroll_view = getChildByName<ScrollView>("container/scroll_view");
    // The visible size as laid out, kept as the least height of the scrolled area.
    view_size_ = scroll_view->contentSize();
    title_label = getChildByName<Label>("container/win_title");
    changeTitleName(title_str);
}

void CommonExplainWindow::bindButtons() {
    const auto tapped = whileAlive(this, [this](auto&&...) { openCommonExplainView_(false); });
    registerButtonEventListener(background.get(), tapped, {.sound = REGISTER_BUTTON_SOUND_CLOSED_TYPY});
    registerButtonEventListener(close_btn.get(), tapped,
                                {.animation = true, .sound = REGISTER_BUTTON_SOUND_CLOSED_TYPY});
}

void CommonExplainWindow::addBlocks(const std::vector<ExplainEntry>& entries) {
    cache_list.clear();
    max_height = 0;
    // One a frame, so that a long page opens as fast as a short one.
    double frames = 0;
    for (const ExplainEntry& entry : entries)
        delayRun(container.get(), ++frames / Display::DEFAULT_FPS,
                 whileAlive(this, [this, entry] { addBlock(entry); }));
}

void CommonExplainWindow::addBlock(const ExplainEntry& entry) {
    const Ref<Node> block = createBlock(entry);
    scroll_view->content().addChild(block);
    cache_list.push_back(block);
    // Includes a gap after the last block: blocks 100 and 200 high give 130 + 230 = 360.
    max_height += block->contentSize().height + BETWEEN_BLOCKS;
    // Never lower than the visible part, so that a short page still starts at the top.
    scroll_view->setInnerSize({view_size_.width, std::max(max_height, view_size_.height)});
    // Heights count from the bottom. A longer inner area moves the top, and the earlier blocks
    // have to follow it.
    placeBlocks();
}

// The text is built first, because its wrapped height decides that of the block. A title of a
// single space counts as none.
Ref<Node> CommonExplainWindow::createBlock(const ExplainEntry& entry) const {
    const auto text = createRichLabel({.font_size = 24,
                                       .colour = TEXT_COLOUR,
                                       .anchor = {0, 1},
                                       .line_spacing = 5,
                                       .max_width = TEXT_WIDTH});
    text->setString(splitDataStr(entry.desc));
    const bool has_title = entry.title != "" && entry.title != " ";
    const double title_height = has_title ? TITLE_BAR.height : 0;
    const double height = title_height + text->contentSize().height;

    const auto block = make<Layout>(Size{view_size_.width - LEFT, height});
    block->setAnchor({0, 1});
    block->addChild(text);
    // The spaces above aren't part of `height`. With a title and a text 100 high the block has
    // 144: the bar's top is at 136, the text's at 84, and the text ends at -16. That overhang uses
    // up part of the 30 between blocks.
    text->setPosition({0, height - title_height - (has_title ? 2 : 1) * ABOVE});
    if (has_title) {
        const auto bar = createTitleBar(entry.title.value_or(""));
        bar->setPosition({0, height - ABOVE});
        block->addChild(bar);
        addPreviewLink(*bar, entry);
    }
    return block;
}

void CommonExplainWindow::addPreviewLink(Node& title_bar, const ExplainEntry& entry) const {
    const double pool = entry.id.number();
    if (!is_summon || pool < FIRST_POOL || pool > LAST_POOL) return;
    // Holds only the number, so it depends on neither the window nor the entry. The icon and the
    // words beside it share it.
    const auto open = [pool](auto&&...) {
        SeerpalaceController::getInstance().openSeerpalacePreviewWindow(true, pool, PREVIEW_KIND);
    };
    const auto icon = createImage({.parent = &title_bar,
                                   .image = PathTool::getResFrame("common", "common_1093"),
                                   .x = 480,
                                   .y = 21,
                                   .from_sheet = true,
                                   .nine_slice = true});
    icon->setContentSize(LINK_ICON);
    icon->setScale(0.8);
    registerButtonEventListener(icon.get(), open);
    // A child of the icon, so it shrinks with it: the middle at 41 + 55 = 96 appears 96 * 0.8 =
    // 76.8 from the icon's left edge.
    const auto link = createRichLabel({.font_size = 24,
                                       .colour = TEXT_COLOUR,
                                       .anchor = {0.5, 0.5},
                                       .position = {LINK_ICON.width + 55, LINK_ICON.height / 2}});
    // The tag is what makes the words a link. Its target doesn't matter, since `open` ignores its
    // arguments.
    link->setString(tipsFormat("<div href=xxx>%s</div>", {TI18N("查看詳情")}));
    link->addTouchLinkListener(open);
    icon->addChild(link);
}

// Goes down from the top in the order of the entries. With an inner height of 500 and blocks 100
// and 200 high, their tops are at 500 and 500 - 130 = 370. Relies on each block being anchored at
// its upper left corner.
void CommonExplainWindow::placeBlocks() {
    double top = scroll_view->innerSize().height;
    for (const Handle<Node>& block : cache_list) {
        block->setPosition({LEFT, top});
        top -= block->contentSize().height + BETWEEN_BLOCKS;
    }
}

void publishCommonExplainWindow(Names& names) {
    names.type<CommonExplainWindow, BaseView>("CommonExplainWindow")
        .property("is_summon", [](CommonExplainWindow& window) { return window.is_summon; })
        .field("scroll_view", &CommonExplainWindow::scroll_view)
        .field("cache_list", &CommonExplainWindow::cache_list)
        .field("max_height", &CommonExplainWindow::max_height);
    // By name the window is given its controller.
    names.get("CommonExplainWindow").object<Class>()->construct = [](Args arguments) -> Ref<Object> {
        // Turns the controller into the plain function that the constructor expects. The
        // controller is passed as the first argument of its own method, followed by the flag. The
        // title and the summon flag come after it in the arguments.
        const auto close = [controller = arguments[0]](bool open) {
            controller["openCommonExplainView"](controller, open);
        };
        return make<CommonExplainWindow>(close, argument<std::optional<std::string>>(arguments, 1),
                                         static_cast<bool>(arguments[2]));
    };
}

}
