#pragma once

#include "core/game.h"

#include <array>

namespace quest {

/// The player's options and small tables, kept on the device. A write reaches the disk within a second, or
/// when the game ends; until then the entry reads as before.
class SaveLocalData : public Singleton<SaveLocalData> {
public:
    /// The entries. The credential under `password` lies in protected storage.
    static constexpr std::array<std::string_view, 37> key_value = {"usrName",
                                                                   "usrNameList",
                                                                   "password",
                                                                   "isTourist",
                                                                   "loginMode",
                                                                   "last_login_accounts",
                                                                   "last_login_ip",
                                                                   "srv_id",
                                                                   "rid",
                                                                   "notice_version",
                                                                   "music_volume",
                                                                   "audio_volume",
                                                                   "voice_volume",
                                                                   "is_world_channel",
                                                                   "is_guild_channel",
                                                                   "is_team_channel",
                                                                   "is_now_channel",
                                                                   "is_auto_world_voice",
                                                                   "is_auto_guild_voice",
                                                                   "is_auto_team_voice",
                                                                   "is_auto_cross_voice",
                                                                   "refuse_add_friend",
                                                                   "refuse_stranger_chat",
                                                                   "need_check_friend",
                                                                   "hide_other_player",
                                                                   "is_show_scene_effect",
                                                                   "is_normal_smooth",
                                                                   "gm_cmd",
                                                                   "gm_eidt_list",
                                                                   "achieve_list",
                                                                   "chat_greeting",
                                                                   "lead_mission",
                                                                   "photo_id",
                                                                   "setting",
                                                                   "stupid",
                                                                   "voice",
                                                                   "is_auto"};

    SaveLocalData();
    /// Carries out what still waits.
    ~SaveLocalData() override;

    /// Keeps a text, a number in single precision, a boolean or a table of these; a table as it is when it is
    /// written.
    void writeLocalData(std::string_view key, const Value& value);

    // An entry that is absent reads as the empty text, 0, false or an empty table.
    std::string readStringForKey(std::string_view key) const;
    double readNumberForKey(std::string_view key) const;
    bool readBooleanForKey(std::string_view key) const;
    Ref<Table> readTableForKey(std::string_view key) const;
    /// A field of a stored table, or 0.
    Value readNumber(std::string_view key, const Value& field) const;

    /// A table as text, one line an entry, without the outer braces.
    static std::string writeTableText(const Table& table, int indentation = 0);

    // The line-up of the current player's heroes; empty for one that an earlier version stored.
    void write_hero_stand_table(const Value& heroes);
    Ref<Table> read_hero_stand_table() const;
    static constexpr std::string_view vision = "format.1.0";

private:
    struct Write {
        int number;
        std::string key;
        Value value;
    };
    void carryOut(int number);
    /// The line-ups on this device, by the server and the role that they belong to; also those that wait to
    /// be written, so that the next one doesn't undo them.
    Ref<Table> heroStands() const;

    std::vector<Write> waiting_; // in the order in which they were asked for
    int last_number_ = 0;
};

void publishSaveLocalData(Names& names);

}
