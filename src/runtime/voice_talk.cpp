/*
 * Connects the game to a voice chat vendor's SDK in both directions. Calls go out through
 * functions that publishVoiceTalk puts into the VoiceTalk record, each of which passes its
 * arguments to the SDK by operation name. Reports come back through the handlers that the
 * constructor registers, and handleEvent turns them into log lines, player tips and global events.
 * When no SDK can be created, the record is still published but stays without operations, and init
 * and unInit do nothing.
 */
#include "runtime/voice_talk.h"

#include "core/build_globals.h"
#include "core/events.h"
#include "core/log.h"

#include <array>

namespace quest {

namespace {

struct VendorOperation {
    std::string_view name;
    // How many values forward passes on. It must not exceed 4, the size of the array there.
    size_t arguments;
};
// The length is part of the type, so it has to change along with the entries. Too large a number
// would compile and leave entries with empty names, which publishVoiceTalk would then publish.
// init and unInit are absent because they go through VoiceTalk, which tracks whether the SDK is
// running.
constexpr std::array<VendorOperation, 38> OPERATIONS = {{
    {"joinChannelSingleMode", 4},
    {"joinChannelMultiMode", 3},
    {"speakToChannel", 1},
    {"leaveChannelMultiMode", 1},
    {"leaveChannelAll", 0},
    {"pauseChannel", 0},
    {"resumeChannel", 0},
    {"getChannelUserList", 3},
    {"kickOtherFromChannel", 3},
    {"sendMessage", 2},
    {"setWhiteUserList", 2},
    {"setOutputToSpeaker", 1},
    {"setSpeakerMute", 1},
    {"getSpeakerMute", 0},
    {"setAutoSendStatus", 1},
    {"setOtherMicMute", 2},
    {"setOtherSpeakerMute", 2},
    {"setListenOtherVoice", 2},
    {"setReleaseMicWhenMute", 1},
    {"setExitCommModeWhenHeadsetPlugin", 1},
    {"setHeadsetMonitorOn", 2},
    {"setVadCallbackEnabled", 1},
    {"setVolume", 1},
    {"getVolume", 0},
    {"setUseMobileNetworkEnabled", 1},
    {"getUseMobileNetworkEnabled", 0},
    {"setServerRegion", 2},
    {"requestRestApi", 2},
    {"setToken", 1},
    {"playBackgroundMusic", 2},
    {"stopBackgroundMusic", 0},
    {"setBackgroundMusicVolume", 1},
    {"getSoundtouchPitchSemiTones", 0},
    {"setSoundtouchPitchSemiTones", 1},
    {"setReverbEnabled", 1},
    {"setRecordingTimeMs", 1},
    {"setPlayingTimeMs", 1},
    {"setLogLevel", 1},
}};

/// What the vendor reports, by number.
enum Event { READY, ENTERED_ROOM = 2, RECORDING_FAILED = 12 };
// Looked at only together with RECORDING_FAILED.
constexpr int NO_RECORDING = -202;

/// What the player is told of an event.
std::string_view tipOf(int event) {
    // Events 2 and 12 are missing because handleEvent words their tips itself, using the channel
    // or the error. An empty result means that there is nothing to tell.
    switch (event) {
    case READY:
        return "初始化成功";
    case 1:
        return "初始化失败";
    case 3:
        return "进入房间失败";
    case 4:
    case 5:
        return "退出房间";
    case 6:
        return "暂停";
    case 7:
        return "恢复";
    case 10:
        return "正在重连";
    case 11:
        return "重连成功";
    case 13:
        return "背景音乐播放结束";
    case 14:
        return "背景音乐播放失败";
    default:
        return {};
    }
}

/// What the log says of an event, in front of its parameter.
std::string_view logLineOf(int event) {
    // These numbers don't overlap with those in tipOf, so an event yields either a tip or a line
    // here, never both. Numbers in neither, such as 8, leave just the general line that
    // handleEvent writes first.
    switch (event) {
    case 15:
        return "频道成员变化:";
    case 16:
        return "其他用户麦克风打开:";
    case 17:
        return "其他用户麦克风关闭:";
    case 18:
        return "其他用户扬声器打开";
    case 19:
        return "其他用户扬声器关闭";
    case 20:
        return "其他用户进入讲话状态:";
    case 21:
        return "其他用户进入静默状态:";
    case 22:
        return "麦克风的语音级别:";
    case 23:
        return "麦克风被其他用户打开:";
    case 24:
        return "麦克风被其他用户关闭:";
    case 25:
        return "扬声器被其他用户打开:";
    case 26:
        return "扬声器被其他用户关闭:";
    case 27:
        return "取消屏蔽某人语音:";
    case 28:
        return "屏蔽某人语音:";
    default:
        return {};
    }
}

// Fires a global event instead of drawing anything; showing the text is up to whoever listens for
// "Tips".
void tell(std::string_view tip) {
    GlobalEvent::getInstance().Fire("Tips", tip);
}

/// Puts each value behind its label.
void logValues(std::initializer_list<std::string_view> labels, Args values) {
    std::string line;
    size_t next = 0;
    // The labels set the count, and surplus values are dropped. The labels "OnMemberChange:" and
    // ",json:" with the values a and b give "OnMemberChange:a,json:b".
    for (const std::string_view label : labels) line += std::string(label) + toText(values[next++]);
    game_print(line);
}

// Null when no factory has been assigned, which the rest of the file takes as having no voice
// chat.
Ref<VoiceSdk> createSdk() {
    const auto& create = VoiceSdkClass::getInstance().create;
    return create ? create() : nullptr;
}

/// As many arguments as the vendor's operation takes, whatever the caller gives.
Value forward(const VendorOperation& operation, Args arguments) {
    std::array<Value, 4> values;
    // The table decides the count: setVolume called with three values passes on the first alone.
    for (size_t place = 0; place < operation.arguments; ++place) values[place] = arguments[place];
    // Uses the SDK without a check, because publishVoiceTalk creates the callers of this function
    // only when there is one. The span points into the local array, which lives until the call
    // returns.
    return voiceTalk().sdk->call(operation.name, Args(std::span(values).first(operation.arguments)));
}

}

VoiceTalk::VoiceTalk() : sdk(createSdk()) {
    if (!sdk) return;
    VoiceHandlers handlers;
    // Captures this, so the VoiceTalk object has to live as long as the SDK may report events. The
    // other handlers only log and capture nothing.
    handlers.OnEvent = [this](int event, int error, std::string_view channel, const Value& parameter) {
        handleEvent(event, error, channel, parameter);
    };
    handlers.OnRequestRestApi = [](Args values) {
        logValues({"OnRequestRestApi:", "\n", "\n", "\n"}, values);
    };
    handlers.OnMemberChange = [](std::string_view channel, std::string_view members, const Value&) {
        logValues({"OnMemberChange:", ",json:"}, {channel, members});
    };
    handlers.OnBroadcast = [](Args values) {
        logValues({"OnBroadcast:", ",channel:", ",P1:", ",P2", ",content:"}, values);
    };
    // Registered at construction, before init can be called on this object, so the READY report
    // already finds its handler.
    sdk->registerScriptHandler(std::move(handlers));
}

Value VoiceTalk::init() {
    // The SDK is tested first, so without one the flag stays false and unInit never reaches a null
    // pointer. The flag is set before the call and whatever its result, so a repeated init returns
    // an empty value until unInit has run.
    if (!sdk || std::exchange(is_init, true)) return {};
    return sdk->call("init", {build().VOICE_APP_KEY, build().VOICE_APP_SECRET, 0, "cn"});
}

Value VoiceTalk::unInit() {
    // Clearing the flag in the same step lets only the first of several calls through, and allows
    // a later init to start the SDK again.
    return std::exchange(is_init, false) ? sdk->call("unInit", {}) : Value();
}

void VoiceTalk::handleEvent(int event, int error, std::string_view channel, const Value& parameter) {
    logValues({"收到Talk回调:", ",", ",", ","}, {event, error, channel, parameter});
    // Joining has to wait for this report. The event then runs on to tipOf below, so the player
    // also gets its tip.
    if (event == READY) {
        const Value joined = sdk->call("joinChannelSingleMode", {"test", "test", 1, false});
        logValues({"joinChannelSingleMode"}, {joined});
    }
    if (event == ENTERED_ROOM) {
        tell("进入房间成功, ID: " + std::string(channel));
        GlobalEvent::getInstance().Fire("EnterRoom");
    }
    // Both must match; the same event with another error is only logged.
    if (event == RECORDING_FAILED && error == NO_RECORDING) tell("录音启动失败");
    if (const std::string_view tip = tipOf(event); !tip.empty()) tell(tip);
    if (const std::string_view line = logLineOf(event); !line.empty()) logValues({line}, {parameter});
}

void publishVoiceTalk(Names& names) {
    // A record that already stands under this name is kept and extended, so its other entries
    // survive.
    Ref<Table> record = names.get("VoiceTalk").table();
    if (!record) record = make<Table>();
    names.set("VoiceTalk", record);
    const Ref<VoiceSdk> sdk = voiceTalk().sdk;
    // Returning here leaves all names below unset, including print.
    if (!sdk) return;

    names.set("voicetalk", sdk);
    names.set("voicetalk_obj", sdk);
    names.set("userID", "");
    names.set("roomID", "");
    names.set("roleType", 0);
    // The key and the secret stay out of the record: whoever lists it would see them.
    record->set("init", makeFunction([] { return voiceTalk().init(); }));
    record->set("unInit", makeFunction([] { return voiceTalk().unInit(); }));
    // Each function holds its own copy of the entry; the name in it views a string literal, so it
    // stays valid.
    for (const VendorOperation& operation : OPERATIONS)
        record->set(operation.name,
                    makeFunction([operation](Args arguments) { return forward(operation, arguments); }));
    names.function("print", game_print);
    game_print("The voice chat is there.");
    game_print("VoiceTalk offers its operations.");
}

}
