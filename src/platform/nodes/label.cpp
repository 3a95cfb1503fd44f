/*
 * Breaks the text into lines and paints them in blocks, each into a picture that is kept until
 * something outdates it. Setters that affect measurements go through layOut, which finds the lines
 * and the size anew; those that affect only looks go straight to repaint. Drawing settles the
 * scale first, because that can discard pictures, and then paints the visible blocks that lack
 * one.
 */
#include "platform/nodes/label.h"

#include "platform/graphics/canvas.h"
#include "value/allowance.h"

#include <algorithm>
#include <cmath>

namespace quest {

namespace {

constexpr size_t PICTURE_LINES = 16;

}

// The fields are set directly, so the text is laid out just once, when the font that measures it
// is known.
Label::Label(std::string_view text, double font_size, std::string_view font) : text_(text) {
    style_.size = font_size;
    setAnchor({0.5, 0.5});
    font_ = &Game::current().the<Fonts>().get(font_name_ = font);
    layOut();
}

void Label::setText(std::string_view text) {
    if (text_ == text) return;
    text_ = text;
    layOut();
}

void Label::setFont(std::string_view path) {
    if (font_name_ == path) return;
    font_name_ = path;
    font_ = &Game::current().the<Fonts>().get(font_name_);
    layOut();
}

void Label::setFontSize(double size) {
    if (style_.size == size) return;
    style_.size = size;
    layOut();
}

void Label::setMaxWidth(double width) {
    if (max_width_ == width) return;
    max_width_ = width;
    layOut();
}

void Label::setContentSize(Size size) {
    if (box_ == size) return;
    // Only the wish is kept here; layOut works out the real size and fills in the sides that are
    // 0.
    box_ = size;
    layOut();
}

void Label::setAlignment(HorizontalAlign horizontal, VerticalAlign vertical) {
    if (horizontal_ == horizontal && vertical_ == vertical) return;
    horizontal_ = horizontal;
    vertical_ = vertical;
    // Lines and size don't depend on the alignment, but the pictures hold each line at its place.
    repaint();
}

void Label::setLineSpacing(double spacing) {
    if (line_spacing_ == spacing) return;
    line_spacing_ = spacing;
    layOut();
}

void Label::setTextColour(Colour colour) {
    TextStyle style = style_;
    style.colour = colour;
    restyle(style);
}

void Label::setOutline(Colour colour, double width) {
    TextStyle style = style_;
    style.outline_colour = colour;
    style.outline = width;
    restyle(style);
}

void Label::setShadow(std::optional<TextShadow> shadow) {
    TextStyle style = style_;
    style.shadow = shadow;
    restyle(style);
}

void Label::setGlow(std::optional<Colour> colour) {
    TextStyle style = style_;
    style.glow = colour;
    restyle(style);
}

void Label::restyle(TextStyle style) {
    if (style_ == style) return;
    style_ = style;
    repaint();
}

void Label::layOut() {
    Allowance::spend(text_.size() * sizeof(TextLine)); // each character may be a line
    // A box with a width overrules the maximum width.
    lines_ = breakLines(*font_, text_, style_.size, box_.width > 0 ? box_.width : max_width_);
    Size size = box_;
    if (size.width <= 0)
        for (const TextLine& line : lines_) size.width = std::max(size.width, line.width);
    if (size.height <= 0) size.height = textHeight();
    // The label's own override would take this computed size for a wished one, and the label would
    // no longer follow its text.
    Node::setContentSize(size);
    repaint();
}

void Label::repaint() {
    forgetPictures();
    changed();
}

void Label::forgetPictures() {
    pictures_.clear();
    // Rounds up, so a last block may be partly filled: 33 lines need 3 pictures, and no lines need
    // none.
    pictures_.resize((lines_.size() + PICTURE_LINES - 1) / PICTURE_LINES);
}

double Label::textHeight() const {
    const auto lines = static_cast<double>(lines_.size());
    // Spacing lies only between lines: 3 lines of 24 with a spacing of 4 make 80. Without the
    // check, an empty text would get minus one spacing.
    return lines_.empty() ? 0 : lines * Font::lineHeight(style_.size) + (lines - 1) * line_spacing_;
}

Point Label::pen(size_t line) const {
    const double height = Font::lineHeight(style_.size);
    // Negative where the text is taller than its box; centred text then juts out equally above and
    // below.
    const double spare = contentSize().height - textHeight();
    const double above = vertical_ == VerticalAlign::TOP      ? 0
                         : vertical_ == VerticalAlign::CENTRE ? spare / 2
                                                              : spare;
    const double beside = contentSize().width - lines_[line].width;
    const double left = horizontal_ == HorizontalAlign::LEFT     ? 0
                        : horizontal_ == HorizontalAlign::CENTRE ? beside / 2
                                                                 : beside;
    const double top = contentSize().height - above - static_cast<double>(line) * (height + line_spacing_);
    return {left, top - height / 2 - Font::MIDDLE * style_.size};
}

/// How far letters and effects may reach beyond the box of the text.
double Label::margin() const {
    double margin = style_.size / 2 + style_.outline;
    // The offset counts by its length, whatever its direction: one of (3, 4) with a blur of 2 adds
    // 7 on every side.
    if (style_.shadow)
        margin += std::hypot(style_.shadow->offset.x, style_.shadow->offset.y) + style_.shadow->blur;
    return margin;
}

Rect Label::drawnArea() const {
    const double around = margin();
    return {-around, -around, contentSize().width + 2 * around, contentSize().height + 2 * around};
}

void Label::draw(Canvas& canvas) {
    chooseScale(canvas);
    const Rect whole = drawnArea();
    for (size_t index = 0; index < pictures_.size(); ++index) {
        // The last line is included: of 33 lines, the third block has 32 as both first and last.
        // Blocks exist only for lines, so the subtraction can't go below 0.
        const size_t first = index * PICTURE_LINES, last = std::min(first + PICTURE_LINES, lines_.size()) - 1;
        const double bottom = pen(last).y - margin(), top = pen(first).y + style_.size + margin();
        if (!canvas.isVisible({whole.x, bottom, whole.width, top - bottom})) continue;
        if (!pictures_[index]) pictures_[index] = paint(first, last);
        canvas.draw(pictures_[index]->image, pictures_[index]->area);
    }
}

/// Letters are sharp only when painted in the size in which they are seen. While that size changes, the
/// picture is stretched instead.
void Label::chooseScale(const Canvas& canvas) {
    // Rounding to thousandths keeps tiny differences from counting as a new size, and the lower
    // bound keeps the scale above 0.
    const double scale = std::max(0.01, std::round(canvas.pixelScale() * 1000) / 1000);
    // Settled means that two drawings in a row had the same scale.
    const bool settled = scale == std::exchange(drawn_scale_, scale);
    if (scale == painted_scale_) return;
    // The old pictures stay, and another drawing is requested to see whether the scale has come to
    // rest. Going from 1 to 1.5, the first drawing at 1.5 stretches and the second repaints.
    if (painted_scale_ > 0 && !settled) return changed();
    // The first drawing has no earlier scale to compare with, so it paints by the canvas's base
    // scale.
    painted_scale_ = settled ? scale : std::hypot(canvas.base().a, canvas.base().b);
    forgetPictures();
    // That first guess may be wrong, so a further drawing is requested to correct it.
    if (painted_scale_ != scale) changed();
}

TextPicture Label::paint(size_t first, size_t last) const {
    std::vector<PlacedText> texts;
    for (size_t line = first; line <= last; ++line) texts.push_back({lines_[line].text, pen(line)});
    return paintText(*font_, texts, style_, painted_scale_);
}

}
