/*
 * Counts drawn frames and their seconds, and puts a fresh label with the rate on the screen's
 * overlay each time PERIOD is due. The game's FrameRate object subscribes to the clock when it is
 * made, and counts only while shows is set.
 */
#include "runtime/diagnostics/frame_rate.h"

#include "core/clock.h"
#include "platform/nodes/label.h"
#include "platform/scene/screen.h"

#include <cmath>

namespace quest {

namespace {

constexpr double PERIOD = 0.5;

struct FrameRate : Object {
    FrameRate() {
        theClock().each(Clock::DRAWING, [this](double seconds) {
            if (shows) count(seconds);
        });
    }

    void count(double frame_seconds) {
        ++frames;
        seconds += frame_seconds;
        if (!isDue(PERIOD, seconds)) return;
        const auto label = make<Label>();
        // 30 frames in 0.5 seconds give 60 fps.
        label->setText(std::to_string(std::lround(frames / seconds)) + " fps");
        label->setOutline({0, 0, 0}, 2);
        label->setAnchor({0, 0});
        label->setPosition(theScreen().visibleArea().origin());
        theScreen().setOverlay(label);
        restart();
    }
    void restart() {
        frames = 0;
        seconds = 0;
    }

    bool shows = false;
    int frames = 0;
    double seconds = 0;
};

}

void showFrameRate(bool shows) {
    FrameRate& rate = Game::current().the<FrameRate>();
    // Asking for the present state changes nothing; a real change drops the half-counted period.
    if (std::exchange(rate.shows, shows) == shows) return;
    rate.restart();
    if (!shows) theScreen().setOverlay(nullptr);
}

}
