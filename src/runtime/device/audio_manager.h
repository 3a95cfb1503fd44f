#pragma once

#include "core/timers.h"
#include "platform/system/audio.h"

#include <map>

namespace quest {

/// Groups of sounds, each a folder.
struct AUDIO_TYPE {
    static constexpr std::string_view BATTLE = "battle";
    static constexpr std::string_view COMMON = "common";
    static constexpr std::string_view DUBBING = "dubbing";
    static constexpr std::string_view Drama = "drama";
    static constexpr std::string_view Recruit = "recruit";
    static constexpr std::string_view SCENE = "scene";
    static constexpr std::string_view Video = "video";
};

/// The sounds of the game, at the volumes that the player chose.
class AudioManager : public Singleton<AudioManager> {
public:
    /// Takes the player's volumes.
    void setUp();

    // Music: one track at a time.
    struct Music {
        std::string type;
        std::string name;
        bool is_loop = false;
        template<class Visit>
        void members(Visit&& visit) {
            visit("type", type), visit("name", name), visit("is_loop", is_loop);
        }
    };
    /// The track that plays already goes on.
    void playMusic(std::string_view group, std::string_view name, bool loop = false);
    /// Goes back to the track before; twice, and the present one plays again.
    void playLastMusic();
    void stopMusic();
    void pauseMusic() { theAudio().pauseMusic(); }
    void resumeMusic() { theAudio().resumeMusic(); }
    const std::optional<Music>& getMusicInfo() const { return music; }

    // Effects end after ten seconds at the latest. A voice line lowers the music while it lasts.
    struct Effect {
        std::string file_name;
        Audio::Id sound_id = 0;
        std::string sound_type;
        /// The server's time when it was started.
        double time = 0;
        template<class Visit>
        void members(Visit&& visit) {
            visit("file_name", file_name), visit("sound_id", sound_id);
            visit("sound_type", sound_type), visit("time", time);
        }
    };
    std::optional<Effect> playEffect(std::string_view group, std::string_view name, bool loop = false);
    void removeEffectByData(const Effect& effect);
    void stopAllSoundByType(std::string_view group);
    /// Stops the effects that are too old.
    void removeEffect();
    /// One that plays until the caller stops it by its id.
    std::optional<Audio::Id> playEffectForHandAudoRemove(std::string_view group, std::string_view name,
                                                         bool loop = false);
    void removeEffectBySoundId(std::optional<Audio::Id> sound);

    /// A recorded voice message; the one before stops.
    void playSound(std::string_view file);
    /// The sound of a video; the one before stops.
    void playVideoSound(std::string_view group, std::string_view name);
    void stopVideoSound();

    // Volumes from 0 to 1. What the player has switched off stays silent.
    void setMusicVolume(double volume);
    void setEffectVolume(double volume);
    /// From 0 to 100.
    void setRecordVolume(double volume = 0);

    // Files that are wanted soon.
    void preLoadMusic(std::string_view group, std::string_view name);
    void preLoadEffect(std::string_view group, std::string_view name);
    void unLoadEffect(std::string_view group, std::string_view name);
    void preLoadMusicByPath(const std::string& path);
    void preLoadEffectByPath(const std::string& path);

    void clearTimeTicket();
    void cleanAll();
    void DeleteMe() { cleanAll(); }

    std::optional<Music> music, last_music;
    double music_volume = 1, effect_volume = 1;
    /// The effects that will be stopped, by their ids.
    std::map<Audio::Id, Effect> effect_list;
    std::optional<Audio::Id> soundHandle, videoHandle;
    /// Timers: one looks for old effects, the other brings the music back after a voice line.
    std::optional<int> time_ticket, voice_time_ticket;

private:
    /// The file to play; nothing while effects are off or it isn't there.
    std::optional<std::string> findEffect(std::string_view group, std::string_view name) const;
    void lowerMusic(double seconds);
    void stopEffects(const std::function<bool(const Effect&)>& which);
};

void publishAudioManager(Names& names);

}
