#pragma once

#include "window/rich_text/rich_label.h"

namespace quest {

/// Prepares an element of a rich text to be shown. There is one for each name that an element may have.
struct LabelHandler {
    std::string_view labelname;
    void (*prepare)(RichLabel& label, LabelElement& element, const RichLabelStyle& defaults);
    /// Any other is passed over.
    std::vector<std::string_view> attributes;
};
/// Null for an element that shows nothing.
const LabelHandler* loadLabelParser_(std::string_view labelname);

/// A run of text. Its attributes `fontname`, `fontsize`, `fontcolor`, `shadow`, `outline` and `glow` take the
/// place of the label's own style; `href` makes it an underlined link, `click` one without a line.
void label_div(RichLabel& label, LabelElement& element, const RichLabelStyle& defaults);

/// The image or animated face named by `src`.
void label_img(RichLabel& label, LabelElement& element, const RichLabelStyle& defaults);

}
