/*
 * Connects features to a vendor's voice service through one shared record. The constructor creates
 * the SDK object and registers its handlers, init and unInit start and stop the service, and
 * handleEvent turns the vendor's numbered events into tips, global events and log lines.
 * publishVoiceTalk fills the record with init, unInit and a function for each row of OPERATIONS,
 * which forward passes on by name. Without an SDK object the record is still published, but no
 * functions are added to it.
 */
#include "runtime/device/voice_talk.h"

#include "core/build_globals.h"
#include "core/events.h"
#include "core/log.h"

#include <array>

namespace quest {

namespace {

// An operation may take at most four arguments, the size of the buffer in forward; a row with more
// needs a larger buffer there.
struct VendorOperation {
    std::string_view name;
    size_t arguments;
};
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
// The error that must come with RECORDING_FAILED for the player to get a tip; with other errors
// that event only reaches the log.
constexpr int NO_RECORDING = -202;

/// What the player is told, by event.
constexpr std::array<std::string_view, 15> TIPS = {
    "初始化成功", "初始化失败", "", "进入房间失败",     "退出房间",        "退出房间", "暂停", "恢复", "", "",
    "正在重连",   "重连成功",   "", "背景音乐播放结束", "背景音乐播放失败"};

/// What the log says in front of the event's parameter.
constexpr int FIRST_LOGGED = 15;
// The place is the event less FIRST_LOGGED: event 17 takes place 2. The 14 lines cover the events
// 15 to 28, directly after the 15 tips for 0 to 14, so no event finds a text in both tables.
constexpr std::array<std::string_view, 14> LOG_LINES = {
    "频道成员变化:",         "其他用户麦克风打开:",   "其他用户麦克风关闭:",   "其他用户扬声器打开",
    "其他用户扬声器关闭",    "其他用户进入讲话状态:", "其他用户进入静默状态:", "麦克风的语音级别:",
    "麦克风被其他用户打开:", "麦克风被其他用户关闭:", "扬声器被其他用户打开:", "扬声器被其他用户关闭:",
    "取消屏蔽某人语音:",     "屏蔽某人语音:"};

// A place outside the table gives an empty text. handleEvent relies on this, since event -
// FIRST_LOGGED is negative for the lower events.
std::string_view textAt(std::span<const std::string_view> texts, int place) {
    return place >= 0 && static_cast<size_t>(place) < texts.size() ? texts[static_cast<size_t>(place)] : "";
}

void tell(std::string_view tip) {
    GlobalEvent::getInstance().Fire("Tips", tip);
}

/// Puts each value behind its label.
void logValues(std::initializer_list<std::string_view> labels, Args values) {
    std::string line;
    size_t next = 0;
    // The labels set how many values are read, so there must be a value for each label; further
    // values don't appear in the log.
    for (const std::string_view label : labels) line += std::string(label) + toText(values[next++]);
    game_print(line);
}

Ref<VoiceSdk> createSdk() {
    const auto& create = VoiceSdkClass::getInstance().create;
    return create ? create() : nullptr;
}

/// As many arguments as the vendor's operation takes, whatever the caller gives.
Value forward(const VendorOperation& operation, Args arguments) {
    std::array<Value, 4> values;
    for (size_t place = 0; place < operation.arguments; ++place) values[place] = arguments[place];
    // Only the used front of the buffer goes on: speakToChannel gets one value and getVolume none,
    // even if the caller gave more. The SDK pointer needs no test, because publishVoiceTalk makes
    // these functions only after it has found one.
    return voiceTalk().sdk->call(operation.name, Args(std::span(values).first(operation.arguments)));
}

}

VoiceTalk::VoiceTalk() : sdk(createSdk()) {
    if (!sdk) return;
    VoiceHandlers handlers;
    // The handler keeps a plain pointer to this object, which must therefore stay in place for as
    // long as the SDK may report events.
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
    sdk->registerScriptHandler(std::move(handlers));
}

Value VoiceTalk::init() {
    if (!sdk || record->get("is_init")) return {};
    // Set before the vendor is called, so that an init arriving during the call already finds the
    // service marked as running and returns an empty value.
    record->set("is_init", true);
    return sdk->call("init", {build().VOICE_APP_KEY, build().VOICE_APP_SECRET, 0, "cn"});
}

Value VoiceTalk::unInit() {
    if (!sdk || !record->get("is_init")) return {};
    // Clearing the field lets a later init start the service again.
    record->set("is_init", {});
    return sdk->call("unInit", {});
}

void VoiceTalk::handleEvent(int event, int error, std::string_view channel, const Value& parameter) {
    logValues({"收到Talk回调:", ",", ",", ","}, {event, error, channel, parameter});
    // The steps from here on don't exclude each other: event 0 joins the channel and then still
    // shows the tip at place 0.
    if (event == READY) {
        const Value joined = sdk->call("joinChannelSingleMode", {"test", "test", 1, false});
        logValues({"joinChannelSingleMode"}, {joined});
    }
    // The table of tips is empty at this event's place, so the player gets just this one, which
    // carries the channel.
    if (event == ENTERED_ROOM) {
        tell("进入房间成功, ID: " + std::string(channel));
        GlobalEvent::getInstance().Fire("EnterRoom");
    }
    if (event == RECORDING_FAILED && error == NO_RECORDING) tell("录音启动失败");
    if (const std::string_view tip = textAt(TIPS, event); !tip.empty()) tell(tip);
    if (const std::string_view line = textAt(LOG_LINES, event - FIRST_LOGGED); !line.empty())
        logValues({line}, {parameter});
}

void publishVoiceTalk(Names& names) {
    // A reference, so that a record adopted below is also the one in which init and unInit keep
    // is_init.
    Ref<Table>& record = voiceTalk().record;
    // A table that already stands under this name is kept with its fields and added to, so those
    // who hold it see the functions as well.
    if (const Ref<Table> existing = names.get("VoiceTalk").table()) record = existing;
    names.set("VoiceTalk", record);
    const Ref<VoiceSdk> sdk = voiceTalk().sdk;
    if (!sdk) return;

    names.set("voicetalk", sdk);
    names.set("voicetalk_obj", sdk);
    names.set("userID", "");
    names.set("roomID", "");
    names.set("roleType", 0);
    // The key and the secret stay out of the record: whoever lists it would see them.
    record->set("init", makeFunction([] { return voiceTalk().init(); }));
    // init and unInit aren't among OPERATIONS: they have to go through the methods here, which
    // keep is_init in step with the calls.
    record->set("unInit", makeFunction([] { return voiceTalk().unInit(); }));
    for (const VendorOperation& operation : OPERATIONS)
        record->set(operation.name,
                    makeFunction([operation](Args arguments) { return forward(operation, arguments); }));
    // Where the service exists, the name print leads to game_print as well.
    names.set("print", names.get("game_print"));
    game_print("voice chat: the vendor's service is there");
    game_print("voice chat: " + std::to_string(OPERATIONS.size()) + " operations");
}

}
