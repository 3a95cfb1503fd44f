/*
 * Times text work without a window: a label that changes its text and is drawn to a bitmap, and a
 * font that measures a long string.
 */
#include "platform/graphics/canvas.h"
#include "platform/nodes/label.h"

#include <benchmark/benchmark.h>

using namespace quest;

namespace {

/// A label gets another text of 20 characters that have been seen before, and is drawn.
void NewTextOnALabel(benchmark::State& state) {
    Game game;
    const std::string texts[] = {"戰鬥力提升一二三四五六七八九十甲乙丙丁戊",
                                 "戊丁丙乙甲十九八七六五四三二一升提力鬥戰"};
    Bitmap bitmap(720, 1280);
    // Turns the y axis over, as y becomes 1280 - y.
    Canvas canvas(bitmap, {1, 0, 0, -1, 0, 1280});
    Label label("", 24);
    label.setPosition({360, 640});
    size_t round = 0;
    for (auto _ : state) {
        label.setText(texts[++round % 2]);
        label.render(canvas);
    }
}
BENCHMARK(NewTextOnALabel)->Unit(benchmark::kMicrosecond);

void MeasureAThousandCharacters(benchmark::State& state) {
    Game game;
    const Font& font = game.the<Fonts>().get();
    // Each character takes three bytes in UTF-8, so 3,000 bytes are 1,000 characters.
    std::string text;
    while (text.size() < 3000) text += "戰鬥力提升一二三四五";
    for (auto _ : state) benchmark::DoNotOptimize(font.width(text, 20));
}
BENCHMARK(MeasureAThousandCharacters)->Unit(benchmark::kMicrosecond);

}
