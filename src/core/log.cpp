/*
 * Sends lines to the writer held by the current game's `Log`, so a game must be running. `print`
 * prefers `output` and falls back to the log.
 */
#include "core/log.h"

#include <iostream>

namespace quest {

Log::Log() : write([](std::string_view line) { std::cerr << line << '\n'; }) {}

void game_print(std::string_view line) {
    const auto write = Game::current().the<Log>().write; // a copy: it may replace itself
    write(line);
}

void print(std::string_view line) {
    const auto& output = Game::current().the<Log>().output;
    output ? output(line) : game_print(line);
}

void Debug::info(std::string_view text) {
    game_print(text);
}

void publishLog(Names& names) {
    names.function("game_print", [](Args values) {
        std::string line;
        // Comparing addresses finds the first value, which gets no tab before it.
        for (const Value& value : values) line += (&value == &values.front() ? "" : "\t") + toText(value);
        game_print(line);
    });
    names.set("Debug", Table::record({{"info", makeFunction(Debug::info)}}));
}

}
