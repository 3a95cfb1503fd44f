#pragma once

#include "platform/nodes/label.h"
#include "window/rich_text/rich_label.h"

namespace quest {

/// Changes the text of a label of either kind.
inline void setLabelText(Node& node, std::string_view text) {
    if (auto* rich = dynamic_cast<RichLabel*>(&node)) return rich->setString(text);
    if (auto* label = dynamic_cast<Label*>(&node)) label->setText(text);
}

}
