#pragma once

#include "window/rich_text/labelparser.h"

namespace quest {

/// Places the elements of a rich text side by side, line below line.
class RichLines {
public:
    /// Without limit if the widest is 0 or less.
    explicit RichLines(double widest);

    /// Makes the nodes of a run; any other element has its own.
    void add(LabelElement& element);
    /// Moves all nodes to their places above the origin and answers how much room they take.
    Size place(double line_space);

private:
    struct Line {
        double h = 0;
        double w = 0;
        struct Item {
            Ref<Node> node;
            double x;
            Rect box; // with the node at the origin
        };
        std::vector<Item> nodes;
    };
    bool fits(double width) const;
    void put(const Ref<Node>& node);
    void closeLine();
    void addNodes(const std::vector<Ref<Node>>& nodes);
    void addRun(LabelElement& run);

    double widest_;
    Line line_;
    std::vector<Line> lines_;
};

}
