#pragma once

#include "core/game.h"

namespace quest {

// What features ask of the phone, and what the phone answers. Answers come later, through callbacks of the
// native layer; on a device that lacks a service none comes.

/// File names of voice messages.
constexpr std::string_view AUDIO_RECORD_FILE = "vtkn";
constexpr std::string_view AUDIO_WAV_FILE_ENCODE_OUT = "vtkn_encode_out.wav";
constexpr std::string_view AUDIO_WAV_FILE_DECODE_IN = "vtkn_decode_in.wav";

struct NativeCalls : Object {
    /// 10 records WAV files through the device, any other mode MP3 files through the recorder.
    int AUDIO_RECORD_TYPE = 10;

    // What was set up in this run, and what waits for an answer.
    bool speech_init = false;
    bool audio_init = false;
    /// Recordings that didn't start since the last one that did.
    int audio_record_err = 0;
    std::function<void(std::string_view text)> speech_recognize_fun;
    std::function<void(const Value& first, const Value& second)> bind_phone_back_func;

    // The check of the player's real name, for the feature layer.
    bool DO_NOT_REALNAME_STATUS = false;
    bool OPEN_SDK_VISITIOR_WINDOW = false;
    bool NEED_OPEN_OPEN_SDK_VISITIOR_WINDOW = false;

    /// Shows a text with one button; the window for alerts fills it.
    std::function<void(std::string_view text, std::string_view button)> show_alert;
};

inline NativeCalls& nativeCalls() {
    return Game::current().the<NativeCalls>();
}

// Voice messages. Without paths, the files have the names above.
std::string getChatFileName(std::string_view name);
void callAudioInit(std::optional<std::string> path = {}, std::optional<double> rate = {}, bool force = false);
void callAudioStart();
void callAudioStop();
void callAudioSetVolume(double volume);
double callAudioGetVolume();
bool callAudioIsRecording();
/// Makes a small file of a recording; answers whether it worked.
bool callSpeexEncode(std::optional<std::string> input = {}, std::optional<std::string> output = {});
void callSpeexDecode(std::optional<std::string> input, const std::string& output);

// What a voice message says.
void callSpeechInit();
/// Of the message that was recorded last.
void callSpeechRecognizeDo(const Value& first, std::function<void(std::string_view text)> callback);
void callSpeechRecognizeFile(const Value& first, std::string_view second);
void callSpeechRecognize(const Value& first, std::string_view data, std::optional<double> length = {});

// Pictures. A new one becomes the player's head.
void callWebcamTakePhoto(std::optional<std::string> folder = {}, std::optional<std::string> name = {});
void callWebcamOpenPhotoGallery(std::optional<std::string> folder = {}, std::optional<std::string> name = {});
void saveImageToPhoto(std::string_view image, std::optional<double> number = {});

// The account.
std::string callIDFA();
std::string getBindPhone();
void bindPhone(std::string_view number, std::string_view text,
               std::function<void(const Value& first, const Value& second)> callback);
void showRealNameWindow();
std::string queryRealNameInfo();

// Sharing. The target is a number of the native layer's.
void wxShareText(std::string_view text, std::optional<double> target = {});
void wxSharePhoto(const std::string& title, const std::string& content, const std::string& image,
                  std::optional<std::string> thumbnail = {}, std::optional<double> target = {},
                  std::optional<double> size = {});
void wxShareUrl(const std::string& title, const std::string& content, const std::string& link,
                std::optional<std::string> thumbnail = {}, std::optional<double> target = {},
                std::optional<double> size = {});

// The native layer calls these by their names.
void callBackSpeech(int code, std::string_view text);
void callBackWebcam(int code, std::string_view text);
void OnPhotoReceive(int code, std::string_view text);
void cosUploadImageCallback(int code, std::string_view text);
void bindPhoneBack(const Value& first, const Value& second);
void sdkBackRealName(double result);
void wxShareBack(int code, std::string_view text);

void publishNativeCalls(Names& names);

}
