#include "core/clock.h"

#include <cmath>

namespace quest {

void Clock::step(double seconds) {
    time_ += seconds;
    ++frame_;
    std::array<size_t, PHASES> due;
    for (size_t phase = 0; phase < PHASES; ++phase) due[phase] = work_[phase].size();
    for (size_t phase = 0; phase < PHASES; ++phase)
        for (size_t index = 0; index < due[phase]; ++index) guard([&] { work_[phase][index](seconds); });
}

void Clock::run(double seconds) {
    const auto frames = static_cast<uint64_t>(std::ceil(seconds / FRAME - 0.001));
    for (uint64_t frame = 0; frame < frames; ++frame) step();
}

}
