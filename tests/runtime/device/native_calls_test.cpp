/*
 * Drives the calls between the game and its device, with a recording device in the phone's place.
 * A request goes out through a C++ function or through its name in game.names, and the recorder
 * notes it as one line such as "webcam(folder, 0, 7, )". The tests then call the callbacks by
 * hand, so they decide the order and number of answers. taken() hands over the noted lines and
 * empties the list, so a later comparison holds just the calls made since. Voice chat is tested
 * alike, with a recording vendor kit whose handlers the test fires itself.
 */
#include "runtime/fixture.h"

#include "core/build_globals.h"
#include "core/events.h"
#include "runtime/device/audio_manager.h"
#include "runtime/device/device.h"
#include "runtime/device/native_calls.h"
#include "runtime/device/voice_talk.h"
#include "services/feature_functions.h"
#include "services/features.h"
#include "services/path_tool.h"
#include "services/sys_env.h"
#include "support/recording_device.h"

using namespace quest;

namespace {

using Lines = std::vector<std::string>;

struct NativeCallsTest : RuntimeTest {
    NativeCallsTest() {
        FeatureFunctions::getInstance().message = [this](std::string_view text) {
            toasts.emplace_back(text);
        };
    }
    const std::string voice = PathTool::getVoicePath("");
    Lines toasts;
};

}

// No recording device exists here, so the getters must fall back to fixed answers: an empty text,
// -1 or false. "sdkExit" has to end the game even so, because the exit can't depend on a phone
// being there to carry it out.
TEST_F(NativeCallsTest, WithoutAPhoneNothingAnswers) {
    EXPECT_EQ(device::getDeviceName(), "");
    EXPECT_EQ(device::getBatteryLevel(), -1);
    EXPECT_FALSE(device::isWifiState());
    EXPECT_EQ(device::sdkCallFunc(""), -1);
    EXPECT_FALSE(theClock().hasEnded());
    device::sdkCallFunc("sdkExit");
    EXPECT_TRUE(theClock().hasEnded());
}

TEST_F(NativeCallsTest, AbsentSlotsAreEmpty) {
    test::RecordingDevice phone;
    game.names.get("callFunc")("idfa");
    // A call without an operation must reach no device: the list below holds one line for "idfa"
    // and none for this.
    game.names.get("callFunc")();
    // The skipped third argument arrives as 0 and the missing last one as an empty text, so 7
    // keeps its own place.
    game.names.get("sdkCallFunc")("webcam", "folder", Value(), 7);
    EXPECT_EQ(phone.taken(), (Lines{"idfa(, 0, 0, )", "webcam(folder, 0, 7, )"}));
    // Of the three states only 3 counts as wifi; a plain test for non-zero would accept 1 and 2 as
    // well.
    for (const int state : {1, 2, 3}) {
        phone.numbers["wifiState"] = state;
        EXPECT_EQ(device::isWifiState(), state == 3);
    }
}

// On the Mac both answers come from the device, the pay id as the text "9". On Windows the same
// device is ignored: the channel is APP_ROUTE, and the pay id is a number, 102 with a route and
// 101 without. Comparing with Value keeps text and number apart.
TEST_F(NativeCallsTest, TheChannelOfADesktopIsItsEdition) {
    test::RecordingDevice phone;
    phone.texts = {{"channel", "vor"}, {"payChannel", "9"}};
    build().APP_ROUTE = "p802";
    build().PLATFORM = BuildGlobals::MAC;
    EXPECT_EQ(device::getChannel(), "vor");
    EXPECT_EQ(device::getChannelPayId(), Value("9"));
    build().PLATFORM = BuildGlobals::WINDOWS;
    EXPECT_EQ(device::getChannel(), "p802");
    EXPECT_EQ(device::getChannelPayId(), Value(102));
    build().APP_ROUTE.reset();
    EXPECT_EQ(device::getChannel(), "");
    EXPECT_EQ(device::getChannelPayId(), Value(101));
}

TEST_F(NativeCallsTest, TheRecorderIsSetUpOnceAndAgainAfterThreeFailures) {
    test::RecordingDevice phone;
    callAudioInit();
    // The trial start and stop that follow the set-up come by way of the clock, so it has to run
    // before the lines are compared.
    theClock().run(0.5);
    const std::string usual = "audioInit(" + voice + "vtkn.wav, 16000, ";
    EXPECT_EQ(phone.taken(), (Lines{usual + "2, )", "audioStart(, 0, 0, )", "audioStop(, 0, 0, )"}));
    EXPECT_EQ(AudioManager::getInstance().getMusicInfo()->name, "s_001");
    callAudioInit();
    EXPECT_EQ(phone.taken(), Lines{});

    const std::string start = "audioStart(, 0, 0, )";
    // The third failure brings a new set-up and so does the fourth, as setting up doesn't clear
    // the count: start, start, start, init, start, init. These later set-ups pass 0 where the
    // first passed 2.
    for (int failure = 0; failure < 4; ++failure) callAudioStart();
    EXPECT_EQ(phone.taken(), (Lines{start, start, start, usual + "0, )", start, usual + "0, )"}));
    // An answer of 1 ends the run of failures. The failing call after it would otherwise be the
    // fifth in a row and add an audioInit line.
    phone.numbers["audioStart"] = 1;
    callAudioStart();
    phone.numbers["audioStart"] = -1;
    callAudioStart();
    EXPECT_EQ(phone.taken(), (Lines{start, start}));

    // With the voice switched off the requested 80 never reaches the device, which is told 0
    // instead.
    SysEnv::getInstance().setValue(SysEnv::keys::voice_is_open, false);
    callAudioSetVolume(80);
    EXPECT_EQ(phone.taken(), Lines{"audioSetVolume(, 0, 0, )"});
}

// AUDIO_RECORD_TYPE decides both the file ending and who records. Before it is set the name ends
// in .wav, with dashes turned into underscores; with 3 it ends in .mp3, and callAudioStart goes to
// SoundRecorder with the name "vtkn" and the mode, noted as "vtkn3".
TEST_F(NativeCallsTest, OtherModesRecordWithTheRecorder) {
    Lines recorded;
    SoundRecorder::getInstance().startRecord = [&](std::string_view name, int mode) {
        recorded.push_back(std::string(name) + std::to_string(mode));
    };
    EXPECT_EQ(getChatFileName("a-b-c"), "a_b_c.wav");
    game.names.set("AUDIO_RECORD_TYPE", 3);
    EXPECT_EQ(getChatFileName("abc"), "abc.mp3");
    callAudioStart();
    EXPECT_EQ(recorded, Lines{"vtkn3"});
}

TEST_F(NativeCallsTest, AVoiceMessageGoesThroughTheCodec) {
    // The length 44 must be given, since the literal contains zero bytes and a std::string made
    // from the bare pointer would end at the first one.
    std::string wav("RIFF\0\0\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x80\x3e\0\0\0\x7d\0\0\2\0\x10\0data\0\x7d\0\0",
                    44);
    wav += std::string(32000, '\0');
    ASSERT_TRUE(writeFile(voice + "vtkn.wav", wav));
    EXPECT_TRUE(callSpeexEncode());
    const std::string message = readFile(voice + "vtkn_encode_out.wav").value_or("");
    EXPECT_GT(message.size(), 0);
    // The input is 44 + 32000 = 32044 bytes, so the encoded message has to stay below 6408. The
    // decoded file is compared by size alone, with 700 bytes of leeway.
    EXPECT_LT(message.size(), wav.size() / 5);
    callSpeexDecode(voice + "vtkn_encode_out.wav", voice + "heard.wav");
    EXPECT_NEAR(readFile(voice + "heard.wav").value_or("").size(), wav.size(), 700);
}

TEST_F(NativeCallsTest, AnAnswerEndsTheRequest) {
    test::RecordingDevice phone;
    ASSERT_TRUE(writeFile(voice + "vtkn.wav", "bytes"));
    Lines heard;
    const auto hear = [&](std::string_view text) { heard.emplace_back(text); };
    callSpeechRecognizeDo(5, hear);
    EXPECT_EQ(phone.taken(), (Lines{"speechInit(, 0, 0, )", "recognize 5 bytes 5"}));
    // A failed answer uses up the request too: the handler hears nothing, and the good answer
    // after it finds nobody waiting. The second request shows the same for success, where "again"
    // is dropped.
    game.names.get("callBackSpeech")(1);
    callBackSpeech(0, "late");
    EXPECT_EQ(heard, Lines{});
    callSpeechRecognizeDo(5, hear);
    callBackSpeech(0, "hello");
    callBackSpeech(0, "again");
    EXPECT_EQ(heard, Lines{"hello"});

    phone.taken();
    game.names.get("callSpeechRecognizeFile")(5, "a.wav");
    EXPECT_EQ(phone.taken(), Lines{"speechRecognize(a.wav, 0, 0, 5)"});
    // An empty number must not be sent; the device sees just the requests for 123 and 456.
    bindPhone("", "x", nullptr);
    // The handler starts the next request while it is being called. It must therefore be taken out
    // before the call: clearing it afterwards would remove the new handler as well. "one" reaches
    // the first handler, which notes the status 0, "two" reaches the second, and "three" finds
    // none.
    bindPhone("123", "x", [&](const Value& first, const Value&) {
        heard.push_back(toText(first));
        bindPhone("456", "y", [&](const Value&, const Value& second) { heard.push_back(toText(second)); });
    });
    bindPhoneBack(0, "one");
    bindPhoneBack(0, "two");
    bindPhoneBack(0, "three");
    EXPECT_EQ(heard, (Lines{"hello", "0", "two"}));
    EXPECT_EQ(phone.taken(), (Lines{"bindPhone(123, 0, 0, x)", "bindPhone(456, 0, 0, y)"}));
}

// Two gates come before the camera. Without CAN_USE_CAMERA the player gets the first toast and the
// device isn't even asked; with it, "checkcamera" must answer the text "true", or the second toast
// appears and no "webcam" call follows.
TEST_F(NativeCallsTest, PicturesNeedThePlayersLeave) {
    test::RecordingDevice phone;
    callWebcamTakePhoto();
    build().CAN_USE_CAMERA = true;
    callWebcamOpenPhotoGallery();
    EXPECT_EQ(phone.taken(), Lines{"checkcamera(, 0, 0, )"});
    EXPECT_EQ(toasts,
              (Lines{"請下載最新的安裝包進行遊戲體驗，非常抱歉給你帶來不好的遊戲體驗。", "未获取相机权限"}));
    phone.texts["checkcamera"] = "true";
    callWebcamTakePhoto("folder/");
    EXPECT_EQ(phone.taken(), (Lines{"checkcamera(, 0, 0, )", "webcam(folder/, 3, 0, photo.jpg)"}));

    Lines heads;
    MainuiController::getInstance().updateCustomHeadImg = [&](std::string_view head) {
        heads.emplace_back(head);
    };
    game.names.get("callBackWebcam")(0, "a.jpg");
    // The two callbacks count success differently: callBackWebcam takes 0 for it, OnPhotoReceive
    // takes 1. So "c.jpg" with 0 is dropped here, while "a.jpg" with 0 was accepted above.
    game.names.get("OnPhotoReceive")(1, "b.jpg");
    game.names.get("OnPhotoReceive")(0, "c.jpg");
    game.names.get("callBackWebcam")(2, "refused");
    EXPECT_EQ(heads, (Lines{"a.jpg", "b.jpg"}));
    EXPECT_EQ(toasts.back(), "refused");
}

TEST_F(NativeCallsTest, SharesAndChecksNames) {
    test::RecordingDevice phone;
    game.names.get("wxSharePhoto")("title", "text", "a.png");
    // The closing 0 replaces the 1 that is sent when this argument is left out, as in the photo
    // line. The parts are joined with '#', and a photo's path goes out twice.
    game.names.get("wxShareUrl")("title", "text", "http://x", Value(), 0);
    game.names.get("wxShareText")("text");
    EXPECT_EQ(phone.taken(),
              (Lines{"wx_share_photo(title#text#a.png#a.png, 1, 200, )",
                     "wx_share_url(title#text#http://x, 0, 200, )", "wx_share_text(text, 1, 0, )"}));

    std::vector<double> results;
    RoleController::getInstance().sender10395 = [&](double result) { results.push_back(result); };
    nativeCalls().OPEN_SDK_VISITIOR_WINDOW = true;
    // A negative age is passed on as 0 and sets DO_NOT_REALNAME_STATUS but leaves the visitor
    // window open. The answer 18 goes through unchanged and clears both flags.
    game.names.get("sdkBackRealName")(-1, "ignored");
    EXPECT_EQ(game.names.get("DO_NOT_REALNAME_STATUS"), Value(true));
    EXPECT_TRUE(nativeCalls().OPEN_SDK_VISITIOR_WINDOW);
    sdkBackRealName(18);
    EXPECT_FALSE(nativeCalls().DO_NOT_REALNAME_STATUS || nativeCalls().OPEN_SDK_VISITIOR_WINDOW);
    EXPECT_EQ(results, (std::vector<double>{0, 18}));
}

namespace {

struct RecordingVoiceSdk : VoiceSdk {
    Value call(std::string_view operation, Args arguments) override {
        std::string line(operation);
        for (const Value& argument : arguments) line += " " + toText(argument);
        calls.push_back(line);
        // The running count serves as the vendor's answer, so a test can tell that a result was
        // passed through and which call it belongs to.
        return static_cast<int>(calls.size());
    }
    void registerScriptHandler(VoiceHandlers new_handlers) override { handlers = std::move(new_handlers); }

    VoiceHandlers handlers;
    Lines calls;
};

}

TEST(VoiceTalk, OffersTheVendorsOperationsAndTellsItsEvents) {
    Game game;
    game.the<Log>().write = [](std::string_view) {};
    publishVoiceTalk(game.names);
    EXPECT_TRUE(game.names.get("VoiceTalk").table()->empty()) << "without a vendor";

    Game other;
    Lines printed;
    other.the<Log>().write = [&](std::string_view line) { printed.emplace_back(line); };
    publishLog(other.names);
    build().VOICE_APP_KEY = "key";
    build().VOICE_APP_SECRET = "secret";
    const auto sdk = make<RecordingVoiceSdk>();
    VoiceSdkClass::getInstance().create = [&] { return sdk; };
    publishVoiceTalk(other.names);
    other.names.get("print")("room", 5, Value());
    EXPECT_EQ(printed.back(), "room\t5\tnothing");
    const Value talk = other.names.get("VoiceTalk");
    EXPECT_EQ(talk["init"](), Value(1));
    // A second init without unInit between is not passed to the vendor, and neither is a second
    // unInit. The vendor thus sees init, unInit, init as calls 1 to 3, and setServerRegion answers
    // 4.
    EXPECT_TRUE(talk["init"]().isNothing());
    EXPECT_EQ(talk["is_init"], Value(true));
    talk["unInit"]();
    EXPECT_TRUE(talk["is_init"].isNothing());
    talk["unInit"]();
    talk["init"]();
    EXPECT_EQ(talk["setServerRegion"](1, 2, 3), Value(4));
    // A missing argument is still handed on, as nothing, while the surplus 3 given to
    // setServerRegion is cut off.
    talk["setVolume"]();
    EXPECT_EQ(sdk->calls, (Lines{"init key secret 0 cn", "unInit", "init key secret 0 cn",
                                 "setServerRegion 1 2", "setVolume nothing"}));

    Lines events;
    // The handler captures name by value, because the events fire after this loop and its variable
    // are gone.
    for (const std::string_view name : {"Tips", "EnterRoom"})
        GlobalEvent::getInstance().Bind(name, [&, name](Args arguments) {
            events.push_back(std::string(name) + ":" + (arguments.empty() ? "" : toText(arguments[0])));
        });
    // Emptied so that the join found below can only have been made in response to an event, not by
    // the script. The unknown event 99 must pass without effect, and of the two errors just one
    // brings a tip.
    sdk->calls.clear();
    for (const int event : {0, 2, 5, 8, 99}) sdk->handlers.OnEvent(event, 0, "hall", "");
    for (const int error : {-1, -202}) sdk->handlers.OnEvent(12, error, "hall", "");
    EXPECT_EQ(sdk->calls, Lines{"joinChannelSingleMode test test 1 false"});
    EXPECT_EQ(events, (Lines{"Tips:初始化成功", "Tips:进入房间成功, ID: hall", "EnterRoom:", "Tips:退出房间",
                             "Tips:录音启动失败"}));
}
