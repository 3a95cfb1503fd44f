/*
 * Counts seconds down on a label by means of a repeating action of that label. Both public
 * functions hand countDown a way to show the seconds, which it uses at once and again after each
 * second with one less. Stopping is left to that way of showing: it stops at 0 or below, unless a
 * callback in the options has taken over.
 */
#include "window/widgets/countdowns.h"

#include "platform/scene/action.h"
#include "services/time_tool.h"
#include "services/tips_format.h"
#include "window/rich_text/label_text.h"

namespace quest {

namespace {

constexpr std::string_view OVER = "00:00:00";

std::string timeText(const CountdownOptions& options, std::string_view time) {
    if (options.label_type == AlertText::rich && !options.time_color.empty())
        return tipsFormat("%s <div fontcolor=%s>%s</div>%s",
                          {options.time_title, options.time_color, time, options.end_title});
    return options.time_title + std::string(time) + options.end_title;
}

void show(Node& label, double seconds, const CountdownOptions& options) {
    // The callback takes over wholly: the titles, the stop at 0 and end_callback don't apply.
    if (options.callback) return options.callback(seconds);
    if (seconds > 0) return setLabelText(label, timeText(options, TimeTool::GetTimeForFunction(seconds)));
    label.stopAllActions();
    setLabelText(label, timeText(options, OVER));
    // Comes last, so that it can start a new countdown on the same label.
    if (options.end_callback) options.end_callback(seconds);
}

/// Shows the seconds now, and while there are any, one less each second until somebody stops it.
void countDown(Node& label, double seconds, std::function<void(Node& label, double seconds)> show) {
    // Ends an earlier countdown, so that two don't run on one label. Other actions of the label
    // stop too.
    label.stopAllActions();
    if (seconds > 0) {
        // Copies of the function share this one count: 3 seconds show 3 now, then 2, 1 and 0.
        const auto left = std::make_shared<double>(seconds);
        const auto next = whileAlive(&label, [&label, left, show] { show(label, --*left); });
        label.runAction(act::repeatForever(act::sequence({act::delay(1), act::call(next)})));
    }
    show(label, seconds);
}

}

void commonCountDownTime(Node* label, double seconds, const CountdownOptions& options) {
    if (!label) return;
    countDown(*label, seconds, [options](Node& label, double left) { show(label, left, options); });
}

void setCountDownTime(Node* label, double seconds) {
    if (!label) return;
    countDown(*label, seconds, [](Node& label, double left) {
        if (left <= 0) label.stopAllActions();
        setLabelText(label, left > 0 ? TimeTool::GetTimeFormatDayII(left) : OVER);
    });
}

void publishCountdowns(Names& names) {
    names.function("commonCountDownTime", commonCountDownTime);
    names.function("setCountDownTime", setCountDownTime);
}

}
