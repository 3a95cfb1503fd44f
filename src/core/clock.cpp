#include "core/clock.h"

#include <cmath>

namespace quest {

void Clock::step(double seconds) {
    time_ += seconds;
    ++frame_;
    for (const auto& phase : work_) {
        for (size_t index = 0; index < phase.size(); ++index) guard([&] { phase[index](seconds); });
    }
}

void Clock::run(double seconds) {
    const auto frames = static_cast<uint64_t>(std::ceil(seconds / FRAME - 0.001));
    for (uint64_t frame = 0; frame < frames; ++frame) step();
}

}
