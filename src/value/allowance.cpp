/*
 * Keeps nested budgets linked through `outer_`, the innermost being the one that is spent from.
 */
#include "value/allowance.h"

#include "value/error.h"

#include <utility>

namespace quest {

Allowance::Allowance(size_t bytes) : outer_(std::exchange(current_, this)), left_(bytes) {}

Allowance::~Allowance() {
    current_ = outer_;
}

void Allowance::take(size_t bytes) {
    // Set before the error is raised, so that later spending passes by.
    is_used_up_ = bytes > left_;
    check();
    left_ -= bytes;
}

void Allowance::check() const {
    if (is_used_up_) error("the script makes too much data");
}

}
