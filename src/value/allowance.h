#pragma once

#include <cstddef>

namespace quest {

/// How many bytes one run of a script may have made for it. Whatever makes data in proportion to its
/// arguments spends them first; outside a run that costs nothing.
class Allowance {
public:
    /// Counts until it ends.
    explicit Allowance(size_t bytes);
    ~Allowance();
    Allowance(const Allowance&) = delete;

    /// Raises an error when there aren't so many left; only the first time, so that the error can be shown.
    static void spend(size_t bytes) {
        if (current_ && !current_->is_used_up_) current_->take(bytes);
    }
    /// Raises that error again, if there was one.
    void check() const;

private:
    void take(size_t bytes);

    static inline constinit Allowance* current_ = nullptr;
    Allowance* const outer_;
    size_t left_;
    bool is_used_up_ = false;
};

}
