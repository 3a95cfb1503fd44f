#pragma once

#include <deque>
#include <memory>
#include <string>

namespace quest {

/// Keeps the newest lines of the log, and shows them in the message window.
class RecentOutput {
public:
    /// The window follows the log until it is closed. The first call begins to keep lines.
    void show();

private:
    void keepLines();
    std::string text() const;

    /// The newest first. The log holds it too, and outlives this.
    std::shared_ptr<std::deque<std::string>> lines_;
};

}
