/*
 * Turns the words of the command line into Options, from left to right, and throws WrongOption at
 * the first word or value it cannot use.
 */
#include "client/options.h"

#include <charconv>

namespace quest {

namespace {

uint64_t frameCount(const std::string& text) {
    uint64_t count = 0;
    const char* end = text.data() + text.size();
    // "12a" stops short of end. An empty text, or a number too large for 64 bits, leaves count at
    // 0, so the second test refuses those too.
    if (std::from_chars(text.data(), end, count).ptr != end || count == 0)
        throw WrongOption("--frames needs a whole number above 0, not \"" + text + "\"");
    return count;
}

}

Options readOptions(std::span<char*> arguments) {
    Options options;
    for (auto next = arguments.begin(); next != arguments.end();) {
        const std::string name = *next++;
        // Takes the next word whatever it looks like: "--screenshot --help" sets a file named
        // --help.
        const auto value = [&]() -> std::string {
            if (next == arguments.end()) throw WrongOption(name + " needs a value");
            return *next++;
        };
        if (name == "--help")
            options.help = true;
        else if (name == "--headless")
            options.headless = true;
        else if (name == "--frames")
            options.frames = frameCount(value());
        else if (name == "--screenshot")
            options.screenshot = value();
        else if (name == "--command")
            options.commands.push_back(value());
        else
            throw WrongOption("there is no option " + name);
    }
    return options;
}

}
