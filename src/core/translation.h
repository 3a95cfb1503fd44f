#pragma once

#include "core/game.h"

namespace quest {

/// The text to show for a text that a player can see. While the build is not translated, and for a text
/// without an entry in the language table, that is the text itself.
std::string TI18N(std::string_view text);
Value translate(const Value& text);

/// Marks a text that is never translated; `_T` in the global table.
inline std::string_view untranslated(std::string_view text) {
    return text;
}

/// From each source text to the text to show. The module "lang" defines it under the name `Lang`.
struct Language : Object {
    Ref<Table> Lang;
};

void publishTranslation(Names& names);

}
