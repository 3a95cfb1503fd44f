#pragma once

#include "core/game.h"

namespace quest {

/// The settings that the player chose, kept on the device.
struct SysEnv : Singleton<SysEnv> {
    /// Volumes go from 0 to 100.
    struct keys {
        static constexpr std::string_view music_volume = "music_volume";
        static constexpr std::string_view audio_volume = "audio_volume";
        static constexpr std::string_view music_is_open = "music_is_open";
        static constexpr std::string_view audio_is_open = "audio_is_open";
        static constexpr std::string_view voice_is_open = "voice_is_open";
    };

    /// The setting, or the value for one that was never set.
    Value getValue(std::string_view key, const Value& unset = {}) const;
    double getNum(std::string_view key, double unset = 0) const { return getValue(key, unset).number(unset); }
    bool getBool(std::string_view key, bool unset = false) const {
        return getValue(key, unset).boolean(unset);
    }
    /// Texts, numbers, booleans and tables of these, written to disk at once.
    void setValue(std::string_view key, const Value& value);

    /// The resources to fetch first, as the game-master tools collect them; null before they did.
    Ref<Table> loadResourcesFile() const { return getValue(FIRST_RESOURCES).table(); }
    void saveResourcesFile(const Ref<Table>& paths) { setValue(FIRST_RESOURCES, paths); }

private:
    static constexpr std::string_view FIRST_RESOURCES = "first_resources";
};

}
