#pragma once

#include "platform/scene/node.h"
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
    /// Starts the game anew; the function runs in between.
    Operation<void(std::function<void()> between)> restart;

    // What the game-master panel offers of the feature layer.

    /// Opens the players' chat group of this device's platform.
    Operation<void()> joinQQGroup;
    Operation<void()> sdkPerfer_prize;
    /// Shows the filters of the feature layer on nodes of its own, and answers these.
    Operation<std::vector<Ref<Node>>()> filterTest;
};

inline void message(std::string_view text) {
    FeatureFunctions::getInstance().message(text);
}

}
