#pragma once

#include "core/game.h"

namespace quest {

/// What a vendor's voice chat reports back.
struct VoiceHandlers {
    std::function<void(int event, int error, std::string_view channel, const Value& parameter)> OnEvent;
    std::function<void(Args)> OnRequestRestApi;
    std::function<void(std::string_view channel, std::string_view members, const Value& third)>
        OnMemberChange;
    std::function<void(Args)> OnBroadcast;
};

/// A vendor's real-time voice chat. Its operations are named by the vendor and answer what it likes.
class VoiceSdk : public Object {
public:
    virtual Value call(std::string_view operation, Args arguments) = 0;
    virtual void registerScriptHandler(VoiceHandlers handlers) = 0;
};

/// The native class of the voice chat. Without a vendor `create` is empty, and there is no voice chat.
struct VoiceSdkClass : Singleton<VoiceSdkClass> {
    std::function<Ref<VoiceSdk>()> create;
};

}
