/*
 * Gives an explicit colour as it is, and looks an index up in the named table of ColorData.
 */
#include "runtime/helpers/colours.h"

#include "core/modules.h"

namespace quest {

Colour PaletteColour::find(std::string_view palette) const {
    if (const Colour* colour = std::get_if<Colour>(&value_)) return *colour;
    const Table* data = config("ColorData");
    return data ? fromValue<Colour>(data->get(palette)[std::get<int>(value_)]) : Colour();
}

}
