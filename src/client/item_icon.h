#pragma once

namespace quest {

/// Gives the item icon of this game to everything that shows items: a cell in the colour of the item's
/// quality with the picture of the item, or as long as there is none, that of its type.
void installItemIcon();

}
