#pragma once

#include "core/game.h"
#include "platform/nodes/label.h"
#include "platform/nodes/scroll_view.h"

namespace quest {

/// The window for long messages, such as errors. It shows one at a time: until the player closes it, others
/// are dropped.
class ErrorMessage : public Singleton<ErrorMessage> {
public:
    void setUp();

    /// Null while another message shows. A locked text doesn't scroll.
    static ErrorMessage* show(std::string_view text, bool lock = false);

    void open();
    void setErrorMsg(std::string_view text, bool lock = false);
    /// What the next close calls, once.
    void setCloseCallBack(std::function<void()> callback) { close_callback = std::move(callback); }
    void close();

    bool init_view = false;
    Ref<Node> root_wnd;
    Handle<Node> parent;
    Handle<Node> main_panel, close_btn;
    Handle<ScrollView> scroll_view;
    Handle<Label> error_txt;
    /// Nothing while the window is closed.
    std::optional<std::string> msg;
    std::function<void()> close_callback;
};

void publishErrorMessage(Names& names);

}
