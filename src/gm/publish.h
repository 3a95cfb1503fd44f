#pragma once

#include "core/names.h"

namespace quest {

/// Offers the tools by name, and installs them once the scene stands.
void publishGm(Names& names);

}
