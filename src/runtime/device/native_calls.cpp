/*
 * Sends the features' requests for recordings, speech, pictures, the account and sharing to the
 * device, mostly as named commands through `device::callFunc` and `device::sdkCallFunc`. Answers
 * that come later enter through the callback functions near the end, which `publishNativeCalls`
 * registers by name. Both directions share the `NativeCalls` object: it holds the setup flags, the
 * count of failed recordings, and one slot each for the speech and the phone-binding callback, so
 * a second request of a kind replaces a callback that still waits. Recording has two routes,
 * chosen by `AUDIO_RECORD_TYPE` at each call, so the mode must stay the same from start to stop.
 */
#include "runtime/device/native_calls.h"

#include "core/build_globals.h"
#include "core/log.h"
#include "core/strings.h"
#include "core/translation.h"
#include "platform/scene/scheduler.h"
#include "runtime/device/audio_manager.h"
#include "runtime/device/device.h"
#include "services/binary_file.h"
#include "services/feature_functions.h"
#include "services/features.h"
#include "services/native_layer.h"
#include "services/path_tool.h"
#include "services/sys_env.h"

namespace quest {

namespace {

constexpr int DEVICE_RECORDING = 10;
constexpr double USUAL_RATE = 16000;
// Two failed starts in a row are only logged; from the third on, `callAudioStart` sets the
// recorder up again.
constexpr int FAILURES_BORNE = 2;

// The sources share the command "webcam", which gets one of these numbers to tell them apart.
constexpr double CAMERA = 3;
constexpr double GALLERY = 4;

constexpr double USUAL_TARGET = 1;
constexpr double USUAL_SIZE = 200;

// Decides both the file extension and who records, so that names made by `getChatFileName` fit the
// recorder in use.
bool recordsThroughDevice() {
    return nativeCalls().AUDIO_RECORD_TYPE == DEVICE_RECORDING;
}

void logCall(std::string line, std::initializer_list<Value> arguments = {}) {
    for (const Value& argument : arguments) line += "\t" + toText(argument);
    game_print(line);
}

// A `formatFileName` set in ChatHelp takes precedence. Otherwise "vtkn" becomes "vtkn.wav" in mode
// 10 and "vtkn.mp3" in any other mode, inside the voice folder.
std::string usualRecording() {
    const std::string name(AUDIO_RECORD_FILE);
    const auto& format = ChatHelp::getInstance().formatFileName;
    return PathTool::getVoicePath(format ? format(name) : getChatFileName(name));
}

// Two checks come before the command, and each ends in a message to the player: the build must
// have the camera enabled, and outside iOS "checkcamera" must answer exactly "true". Any other
// answer counts as a refusal. The gallery goes through the same checks.
void takePicture(double source, std::string_view refusal, std::optional<std::string> folder,
                 std::optional<std::string> name) {
    const bool is_ios = build().IS_IOS_PLATFORM;
    if (!build().CAN_USE_CAMERA)
        return message(TI18N(is_ios ? "該功能需最新版本安裝包才可使用，請耐心等待。"
                                    : "請下載最新的安裝包進行遊戲體驗，非常抱歉給你帶來不好的遊戲體驗。"));
    if (!is_ios && device::callFunc("checkcamera") != "true") return message(TI18N(refusal));
    // Only a missing folder or name is replaced; an empty one is passed on as it is.
    device::sdkCallFunc("webcam", folder ? *folder : PathTool::getPhotoPath(), source, 0,
                        name.value_or("photo.jpg"));
}

// The fields travel as one text, such as "title#content#link", so their order matters. A missing
// target goes out as 1 and a missing size as 200.
void share(std::string_view command, const std::vector<std::string>& fields, std::optional<double> target,
           std::optional<double> size) {
    device::callFunc(command, Join(fields, "#"), target.value_or(USUAL_TARGET), size.value_or(USUAL_SIZE));
}

}

// Hyphens become underscores and the extension follows the recording mode: "12-34" gives
// "12_34.wav" in mode 10, else "12_34.mp3".
std::string getChatFileName(std::string_view name) {
    return Join(Split(name, "-"), "_") + (recordsThroughDevice() ? ".wav" : ".mp3");
}

// The first call sets the recorder up whatever `force` says; later ones return at once unless
// forced. The path falls back to `usualRecording` and the rate to 16000.
void callAudioInit(std::optional<std::string> path, std::optional<double> rate, bool force) {
    logCall("callAudioInit", {path, rate, force});
    // The flag is raised before the device is asked, so a setup that fails isn't tried again until
    // a call forces it.
    const bool is_first = !std::exchange(nativeCalls().audio_init, true);
    if (!is_first && !force) return;
    device::sdkCallFunc("audioInit", path ? *path : usualRecording(), rate.value_or(USUAL_RATE),
                        is_first ? 2 : 0);
    // A forced setup ends here: the trial recording and the scene music below belong to the first
    // one.
    if (!is_first) return;
    // A short recording, so that the first one of the player's starts at once.
    theScheduler().once(0.1, [] { device::sdkCallFunc("audioStart"); });
    // Both outer timers count from the setup, so the trial runs from 0.1 to 0.2 seconds. The music
    // follows another 0.1 seconds later, at about 0.3, so that it doesn't start during the trial.
    theScheduler().once(0.2, [] {
        device::sdkCallFunc("audioStop");
        theScheduler().once(0.1,
                            [] { AudioManager::getInstance().playMusic(AUDIO_TYPE::SCENE, "s_001", true); });
    });
}

// In mode 10 the device records and its failures are counted; in other modes SoundRecorder does,
// and the count stays untouched.
void callAudioStart() {
    logCall("callAudioStart");
    NativeCalls& calls = nativeCalls();
    if (!recordsThroughDevice())
        return SoundRecorder::getInstance().startRecord(AUDIO_RECORD_FILE, calls.AUDIO_RECORD_TYPE);
    // Only the answer 1 means that recording began, and it clears the count, so failures add up
    // only when they follow one another.
    if (device::sdkCallFunc("audioStart") == 1) {
        calls.audio_record_err = 0;
        return;
    }
    game_print("录音开始失败");
    // With two failures borne, the third forces a new setup. That doesn't clear the count, so a
    // fourth failure forces one too. The recording itself isn't started again here; that takes
    // another call.
    if (++calls.audio_record_err > FAILURES_BORNE) callAudioInit({}, {}, true);
}

void callAudioStop() {
    logCall("callAudioStop");
    if (!recordsThroughDevice()) return SoundRecorder::getInstance().stopRecord();
    device::sdkCallFunc("audioStop");
}

void callAudioSetVolume(double volume) {
    logCall("callAudioSetVolume", {volume});
    // The player's switch for voice counts as on until it is stored. While it is off the device
    // gets 0 instead of the wanted volume. It is read at each call, so a change of the switch is
    // heard only after the next one.
    const bool is_on = SysEnv::getInstance().getBool(SysEnv::keys::voice_is_open, true);
    device::sdkCallFunc("audioSetVolume", "", is_on ? volume : 0);
}

double callAudioGetVolume() {
    logCall("callAudioGetVolume");
    return device::sdkCallFunc("audioGetVolume");
}

bool callAudioIsRecording() {
    logCall("callAudioIsRecording");
    return device::sdkCallFunc("audioIsRecording") == 1;
}

// Without paths it reads "vtkn.wav" or "vtkn.mp3", depending on the recording mode, and writes
// "vtkn_encode_out.wav", both in the voice folder.
bool callSpeexEncode(std::optional<std::string> input, std::optional<std::string> output) {
    logCall("callSpeexEncode", {input, output});
    return GameLibrary::getInstance().speex_encode(
        input ? *input : PathTool::getVoicePath(getChatFileName(AUDIO_RECORD_FILE)),
        output ? *output : PathTool::getVoicePath(AUDIO_WAV_FILE_ENCODE_OUT));
}

void callSpeexDecode(std::optional<std::string> input, const std::string& output) {
    logCall("callSpeexDecode", {input, output});
    // On a desktop nothing is decoded, so callers can't count on the output file being there.
    if (build().isDesktop()) return;
    GameLibrary::getInstance().speex_decode(input ? *input : PathTool::getVoicePath(AUDIO_WAV_FILE_DECODE_IN),
                                            output);
}

// Called before each recognition, but the flag lets the command through once. It is raised whether
// or not the device succeeds.
void callSpeechInit() {
    logCall("callSpeechInit");
    if (!std::exchange(nativeCalls().speech_init, true)) device::sdkCallFunc("speechInit");
}

// Reads the whole recording and sends its bytes. If the file can't be read, the request goes on
// with empty data instead of stopping.
void callSpeechRecognizeDo(const Value& first, std::function<void(std::string_view)> callback) {
    logCall("callSpeechRecognizeDo", {first});
    const std::string recording = PathTool::getVoicePath(std::string(AUDIO_RECORD_FILE) + ".wav");
    callSpeechRecognize(first, readBinaryFile(recording).value_or(""));
    // Stored after the request is out, which relies on the answer coming later and not from within
    // the call. `callBackSpeech` picks it up.
    nativeCalls().speech_recognize_fun = std::move(callback);
}

void callSpeechRecognizeFile(const Value& first, std::string_view second) {
    logCall("callSpeechRecognizeFile", {first, second});
    callSpeechInit();
    device::sdkCallFunc("speechRecognize", second, 0, 0, first.isNothing() ? "" : toText(first));
}

// The length defaults to the size of the data. The log gets that number instead of the data, which
// is raw sound.
void callSpeechRecognize(const Value& first, std::string_view data, std::optional<double> length) {
    const double bytes = length.value_or(static_cast<double>(data.size()));
    logCall("callSpeechRecognize", {first, bytes});
    // Windows leaves before the setup, so `speech_init` isn't raised by this route and no answer
    // follows.
    if (build().PLATFORM == BuildGlobals::WINDOWS) return;
    callSpeechInit();
    DeviceObject::getInstance().speechRecognize(first, data, bytes);
}

void callWebcamTakePhoto(std::optional<std::string> folder, std::optional<std::string> name) {
    takePicture(CAMERA, "未獲取相機權限", std::move(folder), std::move(name));
}

void callWebcamOpenPhotoGallery(std::optional<std::string> folder, std::optional<std::string> name) {
    takePicture(GALLERY, "未获取相机权限", std::move(folder), std::move(name));
}

void saveImageToPhoto(std::string_view image, std::optional<double> number) {
    device::sdkCallFunc("savePhoto", image, number.value_or(0));
}

std::string callIDFA() {
    return device::getIdFa();
}
std::string getBindPhone() {
    return device::callFunc("getBindPhone");
}

void bindPhone(std::string_view number, std::string_view text,
               std::function<void(const Value&, const Value&)> callback) {
    // Without a number nothing is sent, and a callback that still waits for an earlier request
    // stays in place.
    if (number.empty()) return;
    nativeCalls().bind_phone_back_func = std::move(callback);
    device::callFunc("bindPhone", number, 0, 0, text);
}

void showRealNameWindow() {
    device::callFunc("realNameVerify");
}
std::string queryRealNameInfo() {
    return device::callFunc("queryRealName");
}

void wxShareText(std::string_view text, std::optional<double> target) {
    device::callFunc("wx_share_text", text, target.value_or(USUAL_TARGET));
}

// Sends four fields in every case: without a thumbnail the image stands in for it, as in
// "title#content#a.png#a.png".
void wxSharePhoto(const std::string& title, const std::string& content, const std::string& image,
                  std::optional<std::string> thumbnail, std::optional<double> target,
                  std::optional<double> size) {
    share("wx_share_photo", {title, content, image, thumbnail.value_or(image)}, target, size);
}

void wxShareUrl(const std::string& title, const std::string& content, const std::string& link,
                std::optional<std::string> thumbnail, std::optional<double> target,
                std::optional<double> size) {
    // Unlike in `wxSharePhoto`, a missing thumbnail leaves the text with three fields.
    std::vector<std::string> fields = {title, content, link};
    if (thumbnail) fields.push_back(*thumbnail);
    share("wx_share_url", fields, target, size);
}

// A callback is taken out before it runs, since it may start the next request.

void callBackSpeech(int code, std::string_view text) {
    // A failure uses up the callback as well: with a code other than 0 it is dropped without being
    // called.
    const auto callback = std::exchange(nativeCalls().speech_recognize_fun, nullptr);
    if (code == 0 && callback) callback(text);
}

// Here 0 is success and the text names the new picture; with any other code the text is shown to
// the player.
void callBackWebcam(int code, std::string_view text) {
    logCall("callBackWebcam", {code, text});
    if (code != 0) return message(text);
    MainuiController::getInstance().updateCustomHeadImg(text);
}

// Here 1 is success, unlike in `callBackWebcam`, and other codes pass without a message.
void OnPhotoReceive(int code, std::string_view text) {
    if (code == 1) MainuiController::getInstance().updateCustomHeadImg(text);
}

// The codes are reversed against `callBackWebcam`: 0 is the failure, and anything else is reported
// through RoleController as a success. The failure's text is shown only on the platform
// "release2", and only once a window has filled `show_alert`; otherwise a plain message appears.
void cosUploadImageCallback(int code, std::string_view text) {
    if (code != 0) return RoleController::getInstance().tellServerCustomSuccess();
    const auto& show_alert = nativeCalls().show_alert;
    if (build().PLATFORM_NAME != "release2" || !show_alert) return message(TI18N("上傳圖片失敗"));
    show_alert("頭像上傳失敗：" + std::string(text), TI18N("確定"));
}

void bindPhoneBack(const Value& first, const Value& second) {
    const auto callback = std::exchange(nativeCalls().bind_phone_back_func, nullptr);
    if (callback) callback(first, second);
}

// A result above 0 means verified and lowers both window flags; otherwise they keep their values.
// RoleController gets the result in either case, with negative ones raised to 0, so -1 arrives as
// 0.
void sdkBackRealName(double result) {
    NativeCalls& calls = nativeCalls();
    calls.DO_NOT_REALNAME_STATUS = result <= 0;
    if (result > 0) calls.OPEN_SDK_VISITIOR_WINDOW = calls.NEED_OPEN_OPEN_SDK_VISITIOR_WINDOW = false;
    RoleController::getInstance().sender10395(std::max(result, 0.0));
}

// The text is shown whatever the code; only 0 leads to the follow-up request.
void wxShareBack(int code, std::string_view text) {
    logCall("wxShareBack", {code, text});
    message(text);
    if (code == 0) PartnersummonController::getInstance().send23203();
}

// Callers find these functions and variables by text, so a changed name still compiles but breaks
// them at run time.
void publishNativeCalls(Names& names) {
    // An answer without a text is an answer too.
    const auto answer = [&names](std::string_view name, void (*callback)(int, std::string_view)) {
        // The function pointer is copied into the wrapper, since the wrapper is called long after
        // `answer` has returned.
        names.function(name, [callback](int code, const std::optional<std::string>& text) {
            callback(code, text.value_or(""));
        });
    };
    NativeCalls& calls = nativeCalls();
    names.variable("AUDIO_RECORD_TYPE", calls.AUDIO_RECORD_TYPE);
    names.set("AUDIO_RECORD_FILE", AUDIO_RECORD_FILE);
    names.set("AUDIO_WAV_FILE_ENCODE_OUT", AUDIO_WAV_FILE_ENCODE_OUT);
    names.set("AUDIO_WAV_FILE_DECODE_IN", AUDIO_WAV_FILE_DECODE_IN);
    names.variable("_callSpeechInit", calls.speech_init);
    names.variable("_speech_recognize_fun", calls.speech_recognize_fun);
    names.variable("_callAudioInit", calls.audio_init);
    names.variable("__audio_record_err", calls.audio_record_err);
    names.variable("__bind_phone_back_func", calls.bind_phone_back_func);
    names.variable("DO_NOT_REALNAME_STATUS", calls.DO_NOT_REALNAME_STATUS);
    names.variable("OPEN_SDK_VISITIOR_WINDOW", calls.OPEN_SDK_VISITIOR_WINDOW);
    names.variable("NEED_OPEN_OPEN_SDK_VISITIOR_WINDOW", calls.NEED_OPEN_OPEN_SDK_VISITIOR_WINDOW);

    names.function("getChatFileName", getChatFileName);
    names.function("callAudioInit", callAudioInit);
    names.function("callAudioStart", callAudioStart);
    names.function("callAudioStop", callAudioStop);
    names.function("callAudioSetVolume", callAudioSetVolume);
    names.function("callAudioGetVolume", callAudioGetVolume);
    names.function("callAudioIsRecording", callAudioIsRecording);
    names.function("callSpeexEncode", callSpeexEncode);
    names.function("callSpeexDecode", callSpeexDecode);
    names.function("callSpeechInit", callSpeechInit);
    names.function("callSpeechRecognizeDo", callSpeechRecognizeDo);
    names.function("callSpeechRecognizeFile", callSpeechRecognizeFile);
    names.function("callSpeechRecognize", callSpeechRecognize);
    names.function("callWebcamTakePhoto", callWebcamTakePhoto);
    names.function("callWebcamOpenPhotoGallery", callWebcamOpenPhotoGallery);
    names.function("saveImageToPhoto", saveImageToPhoto);
    names.function("callIDFA", callIDFA);
    names.function("getBindPhone", getBindPhone);
    // A missing number becomes an empty one, which `bindPhone` ignores.
    names.function("bindPhone", [](std::optional<std::string> number, std::optional<std::string> text,
                                   std::function<void(const Value&, const Value&)> callback) {
        bindPhone(number.value_or(""), text.value_or(""), std::move(callback));
    });
    names.function("showRealNameWindow", showRealNameWindow);
    names.function("queryRealNameInfo", queryRealNameInfo);
    names.function("wxShareText", wxShareText);
    names.function("wxSharePhoto", wxSharePhoto);
    names.function("wxShareUrl", wxShareUrl);

    answer("callBackSpeech", callBackSpeech);
    answer("callBackWebcam", callBackWebcam);
    answer("OnPhotoReceive", OnPhotoReceive);
    names.function("cosDownloadImageCallback", [] {});
    answer("cosUploadImageCallback", cosUploadImageCallback);
    names.function("bindPhoneBack", bindPhoneBack);
    names.function("sdkBackRealName", sdkBackRealName);
    answer("wxShareBack", wxShareBack);
}

}
