#pragma once

#include "core/clock.h"
#include "services/operation.h"

#include <cmath>

namespace quest {

/// The connection to the server, and the server's clock. Without a connection the device's clock serves.
struct GameNet : Singleton<GameNet> {
    /// Seconds since 1970.
    double getTime() const { return std::floor(getTimeFloat()); }
    double getTimeFloat() const { return theClock().wall() + ahead_; }
    /// Sets the clock by a time that the server told.
    void setServerTime(double seconds) { ahead_ = seconds - theClock().wall(); }

    Operation<bool()> IsServerConnect;
    Operation<void()> Connect;
    Operation<void(bool quiet)> DisconnectByClient;
    /// Messages that wait to be handled.
    Ref<Table> msg_list = make<Table>();

private:
    double ahead_ = 0;
};

}
