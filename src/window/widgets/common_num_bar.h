#pragma once

#include "platform/nodes/label.h"
#include "window/widgets/numerickeyboard.h"

namespace quest {

struct CommonNumBarOptions {
    Node* parent = nullptr;
    Size size = {180, 50};
    double font_size = 26;
    /// Of the pad that a tap on the bar opens.
    double pad_scale = 1;
    template<class Visit>
    void members(Visit&& visit) {
        visit("parent", parent), visit("size", size), visit("font_size", font_size),
            visit("pad_scale", pad_scale);
    }
};

/// Asks how many: a number between minus and plus. A tap on it opens a pad to type the number.
class CommonNumBar : public Node {
public:
    explicit CommonNumBar(const CommonNumBarOptions& options = {});
    void DeleteMe() { closeNumkeyboard(); }

    double getNum() const { return num; }
    /// Not above the upper bound.
    void setNum(double number);

    // The limits; at first there are none, and the number doesn't go below 0.
    void setMaxSuffix(double most) { max_suffix_num = most; }
    void setMinSuffix(double least) { min_suffix_num = least; }
    /// Where plus stops.
    void setMaxUseNum(double most) { max_use_num = most; }

    /// Called with the number after every `setNum`.
    void addChangeEventListener(std::function<void(double num)> listener) { call_back = std::move(listener); }
    /// What was done: "add" and "sub" for the buttons, "push" for a digit, "enter" to confirm.
    using Handler = std::function<void(std::string_view action, double num)>;
    void registerHandle(Handler handler) { callBack = std::move(handler); }

    void closeNumkeyboard();
    /// A tap no longer opens the pad.
    void unRegisterEvents() { setTouchEnabled(false); }
    /// Places the pad beside a point of world space, where there is room for it.
    static void adjustTipsPosition(Node& pad, Point point);

    void setBackgroundVisible(bool visible);
    Label* getLabel() const { return num_label.get(); }

    double num = 0;
    std::optional<double> max_suffix_num, min_suffix_num, max_use_num;
    /// Shown behind the number and a slash.
    Value suffix_str;
    double NumerickeyboardScale;
    std::function<void(double num)> call_back;
    Handler callBack;
    Handle<Numerickeyboard> number_type;
    Handle<Node> background;
    Handle<Label> num_label;

private:
    void touched(Touch& touch) override;
    void exited() override { closeNumkeyboard(); }
    void addStepButton(std::string_view label, double offset, Point label_place,
                       void (CommonNumBar::*step)());
    void openPad();
    void pressed(int key);
    void add();
    void subtract();
    void tell(std::string_view action);
};

void publishCommonNumBar(Names& names);

}
