#pragma once

#include "services/operation.h"

namespace quest {

/// Global functions of the feature layer.
struct FeatureFunctions : Singleton<FeatureFunctions> {
    /// Shows a text as a short toast.
    Operation<void(std::string_view text)> message;
    /// Reports a file that could not be fetched.
    Operation<void(std::string_view text)> error_log_report;
    /// Reports that a view was opened.
    Operation<void(std::string_view layout)> ios_log_report;
    Operation<void()> restart;
};

inline void message(std::string_view text) { FeatureFunctions::getInstance().message(text); }

}
