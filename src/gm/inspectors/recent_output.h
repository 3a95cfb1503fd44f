#pragma once

#include "value/table.h"

namespace quest {

/// Keeps the newest lines of the log and of `print`, and shows them in the message window.
class RecentOutput {
public:
    /// The window follows the log until it is closed. The first call begins to keep lines.
    void show();

private:
    void keepLines();
    std::string text() const;

    /// The global `__global_print`, the newest first. The log holds it too, and outlives this.
    Ref<Table> entries_;
};

}
