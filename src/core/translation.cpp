#include "core/translation.h"

#include "core/build_globals.h"
#include "core/modules.h"

namespace quest {

Value translate(const Value& text) {
    if (!build().Lang_en || text.isNothing()) return text;
    const Ref<Table>& language = Game::current().the<Language>().Lang;
    if (!language) theModules().require("lang");
    if (!language) error("the module lang does not define Lang");
    const Value& translated = language->get(text);
    const Value& shown = translated.isNothing() ? text : translated;
    return shown.text() == "unknow" ? Value("") : shown;
}

std::string TI18N(std::string_view text) {
    if (!build().Lang_en) return std::string(text);
    return std::string(translate(text).text());
}

void publishTranslation(Names& names) {
    names.variable("Lang", Game::current().the<Language>().Lang);
    names.function("TI18N", translate);
    names.function("_T", [](const Value& text) { return text; });
}

}
