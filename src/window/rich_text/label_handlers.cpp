/*
 * Finds the handler for an element's name by exact comparison with a small static table, so the
 * pointer handed out stays valid and an unknown name gives null.
 */
#include "window/rich_text/label_handlers.h"

namespace quest {

const LabelHandler* loadLabelParser_(std::string_view labelname) {
    static const LabelHandler HANDLERS[] = {
        {"div",
         label_div,
         {"fontname", "fontsize", "fontcolor", "shadow", "outline", "glow", "href", "click"}},
        {"img", label_img, {"src", "width", "height", "scale", "rotate", "visible", "href", "click"}},
    };
    for (const LabelHandler& handler : HANDLERS)
        if (handler.labelname == labelname) return &handler;
    return nullptr;
}

}
