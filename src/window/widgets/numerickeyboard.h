#pragma once

#include "platform/scene/node.h"

namespace quest {

/// A pad of digits that pops up beside what asks for a number. Without a parent it lies on the UI layer; its
/// position is that of its upper left corner.
class Numerickeyboard : public Node {
public:
    /// The pad has no key for `CLOSE`; a bar that is told so closes its pad without a word.
    enum Key { DELETE = 10, CONFIRM = 12, CLOSE = 13 };
    /// Gets the digit 0 to 9, or one of the keys.
    using Callback = std::function<void(int key)>;

    explicit Numerickeyboard(Callback callback = nullptr, Node* parent = nullptr,
                             std::optional<Point> position = std::nullopt,
                             std::optional<double> scale = std::nullopt);
    void DeleteMe();
    void close() { DeleteMe(); }

    Callback callBack;
    Handle<Node> bg, info_bg;
    /// The digits 1 to 9, then delete, 0 and confirm.
    std::vector<Handle<Node>> btn_list;

private:
    void addKey(int place, const std::string& label, double font_size, int key);
};

void publishNumerickeyboard(Names& names);

}
