/*
 * Plays one piece of music and many sounds through SDL_mixer. Sounds are loaded once and cached,
 * and each channel also holds the sound it was given, so the cache can let go of one that still
 * plays. If the mixer didn't open, playing does nothing, but volumes are remembered.
 */
#include "platform/system/audio.h"

#include "platform/system/files.h"

#include <SDL_mixer.h>
#include <algorithm>
#include <cmath>

namespace quest {

namespace {

constexpr int RATE = 44100;
constexpr int SAMPLES_AHEAD = 1024;
constexpr int CHANNELS = 32;
constexpr size_t CACHED_BYTES = 32 << 20;

}

Audio::~Audio() {
    if (!open_) return;
    // Whatever the mixer loaded has to be freed before it closes.
    Mix_HaltChannel(-1);
    channels_.clear();
    sounds_.clear();
    music_.reset();
    Mix_CloseAudio();
}

void Audio::open() {
    if (open_) return;
    open_ = Mix_OpenAudio(RATE, MIX_DEFAULT_FORMAT, 2, SAMPLES_AHEAD) == 0;
    if (!open_) return;
    // Sized by what the mixer really gave, as its channel numbers are used as indices here.
    channels_.resize(Mix_AllocateChannels(CHANNELS));
    Mix_VolumeMusic(mixerVolume(MUSIC));
}

void Audio::playMusic(const std::string& file, bool loop) {
    if (!open_) return;
    // Replacing the old music frees it, which also ends it, even if the new file can't be loaded.
    music_ = {Mix_LoadMUS(theFiles().find(file).c_str()), [](Mix_Music* music) { Mix_FreeMusic(music); }};
    // Music counts plays while channels count repeats, so once is 1 here and 0 in play().
    if (music_) Mix_PlayMusic(music_.get(), loop ? -1 : 1);
}

void Audio::stopMusic() {
    music_.reset();
}

void Audio::pauseMusic() {
    if (open_) Mix_PauseMusic();
}

void Audio::resumeMusic() {
    if (open_) Mix_ResumeMusic();
}

Audio::Id Audio::play(const std::string& file, bool loop, Kind kind) {
    const Id id = ++last_id_;
    const Sound sound = load(file);
    const int channel = sound ? Mix_PlayChannel(-1, sound.get(), loop ? -1 : 0) : -1;
    // The id is returned even if nothing plays; isPlaying() then says no.
    if (channel < 0) return id;
    Mix_Volume(channel, mixerVolume(kind));
    channels_[channel] = {id, kind, sound};
    return id;
}

void Audio::stop(Id sound) {
    if (const int channel = channelOf(sound); channel >= 0) Mix_HaltChannel(channel);
}

bool Audio::isPlaying(Id sound) const {
    return channelOf(sound) >= 0;
}

int Audio::channelOf(Id sound) const {
    const auto channel = std::ranges::find(channels_, sound, &Channel::id);
    if (channel == channels_.end()) return -1;
    const int number = static_cast<int>(channel - channels_.begin());
    // An entry stays after its sound has ended, so the mixer is asked too. Once a channel is
    // reused, the older id is no longer found.
    return Mix_Playing(number) ? number : -1;
}

void Audio::setVolume(Kind kind, double volume) {
    volumes_[kind] = std::clamp(volume, 0.0, 1.0);
    if (!open_) return;
    if (kind == MUSIC) Mix_VolumeMusic(mixerVolume(MUSIC));
    // Sounds already playing change as well; later ones get their volume in play().
    for (size_t channel = 0; channel < channels_.size(); ++channel)
        if (channels_[channel].kind == kind) Mix_Volume(static_cast<int>(channel), mixerVolume(kind));
}

int Audio::mixerVolume(Kind kind) const {
    // The mixer's scale ends at 128, so 0.5 becomes 64.
    return static_cast<int>(std::lround(volumes_[kind] * MIX_MAX_VOLUME));
}

void Audio::unload(const std::string& file) {
    const auto known = sounds_.find(file);
    if (known == sounds_.end()) return;
    sound_bytes_ -= known->second->alen;
    sounds_.erase(known);
}

Audio::Sound Audio::load(const std::string& file) {
    if (!open_) return nullptr;
    if (const auto known = sounds_.find(file); known != sounds_.end()) return known->second;
    const Sound sound(Mix_LoadWAV(theFiles().find(file).c_str()),
                      [](Mix_Chunk* chunk) { Mix_FreeChunk(chunk); });
    if (!sound) return nullptr;

    // What still plays is also held by its channel.
    sound_bytes_ += sound->alen;
    // Past 32 MiB the whole cache goes, not just the oldest: with 30 held, a sound of 5 leaves
    // only itself, counted as 5. A sound larger than the limit is still kept until the next one is
    // loaded.
    if (sound_bytes_ > CACHED_BYTES) {
        sounds_.clear();
        sound_bytes_ = sound->alen;
    }
    return sounds_[file] = sound;
}

}
