/*
 * Times setString() on a rich label, with a text that differs each round and with one that stays
 * the same.
 */
#include "core/clock.h"
#include "window/rich_text/rich_label.h"

#include <benchmark/benchmark.h>

using namespace quest;

namespace {

/// 1,000 Chinese characters in 20 runs.
std::string richText(std::string_view characters) {
    std::string text;
    for (int run = 0; run < 20; ++run) {
        // Every second run is coloured, so the label has to start a new piece at each border. 20
        // runs of 5 times 10 characters make 1,000.
        if (run % 2) text += "<div fontcolor=#249015>";
        for (int count = 0; count < 5; ++count) text += characters;
        if (run % 2) text += "</div>";
    }
    return text;
}

/// The frame that frees the earlier nodes counts too.
void SetARichText(benchmark::State& state) {
    Game game;
    const std::string texts[] = {richText("戰鬥力提升一二三四五"), richText("五四三二一升提力鬥戰")};
    const auto label = createRichLabel({.max_width = 600});
    size_t round = 0;
    for (auto _ : state) {
        // Alternates between the two texts, so no call repeats the text before it.
        label->setString(texts[++round % 2]);
        theClock().step();
    }
}
BENCHMARK(SetARichText)->Unit(benchmark::kMicrosecond);

void SetTheSameRichTextAgain(benchmark::State& state) {
    Game game;
    const std::string text = richText("戰鬥力提升一二三四五");
    const auto label = createRichLabel({.max_width = 600});
    for (auto _ : state) label->setString(text);
}
BENCHMARK(SetTheSameRichTextAgain);

}
