/*
 * Checks the voice message format and the playing of sounds with a tone that is made on the spot.
 * The tone is encoded, decoded and compared by its length and its number of waves, since a lossy
 * format does not keep the samples. Damaged messages and odd recordings must be refused. Playing
 * uses SDL's dummy driver, so no sound device is needed.
 */
#include "platform/system/audio.h"
#include "platform/system/files.h"
#include "platform/system/voice_message.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstring>
#include <numbers>

using namespace quest;

namespace {

struct SoundTest : testing::Test {
    Game game;
    std::string folder = theFiles().writablePath();

    /// A second of a tone in stereo at 44100 Hz.
    std::string tone() {
        constexpr int RATE = 44100;
        // The header contains zero bytes, so its length of 44 has to be given. It is fixed text,
        // and changing RATE alone would not change it.
        std::string file(
            "RIFF\0\0\0\0WAVEfmt \x10\0\0\0\1\0\2\0\x44\xac\0\0\x10\xb1\2\0\4\0\x10\0data\x10\xb1\2\0", 44);
        for (int time = 0; time < RATE; ++time) {
            const auto sample =
                static_cast<int16_t>(8000 * std::sin(time * 440.0 / RATE * 2 * std::numbers::pi));
            // Both sides get the same sample, so mixing them into one keeps the tone.
            for (int side = 0; side < 2; ++side) file.append(reinterpret_cast<const char*>(&sample), 2);
        }
        writeFile(folder + "tone.wav", file);
        return folder + "tone.wav";
    }
};

/// How often the wave goes up through zero.
int waves(std::string_view wav) {
    int count = 0;
    int16_t last = 0;
    // Starts behind the 44 bytes of the header and leaves out a last odd byte.
    for (size_t position = 44; position + 1 < wav.size(); position += 2) {
        int16_t sample;
        std::memcpy(&sample, &wav[position], 2);
        // The first sample has no negative one before it, so 440 full waves count as about 439,
        // which the tolerance of the test allows for.
        count += last < 0 && sample >= 0;
        last = sample;
    }
    return count;
}

}

TEST_F(SoundTest, AVoiceMessageIsSmallAndSoundsTheSame) {
    const std::string message = folder + "message";
    const std::string heard = folder + "heard.wav";
    ASSERT_TRUE(encodeVoice(tone(), message));
    ASSERT_TRUE(decodeVoice(message, heard));
    // The tone itself takes 44 + 44100 * 4 = 176444 bytes.
    EXPECT_LT(*theFiles().size(message), 4000);
    const std::string wav = *readFile(heard);
    // One second comes back as one channel of 16000 samples with two bytes each, about 32044 bytes
    // in all.
    EXPECT_NEAR(wav.size(), 44 + 2 * 16000, 200);
    EXPECT_NEAR(waves(wav), 440, 5);
}

TEST_F(SoundTest, WhatIsNoVoiceMessageIsRefused) {
    const std::string message = folder + "message";
    const std::string heard = folder + "heard.wav";
    ASSERT_TRUE(encodeVoice(tone(), message));
    const std::string whole = *readFile(message);
    // Every size here is below the whole, so each file lacks at least its last byte.
    for (size_t size = 0; size < whole.size(); size += 97) {
        writeFile(message, whole.substr(0, size));
        EXPECT_FALSE(decodeVoice(message, heard)) << size;
    }
    writeFile(message, "QVM1\xff\xff\xff\xff" + std::string(1000, '\1'));
    EXPECT_FALSE(decodeVoice(message, heard));
    EXPECT_FALSE(decodeVoice(folder + "missing", heard));
    EXPECT_FALSE(encodeVoice(message, heard));
    // A refusal must not leave a half-written recording behind.
    EXPECT_FALSE(theFiles().exists(heard));
}

TEST_F(SoundTest, ARecordingIsMeasuredBeforeItIsConverted) {
    // Writes a recording with one byte per sample, putting rate and length over the placeholders
    // "rate" and "size" at 24 and 40.
    const auto encodes = [&](uint32_t rate, uint32_t bytes) {
        std::string file("RIFF\0\0\0\0WAVEfmt \x10\0\0\0\1\0\1\0rate\0\0\0\0\1\0\x08\0datasize", 44);
        std::memcpy(&file[24], &rate, 4);
        std::memcpy(&file[40], &bytes, 4);
        writeFile(folder + "odd.wav", file + std::string(bytes, '\x80'));
        return encodeVoice(folder + "odd.wav", folder + "message");
    };
    EXPECT_TRUE(encodes(8000, 782));
    EXPECT_FALSE(encodes(8000, 0));
    // One byte per sample makes this 301 seconds.
    EXPECT_FALSE(encodes(8000, 8000 * 301));
    EXPECT_FALSE(encodes(1, 100));
    // The same 782 bytes pass at a rate of 8000, so it is the rate that is refused here.
    EXPECT_FALSE(encodes(2'000'000'000, 782));
}

TEST_F(SoundTest, PlaysSideBySideAndStopsOne) {
    // Before the audio is opened, playing must do no harm and give an id that doesn't play.
    EXPECT_FALSE(theAudio().isPlaying(theAudio().play(tone())));

    // SDL reads this when the audio is opened, so it has to be set before.
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    theAudio().open();
    theAudio().playMusic(tone(), true);
    const Audio::Id first = theAudio().play(tone(), true);
    const Audio::Id second = theAudio().play(tone(), true, Audio::VOICE);
    EXPECT_TRUE(theAudio().isPlaying(first));
    theAudio().stop(first);
    EXPECT_FALSE(theAudio().isPlaying(first));
    EXPECT_TRUE(theAudio().isPlaying(second));
    const Audio::Id third = theAudio().play(tone(), true);
    // The id of an ended sound stays harmless, even if its place now belongs to the third one.
    theAudio().stop(first);
    EXPECT_TRUE(theAudio().isPlaying(third)) << "an ended sound's place was taken over";
    EXPECT_FALSE(theAudio().isPlaying(theAudio().play(folder + "missing.wav")));
}
