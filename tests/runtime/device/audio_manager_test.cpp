/*
 * Checks the audio manager's rules for music, effects and voice lines through its own state and
 * the audio beneath it. Music remembers the track before, so that it can go back. Effects are
 * ended by a timer, and voice lines lower the music while they last. The tests move the clock by
 * hand, so seconds pass at once.
 */
#include "runtime/fixture.h"

#include "core/build_globals.h"
#include "core/modules.h"
#include "runtime/device/audio_manager.h"
#include "services/sys_env.h"

using namespace quest;

namespace {

struct AudioManagerTest : RuntimeTest {
    AudioManagerTest() {
        // One existing sound is copied under the names the tests need, and the voice line "hello"
        // is also listed in the configuration.
        const std::string sound = theFiles().read("sound/common/c_002.ogg").value_or("");
        for (const std::string name : {"dubbing/hello", "battle/hit"})
            putFile("sound/" + name + ".ogg", sound);
        const auto lines = Table::record({{"dubbing", Table::record({{"hello", make<Table>()}})}});
        game.the<Config>().set("VoiceData", Table::record({{"data_voice_info", lines}}));
    }
    std::string playing() { return audio.getMusicInfo() ? audio.getMusicInfo()->name : ""; }

    AudioManager& audio = AudioManager::getInstance();
};

}

TEST_F(AudioManagerTest, MusicGoesBackAndForth) {
    audio.playMusic(AUDIO_TYPE::SCENE, "town", true);
    // There is no earlier track yet, so this must leave the current one alone.
    audio.playLastMusic();
    EXPECT_EQ(playing(), "town");
    // Calls the same method by its name, as scripts do, with an empty value for the group.
    game.names.get("AudioManager")["playMusic"](&audio, Value(), "boss");
    EXPECT_EQ(playing(), "town") << "without a group";
    audio.playMusic(AUDIO_TYPE::BATTLE, "boss");
    audio.playMusic(AUDIO_TYPE::BATTLE, "boss", true);
    EXPECT_FALSE(audio.getMusicInfo()->is_loop) << "the track that plays goes on";
    audio.playLastMusic();
    EXPECT_EQ(playing(), "town");
    // Going back also restores whether the track repeats.
    EXPECT_TRUE(audio.getMusicInfo()->is_loop);
    // The two tracks trade places, so going back twice leads to the boss again.
    audio.playLastMusic();
    EXPECT_EQ(playing(), "boss");
    audio.stopMusic();
    EXPECT_EQ(playing(), "boss") << "it stays the track to go back from";
    audio.playLastMusic();
    audio.stopMusic();
    EXPECT_EQ(playing(), "") << "a battle before it is over";
    build().IS_VERIFYIOS_AUDIO = true;
    audio.playMusic(AUDIO_TYPE::SCENE, "town");
    EXPECT_EQ(playing(), "");
}

TEST_F(AudioManagerTest, EffectsEndAfterTenSeconds) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    theAudio().open();
    // It repeats, so it would not end by itself; whatever stops it is the manager.
    const auto hit = audio.playEffect(AUDIO_TYPE::COMMON, "c_button1", true);
    const auto kept = audio.playEffectForHandAudoRemove(AUDIO_TYPE::COMMON, "c_button1", true);
    ASSERT_TRUE(hit && kept);
    EXPECT_TRUE(theAudio().isPlaying(hit->sound_id));
    theClock().run(8.5);
    EXPECT_TRUE(theAudio().isPlaying(hit->sound_id));
    // That makes 11.5 seconds, beyond the limit of ten.
    theClock().run(3);
    EXPECT_FALSE(theAudio().isPlaying(hit->sound_id));
    // This kind is left to its caller and goes on until it is removed by its id.
    EXPECT_TRUE(theAudio().isPlaying(*kept));
    EXPECT_FALSE(audio.time_ticket) << "nothing is left to look for";
    audio.removeEffectBySoundId(kept);
    EXPECT_FALSE(theAudio().isPlaying(*kept));

    EXPECT_FALSE(audio.playEffect(AUDIO_TYPE::COMMON, "missing"));
    audio.playEffect(AUDIO_TYPE::BATTLE, "hit");
    audio.playEffect(AUDIO_TYPE::COMMON, "c_002");
    audio.stopAllSoundByType(AUDIO_TYPE::BATTLE);
    ASSERT_EQ(audio.effect_list.size(), 1);
    EXPECT_EQ(audio.effect_list.begin()->second.sound_type, "common");
}

TEST_F(AudioManagerTest, VoiceLinesLowerTheMusic) {
    const auto volume = [] { return theAudio().volume(Audio::MUSIC); };
    audio.playEffect(AUDIO_TYPE::DUBBING, "hello");
    // Full volume falls to 0.4 while the line lasts.
    EXPECT_DOUBLE_EQ(volume(), 0.4);
    theClock().run(3);
    audio.playEffect(AUDIO_TYPE::DUBBING, "hello");
    // 7.5 seconds after the first line but 4.5 after the second, which started the wait anew.
    theClock().run(4.5);
    EXPECT_DOUBLE_EQ(volume(), 0.4) << "until the second one is over";
    theClock().run(1);
    EXPECT_DOUBLE_EQ(volume(), 1);

    // The setting counts in percent, so 30 means a volume of 0.3.
    SysEnv::getInstance().setValue(SysEnv::keys::music_volume, 30);
    audio.playEffect(AUDIO_TYPE::DUBBING, "hello");
    // The lowering takes off a fixed amount and stops at zero; scaled like 1 to 0.4, the volume
    // would be 0.12.
    EXPECT_EQ(volume(), 0);
    theClock().run(6);
    SysEnv::getInstance().setValue(SysEnv::keys::audio_is_open, false);
    EXPECT_FALSE(audio.playEffect(AUDIO_TYPE::DUBBING, "hello"));
    // A line that isn't played must not lower the music either.
    EXPECT_DOUBLE_EQ(volume(), 0.3);

    SysEnv::getInstance().setValue(SysEnv::keys::music_is_open, false);
    audio.setMusicVolume(0.5);
    EXPECT_EQ(volume(), 0);
    // The wish is kept while the music is off, though nothing of it is heard.
    EXPECT_EQ(audio.music_volume, 0.5);
}
