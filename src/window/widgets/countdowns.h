#pragma once

#include "platform/scene/node.h"
#include "window/alert_settings.h"

namespace quest {

// Labels that count seconds. They stop with the actions of the label.

struct CountdownOptions {
    /// Shows the time in place of the label, and goes on below 0.
    std::function<void(double seconds)> callback;
    std::function<void(double seconds)> end_callback;
    /// One of AlertText.
    int label_type = AlertText::common;
    /// Around the time.
    std::string time_title, end_title;
    /// Six hexadecimal digits behind a number sign, for rich labels only.
    std::string time_color;
    template<class Visit>
    void members(Visit&& visit) {
        visit("callback", callback), visit("end_callback", end_callback), visit("label_type", label_type);
        visit("time_title", time_title), visit("end_title", end_title), visit("time_color", time_color);
    }
};
void commonCountDownTime(Node* label, double seconds, const CountdownOptions& options = {});
/// Shows days too.
void setCountDownTime(Node* label, double seconds);

void publishCountdowns(Names& names);

}
