#pragma once

#include "services/voice_sdk.h"

namespace quest {

/// The voice chat of a vendor, if the native layer has one. Features find its operations in the record
/// `VoiceTalk`, under the vendor's names. Tips for the player and the entry of a room go out as the global
/// events "Tips" and "EnterRoom".
class VoiceTalk : public Object {
public:
    /// Makes the vendor's object.
    VoiceTalk();

    /// Starts the vendor's service with the key and the secret of the build, unless it runs.
    Value init();
    Value unInit();

    /// Null without a vendor; then there is nothing to call.
    const Ref<VoiceSdk> sdk;
    /// The record that features see; its field `is_init` is true while the service runs.
    Ref<Table> record = make<Table>();

private:
    void handleEvent(int event, int error, std::string_view channel, const Value& parameter);
};

inline VoiceTalk& voiceTalk() {
    return Game::current().the<VoiceTalk>();
}

void publishVoiceTalk(Names& names);

}
