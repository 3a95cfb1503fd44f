/*
 * Shows a long text in a scrolling window that is built once and then reused. show is the usual
 * way in: it gives up while msg holds a text, otherwise open attaches and reveals the window and
 * setErrorMsg fills it. close hides the nodes without destroying them and empties msg, which lets
 * the next show through. setUp has to run before the rest, which uses its nodes unchecked.
 */
#include "window/dialogs/error_message.h"

#include "core/build_globals.h"
#include "runtime/helpers/buttons.h"
#include "runtime/helpers/factories.h"
#include "runtime/view_manager.h"
#include "services/path_tool.h"

namespace quest {

namespace {

constexpr double FONT_SIZE = 16;
constexpr int TEXT_COLOUR = 63;
constexpr double TEXT_WIDTH = 570;
constexpr double MARGIN = 10;

Ref<Label> createText(std::string_view text) {
    const auto label = createLabel(
        {.font_size = FONT_SIZE, .text_colour = TEXT_COLOUR, .text = std::string(text), .anchor = {0, 1}});
    // Wider text is held to 570; shorter text keeps its own width.
    if (label->contentSize().width > TEXT_WIDTH) label->setContentSize({TEXT_WIDTH, 0});
    return label;
}

}

void ErrorMessage::setUp() {
    root_wnd = createCSBNote(PathTool::getTargetCSB("common/error_message"));
    root_wnd->setAnchor({0.5, 0.5});
    root_wnd->setPosition({build().SCREEN_WIDTH / 2, build().SCREEN_HEIGHT / 2});
    main_panel = root_wnd->childByName("main_panel");
    close_btn = main_panel->childByName("close_btn");
    scroll_view = dynamic_cast<ScrollView*>(main_panel->childByName("scroll_view"));
    handleTouchEnded(close_btn.get(), [this] { close(); });
    init_view = true;
}

ErrorMessage* ErrorMessage::show(std::string_view text, bool lock) {
    ErrorMessage& window = getInstance();
    if (window.msg) return nullptr;
    window.open();
    window.setErrorMsg(text, lock);
    return &window;
}

void ErrorMessage::open() {
    // The window joins the message layer on the first opening and stays there, so later ones just
    // make it visible.
    if (!parent) {
        parent = &ViewManager::getInstance().getLayerByTag(ViewMgrTag::MSG_TAG);
        parent->addChild(root_wnd);
    }
    root_wnd->setVisible(true);
}

void ErrorMessage::setErrorMsg(std::string_view text, bool lock) {
    msg = text;
    scroll_view->setTouchEnabled(!lock);
    scroll_view->content().removeAllChildren();
    const Ref<Label> label = createText(text);
    const Size view = scroll_view->contentSize();
    // Leaves a margin above and below: a text 300 high needs 320. The label is anchored at its top
    // left corner, so it then goes to height 310, which is 10 below the top.
    scroll_view->setInnerSize({view.width, label->contentSize().height + 2 * MARGIN});
    scroll_view->scrollToPercentVertical(0);
    label->setPosition({MARGIN, scroll_view->innerSize().height - MARGIN});
    scroll_view->content().addChild(label);
    error_txt = label;
}

void ErrorMessage::close() {
    // Emptied before the call, so the callback can't run a second time for a later message.
    if (const auto callback = std::exchange(close_callback, nullptr)) callback();
    msg = std::nullopt;
    root_wnd->setVisible(false);
}

void publishErrorMessage(Names& names) {
    names.singleton<ErrorMessage>("ErrorMessage")
        .field("init_view", &ErrorMessage::init_view)
        .field("root_wnd", &ErrorMessage::root_wnd)
        .field("parent", &ErrorMessage::parent)
        .field("main_panel", &ErrorMessage::main_panel)
        .field("close_btn", &ErrorMessage::close_btn)
        .field("scroll_view", &ErrorMessage::scroll_view)
        .field("error_txt", &ErrorMessage::error_txt)
        .field("msg", &ErrorMessage::msg)
        .method("show", ErrorMessage::show)
        .method("open", &ErrorMessage::open)
        .method("setErrorMsg", &ErrorMessage::setErrorMsg)
        .method("setCloseCallBack", &ErrorMessage::setCloseCallBack)
        .method("close", &ErrorMessage::close);
}

}
