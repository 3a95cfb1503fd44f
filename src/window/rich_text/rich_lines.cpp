/*
 * Nodes gather on one open line, which closes when the next would pass the widest width or a line
 * feed comes. Each node first goes to the origin, where its box is measured; only place() gives
 * the final positions, since they need the height of the whole line and of the lines below it. So
 * all elements must be added in reading order before place() is called.
 */
#include "window/rich_text/rich_lines.h"

#include <algorithm>

namespace quest {

namespace {

constexpr double UNLIMITED = 9999999999;
constexpr double ROUNDING = 0.001; // in the sum of many widths

}

RichLines::RichLines(double widest) : widest_(widest > 0 ? widest : UNLIMITED) {}

void RichLines::add(LabelElement& element) {
    if (element.create_node)
        addRun(element);
    else
        addNodes(element.nodes);
}

void RichLines::addNodes(const std::vector<Ref<Node>>& nodes) {
    for (const Ref<Node>& node : nodes) {
        if (line_.w > 0 && !fits(node->boundingBox().width)) closeLine();
        put(node);
    }
}

/// The pieces lie one behind the other in the text, so that what goes on the line is always one part of it.
void RichLines::addRun(LabelElement& run) {
    std::string_view part;
    double width = 0;
    const auto putPart = [&] {
        if (part.empty()) return;
        put(run.nodes.emplace_back(run.create_node(part)));
        part = {};
        width = 0;
    };
    for (const std::string_view piece : run.charlist) {
        if (piece.empty()) continue;
        if (piece == "\n") {
            putPart();
            closeLine();
            continue;
        }
        const double piece_width = run.measure(piece);
        // A piece wider than a whole line still gets one: an empty line isn't closed here, so the
        // piece goes on it and sticks out.
        if (!fits(width + piece_width)) {
            putPart();
            if (line_.w > 0) closeLine();
        }
        part = {part.empty() ? piece.data() : part.data(), part.size() + piece.size()};
        width += piece_width;
    }
    putPart();
}

bool RichLines::fits(double width) const {
    return line_.w + width <= widest_ + ROUNDING;
}

void RichLines::put(const Ref<Node>& node) {
    node->setAnchor({0, 0});
    node->setPosition({0, 0});
    const Rect box = node->boundingBox();
    line_.nodes.push_back({node, line_.w, box});
    line_.w += box.width;
    line_.h = std::max(line_.h, box.height);
}

void RichLines::closeLine() {
    lines_.push_back(std::exchange(line_, {}));
}

Size RichLines::place(double line_space) {
    if (!line_.nodes.empty()) closeLine();
    double width = 0, y = 0;
    // Heights grow upwards from the origin, so the last line is placed first, at 0.
    for (auto line = lines_.rbegin(); line != lines_.rend(); ++line) {
        for (const auto& [node, x, box] : line->nodes)
            node->setPosition({x - box.x, y + (line->h - box.height) / 2 - box.y});
        width = std::max(width, line->w);
        y += line->h + line_space;
    }
    // The loop adds one space too many: lines of 30 and 20 with a space of 5 give 60, hence 55.
    // The limit keeps a text without lines at 0.
    return {width, std::max(0.0, y - line_space)};
}

}
