/*
 * Plays music, effects, voice messages and video sounds through the audio layer and remembers what
 * is playing. Effects are entered in a list that a repeating timer goes through to stop the old
 * ones, and a voice line among them also lowers the music until a second timer restores it.
 * Volumes pass through the player's switches on their way to the audio layer. The last part
 * publishes all this by name.
 */
#include "runtime/device/audio_manager.h"

#include "core/build_globals.h"
#include "core/modules.h"
#include "services/game_net.h"
#include "services/path_tool.h"
#include "services/sys_env.h"

#include <algorithm>

namespace quest {

namespace {

constexpr double LONGEST_EFFECT = 10;
constexpr double USUAL_VOICE_LINE = 4;
/// How much quieter the music is during a voice line, of 100.
constexpr double LOWERED_BY = 60;

double musicSetting() {
    return SysEnv::getInstance().getNum(SysEnv::keys::music_volume, 100);
}
// A switch that was never stored counts as on.
bool isOn(std::string_view key) {
    return SysEnv::getInstance().getBool(key, true);
}

/// How many seconds a voice line lasts; nothing for any other sound.
std::optional<double> voiceLineLength(std::string_view group, std::string_view name) {
    // Without the table, or without an entry for this group and name, the sound is no voice line.
    // An entry that lacks a time counts as four seconds.
    const Table* lines = config("VoiceData");
    const Value line = lines ? lines->get("data_voice_info")[group][name] : Value();
    if (line.isNothing()) return std::nullopt;
    return line["time"].number(USUAL_VOICE_LINE);
}

}

void AudioManager::setUp() {
    // The settings run from 0 to 100, the volumes from 0 to 1, so a setting of 70 becomes 0.7.
    setMusicVolume(musicSetting() / 100);
    setEffectVolume(SysEnv::getInstance().getNum(SysEnv::keys::audio_volume, 100) / 100);
}

void AudioManager::playMusic(std::string_view group, std::string_view name, bool loop) {
    if (build().IS_VERIFYIOS_AUDIO || group.empty() || name.empty()) return;
    // Asking again for the current track neither restarts it nor changes last_music, even if loop
    // differs.
    if (music && music->type == group && music->name == name) return;
    const Music next = {std::string(group), std::string(name), loop};
    // The very first track becomes its own predecessor. After A and then B, music is B and
    // last_music is A.
    last_music = music ? music : next;
    music = next;
    theAudio().playMusic(PathTool::getSound(next.type, next.name), loop);
}

void AudioManager::playLastMusic() {
    // Works on a copy, because playMusic overwrites last_music. With B playing after A, this plays
    // A and leaves B as the last, so a second call returns to B.
    if (const auto last = last_music) playMusic(last->type, last->name, last->is_loop);
}

void AudioManager::stopMusic() {
    // If the track before was battle music, both records are forgotten: playLastMusic then does
    // nothing, and the next playMusic starts whatever it is given. Otherwise the records stay.
    if (last_music && last_music->type == AUDIO_TYPE::BATTLE) {
        music.reset();
        last_music.reset();
    }
    theAudio().stopMusic();
}

std::optional<std::string> AudioManager::findEffect(std::string_view group, std::string_view name) const {
    if (build().IS_VERIFYIOS_AUDIO || name.empty()) return std::nullopt;
    const std::string file = PathTool::getSound(group, name);
    // The switch is looked at when an effect starts, so nothing is started while effects are off,
    // rather than started silently.
    if (!PathTool::isFileExist(file) || !isOn(SysEnv::keys::audio_is_open)) return std::nullopt;
    return file;
}

std::optional<AudioManager::Effect> AudioManager::playEffect(std::string_view group, std::string_view name,
                                                             bool loop) {
    const auto file = findEffect(group, name);
    if (!file) return std::nullopt;
    // One timer serves all effects. It is made with the first effect and removed by removeEffect
    // once the list is empty.
    if (!time_ticket) time_ticket = GlobalTimeTicket::getInstance().add([this] { removeEffect(); }, 1);
    const Audio::Id sound = theAudio().play(*file, loop);
    const Effect effect = {*file, sound, std::string(group), GameNet::getInstance().getTime()};
    // Being in this list is what makes the effect subject to the age limit and to
    // stopAllSoundByType. That holds for looped effects too.
    effect_list[sound] = effect;
    // The music stays low for one second longer than the line: a line of 4 seconds lowers it for
    // 5.
    if (const auto length = voiceLineLength(group, name)) lowerMusic(*length + 1);
    return effect;
}

void AudioManager::lowerMusic(double seconds) {
    GlobalTimeTicket& timers = GlobalTimeTicket::getInstance();
    // A pending timer means that the music is low already, so only the time is counted anew from
    // this line. Without this, the timer of an earlier line would bring the music back in the
    // middle of the later one. Otherwise the volume drops by 60 points but not below zero: a
    // setting of 100 gives 0.4, a setting of 40 gives 0.
    if (voice_time_ticket)
        timers.remove(*voice_time_ticket);
    else
        setMusicVolume(std::max(musicSetting() - LOWERED_BY, 0.0) / 100);
    voice_time_ticket = timers.add(
        [this] {
            // Reads the setting again instead of restoring a saved volume, so a change made by the
            // player during the line is kept.
            setMusicVolume(musicSetting() / 100);
            voice_time_ticket.reset();
        },
        seconds, 1);
}

void AudioManager::stopEffects(const std::function<bool(const Effect&)>& which) {
    // Stops and forgets in one step, so that the list never keeps an effect that was stopped here.
    std::erase_if(effect_list, [&](const auto& entry) {
        if (!which(entry.second)) return false;
        theAudio().stop(entry.first);
        return true;
    });
}

void AudioManager::removeEffectByData(const Effect& effect) {
    // Only the id counts; the other members of the given effect may differ.
    stopEffects([&](const Effect& other) { return other.sound_id == effect.sound_id; });
}

void AudioManager::stopAllSoundByType(std::string_view group) {
    stopEffects([&](const Effect& effect) { return effect.sound_type == group; });
}

void AudioManager::removeEffect() {
    // The timer ends one round after the last effect has gone, and playEffect makes a new one when
    // needed.
    if (effect_list.empty()) return clearTimeTicket();
    const double now = GameNet::getInstance().getTime();
    // An effect started at 100 is stopped in the first round at which the time is 110 or more.
    stopEffects([&](const Effect& effect) { return now - effect.time >= LONGEST_EFFECT; });
}

std::optional<Audio::Id> AudioManager::playEffectForHandAudoRemove(std::string_view group,
                                                                   std::string_view name, bool loop) {
    const auto file = findEffect(group, name);
    // The sound isn't entered in effect_list, so neither the age limit nor stopAllSoundByType
    // reaches it. It doesn't lower the music either, even if it is a voice line.
    return file ? std::optional(theAudio().play(*file, loop)) : std::nullopt;
}

void AudioManager::removeEffectBySoundId(std::optional<Audio::Id> sound) {
    // Accepts nothing as well, so the result of playEffectForHandAudoRemove can be passed on
    // unchecked.
    if (sound) theAudio().stop(*sound);
}

void AudioManager::playSound(std::string_view file) {
    if (build().IS_VERIFYIOS_AUDIO) return;
    if (soundHandle) theAudio().stop(*soundHandle);
    // Plays in the voice group, whose volume setRecordVolume sets, apart from music and effects.
    soundHandle = theAudio().play(PathTool::getVoicePath(file), false, Audio::VOICE);
}

void AudioManager::playVideoSound(std::string_view group, std::string_view name) {
    const std::string file = PathTool::getVideoSound(group, name);
    // Checked before the old sound is stopped, so a missing file leaves that one playing.
    if (!PathTool::isFileExist(file)) return;
    stopVideoSound();
    videoHandle = theAudio().play(file);
}

void AudioManager::stopVideoSound() {
    if (videoHandle) theAudio().stop(*videoHandle);
    // Forgets the id, so that a second call doesn't stop the same sound again.
    videoHandle.reset();
}

void AudioManager::setMusicVolume(double volume) {
    // Keeps the wanted volume even while music is off; only the audio layer is given 0. Switching
    // music on therefore needs another call to be heard.
    music_volume = volume;
    theAudio().setVolume(Audio::MUSIC, isOn(SysEnv::keys::music_is_open) ? volume : 0);
}

void AudioManager::setEffectVolume(double volume) {
    effect_volume = volume;
    theAudio().setVolume(Audio::EFFECT, isOn(SysEnv::keys::audio_is_open) ? volume : 0);
}

void AudioManager::setRecordVolume(double volume) {
    // Takes 0 to 100, unlike the two volumes above, and keeps no record of it.
    theAudio().setVolume(Audio::VOICE, isOn(SysEnv::keys::voice_is_open) ? volume / 100 : 0);
}

void AudioManager::preLoadMusic(std::string_view group, std::string_view name) {
    preLoadMusicByPath(PathTool::getSound(group, name));
}
void AudioManager::preLoadEffect(std::string_view group, std::string_view name) {
    preLoadEffectByPath(PathTool::getSound(group, name));
}
void AudioManager::unLoadEffect(std::string_view group, std::string_view name) {
    theAudio().unload(PathTool::getSound(group, name));
}

// Music is read from its file while it plays; there is nothing to load ahead.
void AudioManager::preLoadMusicByPath(const std::string&) {}
void AudioManager::preLoadEffectByPath(const std::string& path) {
    theAudio().preload(path);
}

void AudioManager::clearTimeTicket() {
    if (time_ticket) GlobalTimeTicket::getInstance().remove(*time_ticket);
    time_ticket.reset();
}

void AudioManager::cleanAll() {
    stopMusic();
    clearTimeTicket();
}

namespace {

using Text = std::optional<std::string_view>;

/// By name, a group or a name may be missing, and then nothing plays.
template<class Result>
auto playing(Result (AudioManager::*play)(std::string_view group, std::string_view name, bool loop)) {
    // Turns a missing group or name into an empty text, since the methods take plain views. The
    // methods themselves then refuse an empty name.
    return [play](AudioManager& audio, Text group, Text name, bool loop) {
        return (audio.*play)(group.value_or(""), name.value_or(""), loop);
    };
}

}

void publishAudioManager(Names& names) {
    names.set("AUDIO_TYPE", Table::record({{"BATTLE", AUDIO_TYPE::BATTLE},
                                           {"COMMON", AUDIO_TYPE::COMMON},
                                           {"DUBBING", AUDIO_TYPE::DUBBING},
                                           {"Drama", AUDIO_TYPE::Drama},
                                           {"Recruit", AUDIO_TYPE::Recruit},
                                           {"SCENE", AUDIO_TYPE::SCENE},
                                           {"Video", AUDIO_TYPE::Video}}));
    names.singleton<AudioManager>("AudioManager")
        .field("music", &AudioManager::music)
        .field("last_music", &AudioManager::last_music)
        .field("music_volume", &AudioManager::music_volume)
        .field("effect_volume", &AudioManager::effect_volume)
        .property("effect_list",
                  [](AudioManager& audio) {
                      const auto list = make<Table>();
                      // Fills a new table at each reading, so adding or removing entries in it
                      // doesn't change the manager's own list.
                      for (const auto& [sound, effect] : audio.effect_list) list->set(sound, toValue(effect));
                      return list;
                  })
        .field("soundHandle", &AudioManager::soundHandle)
        .field("videoHandle", &AudioManager::videoHandle)
        .field("time_ticket", &AudioManager::time_ticket)
        .field("voice_time_ticket", &AudioManager::voice_time_ticket)
        .method("playMusic", playing(&AudioManager::playMusic))
        .method("playLastMusic", &AudioManager::playLastMusic)
        .method("stopMusic", &AudioManager::stopMusic)
        .method("pauseMusic", &AudioManager::pauseMusic)
        .method("resumeMusic", &AudioManager::resumeMusic)
        .method("getMusicInfo", &AudioManager::getMusicInfo)
        .method("playEffect", playing(&AudioManager::playEffect))
        .method("removeEffectByData", &AudioManager::removeEffectByData)
        .method("stopAllSoundByType", &AudioManager::stopAllSoundByType)
        .method("removeEffect", &AudioManager::removeEffect)
        .method("playEffectForHandAudoRemove", playing(&AudioManager::playEffectForHandAudoRemove))
        .method("removeEffectBySoundId", &AudioManager::removeEffectBySoundId)
        .method("playSound", &AudioManager::playSound)
        .method("playVideoSound", &AudioManager::playVideoSound)
        .method("stopVideoSound", &AudioManager::stopVideoSound)
        .method("setMusicVolume", &AudioManager::setMusicVolume)
        .method("setEffectVolume", &AudioManager::setEffectVolume)
        .method("setRecordVolume",
                [](AudioManager& audio, std::optional<double> volume) {
                    // No volume means 0, like the default of the method.
                    audio.setRecordVolume(volume.value_or(0));
                })
        .method("preLoadMusic", &AudioManager::preLoadMusic)
        .method("preLoadEffect", &AudioManager::preLoadEffect)
        .method("unLoadEffect", &AudioManager::unLoadEffect)
        .method("preLoadMusicByPath", &AudioManager::preLoadMusicByPath)
        .method("preLoadEffectByPath", &AudioManager::preLoadEffectByPath)
        .method("clearTimeTicket", &AudioManager::clearTimeTicket)
        .method("cleanAll", &AudioManager::cleanAll)
        .method("showLoadMuiscPath", [](AudioManager&) {})
        .method("DeleteMe", &AudioManager::DeleteMe);
}

}
