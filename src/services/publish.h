#pragma once

#include "core/names.h"

namespace quest {

/// Offers the services by name.
void publishServices(Names& names);

}
