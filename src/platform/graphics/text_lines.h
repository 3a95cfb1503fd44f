#pragma once

#include "platform/graphics/font.h"

namespace quest {

struct TextLine {
    std::string_view text; // without the blanks at which the line was broken
    double width = 0;
};

/// Breaks a text at its line feeds and, with a widest width above 0, where a line would grow wider. Chinese
/// breaks between any two characters, but no line begins with a closing mark or ends with an opening one;
/// Latin breaks between words, and inside a word only when the word alone is too wide.
/// The lines point into the text.
std::vector<TextLine> breakLines(const Font& font, std::string_view text, double size, double widest = 0);

}
