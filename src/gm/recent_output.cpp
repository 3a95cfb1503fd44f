/*
 * Puts itself in front of the log's writer to collect lines, and lets a timer refresh the message
 * window with them until it closes.
 */
#include "gm/recent_output.h"

#include "core/log.h"
#include "core/timers.h"
#include "window/dialogs/error_message.h"

namespace quest {

void RecentOutput::show() {
    constexpr std::string_view TIMER = "show_msg";
    // Must come first, since `text` reads the list that this creates.
    keepLines();
    ErrorMessage* window = ErrorMessage::show(text());
    if (!window) return;
    window->setCloseCallBack([=] { GlobalTimeTicket::getInstance().remove(TIMER); });
    GlobalTimeTicket::getInstance().add([this] { ErrorMessage::getInstance().setErrorMsg(text()); }, 1, 0,
                                        TIMER);
}

void RecentOutput::keepLines() {
    constexpr size_t MOST = 51;
    // Wrapping the writer a second time would record each line twice.
    if (lines_) return;
    lines_ = std::make_shared<std::deque<std::string>>();
    auto& write = Game::current().the<Log>().write;
    write = [lines = lines_, before = write](std::string_view line) {
        lines->emplace_front(line);
        // The 52nd line pushes out the oldest; `text` shows 30 at most.
        if (lines->size() > MOST) lines->pop_back();
        before(line);
    };
}

std::string RecentOutput::text() const {
    constexpr size_t SHOWN = 30;
    std::string text;
    for (size_t line = 0; line < std::min(lines_->size(), SHOWN); ++line) text += (*lines_)[line] + "\n";
    return text;
}

}
