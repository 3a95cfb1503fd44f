#pragma once

#include "platform/graphics/text_lines.h"
#include "platform/graphics/text_painter.h"
#include "platform/scene/node.h"

namespace quest {

enum class HorizontalAlign { LEFT, CENTRE, RIGHT };
enum class VerticalAlign { TOP, CENTRE, BOTTOM };

/// A text. It is as large as the text needs, unless it is given a size.
class Label : public Node {
public:
    explicit Label(std::string_view text = {}, double font_size = 20, std::string_view font = {});

    void setText(std::string_view text);
    const std::string& text() const { return text_; }
    /// A font file; the house font stands in for any other name.
    void setFont(std::string_view path);
    const std::string& fontName() const { return font_name_; }
    void setFontSize(double size);
    double fontSize() const { return style_.size; }

    /// Lines break at that width; the label stays as narrow as its text. With 0 they end only at line feeds.
    void setMaxWidth(double width);
    double maxWidth() const { return max_width_; }
    /// A box for the text, which breaks at its width. A side of 0 follows the text.
    void setContentSize(Size size) override;
    void setAlignment(HorizontalAlign horizontal, VerticalAlign vertical = VerticalAlign::TOP);
    /// Room between two lines.
    void setLineSpacing(double spacing);
    size_t lineCount() const { return lines_.size(); }
    /// How wide a text would be on one line of this label.
    double measure(std::string_view text) const { return font_->width(text, style_.size); }

    /// The colour of the letters. The node's own colour tints them together with their effects.
    void setTextColour(Colour colour);
    Colour textColour() const { return style_.colour; }
    /// The width is that of the line around the letters; 0 takes it off.
    void setOutline(Colour colour, double width = 1);
    void setShadow(std::optional<TextShadow> shadow);
    void setGlow(std::optional<Colour> colour);

protected:
    void draw(Canvas& canvas) override;
    Rect drawnArea() const override;

private:
    void restyle(TextStyle style);
    void layOut();
    void repaint();
    void forgetPictures();
    void chooseScale(const Canvas& canvas);
    double margin() const;
    double textHeight() const;
    /// The left end of the line's base line.
    Point pen(size_t line) const;
    TextPicture paint(size_t first, size_t last) const;

    std::string text_;
    std::string font_name_;
    Ref<Font> font_;
    TextStyle style_;
    double max_width_ = 0;
    Size box_;
    HorizontalAlign horizontal_ = HorizontalAlign::LEFT;
    VerticalAlign vertical_ = VerticalAlign::TOP;
    double line_spacing_ = 0;

    std::vector<TextLine> lines_;
    /// One for every few lines, painted when they are first seen, so that a long text costs what is seen of
    /// it.
    std::vector<std::optional<TextPicture>> pictures_;
    double painted_scale_ = 0; // pixels a unit
    double drawn_scale_ = 0;   // the same at the last drawing
};

}
