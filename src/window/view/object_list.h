#pragma once

#include "value/table.h"

namespace quest {

/// Takes an object out of a list, and answers whether it was there.
bool removeObject(const Ref<Table>& list, const Object& object);

}
