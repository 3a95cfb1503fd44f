#pragma once

namespace quest {

/// A number that this game has not given out yet.
double autoId();

}
