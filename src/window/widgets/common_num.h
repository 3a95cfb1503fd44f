#pragma once

#include "platform/nodes/sprite.h"
#include "runtime/resources/resources_load.h"

namespace quest {

class NumSheet;

struct CommonNumOptions {
    /// The style of the glyphs.
    int type = 1;
    Node* parent = nullptr;
    Value num;
    /// After every glyph.
    double space = 1;
    Point anchor = {0.5, 0.5};
    template<class Visit>
    void members(Visit&& visit) {
        visit("type", type), visit("parent", parent), visit("num", num), visit("space", space);
        visit("anchor", anchor);
    }
};

/// A number, or a short text of digits and signs, in glyphs from a sprite sheet. Each style has a sheet of
/// its own, but for those of the battle, which share one. The number shows as soon as its sheet is loaded.
/// The middle of the glyphs lies on the lower edge of the node.
class CommonNum : public Node {
public:
    explicit CommonNum(const CommonNumOptions& options = {});
    ~CommonNum() override;
    void DeleteMe();

    /// Takes a number or a text, and puts "+" (true) or "-" (false) in front if that is given. Nothing leaves
    /// the number as it is.
    void setNum(const Value& num, std::optional<bool> add_type = std::nullopt);
    /// Draws at once, from a sheet that is loaded.
    void setOfficialNum(const Value& num, std::optional<bool> add_type = std::nullopt);
    /// Called after every drawing.
    void setCallBack(std::function<void()> callback) { call_back_ = std::move(callback); }

private:
    friend class NumSheet;

    void drawLatest() { setOfficialNum(num_, add_type_); }
    Image glyph(char character) const;

    const int type_;
    const double space_;
    Value num_;
    std::optional<bool> add_type_;
    const Ref<NumSheet> sheet_;
    std::function<void()> call_back_;
    /// One for each character. Those that a shorter number doesn't need are hidden.
    std::vector<Ref<Sprite>> sprites_;
};

/// Lets go of the sheet that the battle styles share. The next number of theirs loads it again.
void CommonNumClearRes();

void publishCommonNum(Names& names);

}
