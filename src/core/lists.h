#pragma once

#include "core/game.h"

namespace quest {

/// The first record of the list whose field equals the value, or nothing.
Value keyfind(const Value& field, const Value& value, const Value& list);
/// Takes the records whose field has that value out of a list.
void keydelete(const Value& field, const Value& value, const Ref<Table>& list);

void publishLists(Names& names);

}
