/*
 * Hooks into the log to keep its newest lines in a table, and shows the first of them in the
 * message window, refreshed every second. The hooks hold the table themselves, so they go on
 * working without the object that set them.
 */
#include "gm/inspectors/recent_output.h"

#include "core/log.h"
#include "core/timers.h"
#include "gm/inspectors/variable_list.h"
#include "window/dialogs/error_message.h"

namespace quest {

namespace {

/// Puts a line in front, as the list of what `print` has joined with tabs.
void keep(Table& entries, std::string_view line) {
    constexpr size_t MOST = 51;
    // Moves entries from the back so that none is overwritten before it is copied. With 51 kept,
    // the old 50th lands on 51 and the oldest drops out.
    for (size_t position = std::min(entries.length() + 1, MOST); position > 1; --position)
        entries.set(position, Value(entries.get(position - 1)));
    const auto parts = make<Table>();
    // Ends after the piece that has no tab behind it, so an empty line still gives one empty part.
    for (size_t start = 0, end = 0; end != line.npos; start = end + 1) {
        end = line.find('\t', start);
        parts->append(line.substr(start, end - start));
    }
    entries.set(1, parts);
}

}

void RecentOutput::show() {
    constexpr std::string_view TIMER = "show_msg";
    // Must come first, because `text` reads the table that this makes.
    keepLines();
    ErrorMessage* window = ErrorMessage::show(text());
    if (!window) return;
    window->setCloseCallBack([=] { GlobalTimeTicket::getInstance().remove(TIMER); });
    GlobalTimeTicket::getInstance().add([this] { ErrorMessage::getInstance().setErrorMsg(text()); }, 1, 0,
                                        TIMER);
}

void RecentOutput::keepLines() {
    // Hooking in twice would keep each line twice.
    if (entries_) return;
    entries_ = make<Table>();
    Game::current().names.set("__global_print", entries_);
    Log& log = Game::current().the<Log>();
    for (auto* write : {&log.write, &log.output})
        if (*write)
            *write = [entries = entries_, before = *write](std::string_view line) {
                keep(*entries, line);
                before(line);
            };
}

std::string RecentOutput::text() const {
    constexpr size_t SHOWN = 30;
    std::string text;
    for (size_t position = 1; position <= std::min(entries_->length(), SHOWN); ++position) {
        eachEntry(entries_->get(position),
                  [&](const Value&, const Value& part) { text += toText(part) + "    "; });
        text += "\n";
    }
    return text;
}

}
