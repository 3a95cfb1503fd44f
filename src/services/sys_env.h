#pragma once

#include "core/game.h"

namespace quest {

/// The settings that the player chose, kept on the device.
struct SysEnv : Singleton<SysEnv> {
    struct keys {
        static constexpr std::string_view music_volume = "music_volume"; // 0 to 100
        static constexpr std::string_view audio_volume = "audio_volume"; // 0 to 100
        static constexpr std::string_view music_is_open = "music_is_open";
        static constexpr std::string_view audio_is_open = "audio_is_open";
        static constexpr std::string_view voice_is_open = "voice_is_open";
    };

    double getNum(std::string_view key, double unset = 0);
    bool getBool(std::string_view key, bool unset = false);
    std::string getStr(std::string_view key, std::string_view unset = {});
    /// Null where nothing is stored.
    Ref<Table> getTable(std::string_view key);
    /// Numbers, texts, booleans and tables of these. Nothing forgets the setting.
    void set(std::string_view key, const Value& value, bool save_now = true);

    /// The resources to fetch first, as the game-master tools collect them; null before they did.
    Ref<Table> loadResourcesFile();
    void saveResourcesFile(const Ref<Table>& list);
};

}
