#pragma once

#include "platform/nodes/label.h"
#include "platform/nodes/layout.h"
#include "platform/scene/keyboard.h"

namespace quest {

/// One line of text that players type.
class EditBox : public Layout, public Typing {
public:
    enum Event { BEGAN, CHANGED, ENDED, RETURNED };

    explicit EditBox(Size size = {}, Image background = {});

    /// Raises no event.
    void setText(std::string_view text);
    const std::string& text() const { return text_; }
    /// Players can't type more characters than that; 0 sets no limit.
    void setMaxLength(size_t characters) { max_length_ = characters; }
    /// Shows dots in place of the characters.
    void setPassword(bool password);
    /// Of the text and the placeholder.
    void setFont(std::string_view path);
    const std::string& fontName() const { return line_->fontName(); }
    void setFontSize(double size);
    double fontSize() const { return line_->fontSize(); }
    void setTextColour(Colour colour);
    Colour textColour() const { return line_->textColour(); }
    /// What the box says while it is empty.
    Label& placeholder() { return *placeholder_; }

    void setContentSize(Size size) override;

    /// A tap on the box focuses it too, and one beside it takes the focus away.
    void focus();
    bool isFocused() const;
    /// Whether the text is another one than when the box was last focused.
    bool isEdited() const { return text_ != text_at_focus_; }
    std::function<void(EditBox&, Event)> on_event;

protected:
    void touched(Touch& touch) override;
    void exited() override;

private:
    void focusChanged(bool focused) override;
    void typed(std::string_view text) override;
    void composed(std::string_view text) override;
    void pressed(int key) override;

    void tell(Event event);
    void erase(size_t begin, size_t end);

    /// The text as it is seen, up to a position in the real one.
    std::string shown(size_t end) const;
    void show();

    std::string text_;
    std::string text_at_focus_;
    std::string composition_;
    size_t caret_ = 0; // a position in the text
    size_t max_length_ = 0;
    bool password_ = false;
    Ref<Label> line_;
    Ref<Label> placeholder_;
    Ref<Node> mark_; // the caret
};

}
