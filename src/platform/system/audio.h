#pragma once

#include "core/game.h"

#include <array>
#include <memory>

struct Mix_Chunk;
struct _Mix_Music;

namespace quest {

/// Music, effects and recorded voice, each with its own volume from 0 to 1.
class Audio : public Object {
public:
    enum Kind { MUSIC, EFFECT, VOICE, KINDS };
    /// A sound that was started; never 0.
    using Id = int;

    ~Audio() override;

    /// Takes the sound card. Without one, and until then, every call works and nothing is heard.
    void open();

    /// One track at a time.
    void playMusic(const std::string& file, bool loop);
    void stopMusic();
    void pauseMusic();
    void resumeMusic();

    Id play(const std::string& file, bool loop = false, Kind kind = EFFECT);
    /// One that has ended is ignored.
    void stop(Id sound);
    bool isPlaying(Id sound) const;

    /// Holds for what plays already, too.
    void setVolume(Kind kind, double volume);
    double volume(Kind kind) const { return volumes_[kind]; }

    /// Reads a sound ahead of its first use.
    void preload(const std::string& file) { load(file); }
    void unload(const std::string& file);

private:
    using Sound = std::shared_ptr<Mix_Chunk>;
    struct Channel {
        Id id = 0;
        Kind kind = EFFECT;
        Sound sound;
    };
    Sound load(const std::string& file);
    int channelOf(Id sound) const;
    int mixerVolume(Kind kind) const;

    bool open_ = false;
    std::shared_ptr<_Mix_Music> music_;
    std::array<double, KINDS> volumes_ = {1, 1, 1};
    std::vector<Channel> channels_;
    std::unordered_map<std::string, Sound> sounds_;
    size_t sound_bytes_ = 0;
    Id last_id_ = 0;
};

inline Audio& theAudio() {
    return Game::current().the<Audio>();
}

}
