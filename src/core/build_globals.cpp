/*
 * Makes the fields of BuildGlobals reachable by name, in three groups that differ in who may reach
 * them. publishBuildGlobals offers the first group as variables and the second as computed copies,
 * and leaves out the third; readBuildSettings can set all three from a text of name = value
 * entries. Both walk the same visiting functions, so a field listed in none of them is unknown to
 * either. A value read from the text is converted, compared with what was written and then
 * assigned.
 */
#include "core/build_globals.h"

#include "value/literal.h"

namespace quest {

namespace {

// A line here both publishes the field and makes it a setting, so a field that must not be read by
// name belongs in eachSecret. The visitor has to be generic, as the fields differ in type.
template<class Visit>
void eachPublic(BuildGlobals& globals, const Visit& visit) {
    visit("PLATFORM", globals.PLATFORM);
    visit("PLATFORM_NAME", globals.PLATFORM_NAME);
    visit("APP_ROUTE", globals.APP_ROUTE);
    visit("GAME_CODE", globals.GAME_CODE);
    visit("NOW_VERSION", globals.NOW_VERSION);
    visit("MAIN_VERSION", globals.MAIN_VERSION);
    visit("IS_IOS_PLATFORM", globals.IS_IOS_PLATFORM);
    visit("IS_VERIFYIOS_AUDIO", globals.IS_VERIFYIOS_AUDIO);
    visit("IS_SPECIAL_UNION_CHANNEL", globals.IS_SPECIAL_UNION_CHANNEL);
    visit("IS_QX_UNION_SDK", globals.IS_QX_UNION_SDK);
    visit("CAN_ADD_SCANNING", globals.CAN_ADD_SCANNING);
    visit("SCAN_ACCOUNTS", globals.SCAN_ACCOUNTS);
    visit("CAN_USE_CAMERA", globals.CAN_USE_CAMERA);
    visit("MAKELIFEBETTER", globals.MAKELIFEBETTER);
    visit("CC_DESIGN_RESOLUTION", globals.CC_DESIGN_RESOLUTION);
    visit("SCREEN_WIDTH", globals.SCREEN_WIDTH);
    visit("SCREEN_HEIGHT", globals.SCREEN_HEIGHT);
    visit("CC_SHOW_FPS", globals.CC_SHOW_FPS);
    visit("DEFAULT_FONT", globals.DEFAULT_FONT);
    visit("EQUIPMENT_QUALITY", globals.EQUIPMENT_QUALITY);
    visit("Lang_en", globals.Lang_en);
    visit("WIN_UPDATE", globals.WIN_UPDATE);
    visit("UPDATE_SKIP", globals.UPDATE_SKIP);
    visit("CONF_IDFA_WEB", globals.CONF_IDFA_WEB);
    visit("IS_REQUIRE_RES_GY", globals.IS_REQUIRE_RES_GY);
    visit("ALL_DOWNLOAD_RES_FILE", globals.ALL_DOWNLOAD_RES_FILE);
    visit("CDN_ALL_RES_FILE", globals.CDN_ALL_RES_FILE);
    visit("AUTO_DOWN_RES", globals.AUTO_DOWN_RES);
    visit("RESOURCES_DOWNLOAD_PRO", globals.RESOURCES_DOWNLOAD_PRO);
    visit("RESOURCES_DOWNLOAD_PRO_MAX", globals.RESOURCES_DOWNLOAD_PRO_MAX);
    visit("GAME_INITED", globals.GAME_INITED);
    visit("SHOW_GM", globals.SHOW_GM);
    visit("DATA_DEBUG", globals.DATA_DEBUG);
    visit("SHOW_ERROR", globals.SHOW_ERROR);
    visit("debugger", globals.debugger);
    visit("PHONE_WITH_NOTCH", globals.PHONE_WITH_NOTCH);
    visit("SHARE_TEST_URL", globals.SHARE_TEST_URL);
    visit("CHAT_GROUPS", globals.CHAT_GROUPS);
}

/// Whom the client talks to. By name these read as copies, so that no code can send it elsewhere.
template<class Visit>
void eachServer(BuildGlobals& globals, const Visit& visit) {
    visit("URL_PATH", globals.URL_PATH);
    visit("LOG_URL", globals.LOG_URL);
    visit("CDN_RES_GY_URL", globals.CDN_RES_GY_URL);
}

/// What no script, panel or log may read.
template<class Visit>
void eachSecret(BuildGlobals& globals, const Visit& visit) {
    visit("GM_BUTTON_CODE", globals.GM_BUTTON_CODE);
    visit("FRAME_RATE_CODE", globals.FRAME_RATE_CODE);
    visit("VERSION_CLEAR_CODE", globals.VERSION_CLEAR_CODE);
    visit("SIGNING_KEY", globals.SIGNING_KEY);
    visit("SERVER_PUBLIC_KEY", globals.SERVER_PUBLIC_KEY);
    visit("SIGNING_PREFIX", globals.SIGNING_PREFIX);
    visit("VOICE_APP_KEY", globals.VOICE_APP_KEY);
    visit("VOICE_APP_SECRET", globals.VOICE_APP_SECRET);
}

/// Stricter than a call by name, where 0 counts as true: a setting must read back as it was written.
void expectAsWritten(const Value& kept, const Value& written) {
    // For two tables each written key must be kept with the same value, at any depth. The kept
    // table may hold further keys, which are not looked at.
    if (kept == written) return;
    if (!kept.table() || !written.table())
        wrongType(kept.isNumber() ? "whole number" : typeName(kept.type()), written);
    for (const auto& [key, item] : *written.table()) expectAsWritten(kept[key], item);
}

template<class T>
void assignSetting(T& global, const Value& value) {
    // The conversion goes to a local value, so one that is refused here or in the comparison
    // leaves the setting as it was.
    T converted = fromValue<T>(value);
    expectAsWritten(toValue(converted), value);
    global = std::move(converted);
}

}

void publishBuildGlobals(Names& names) {
    eachPublic(build(), [&names](std::string_view name, auto& global) { names.variable(name, global); });
    // The copy is made anew at each read, so a change to a table got in this way does not reach
    // the address itself.
    eachServer(build(), [&names](std::string_view name, const auto& address) {
        names.computed(name, [&address] { return deepCopy(toValue(address)); });
    });
}

void readBuildSettings(std::string_view text, const std::string& file) {
    // The keys are views, not copies, which holds because the visiting functions pass string
    // literals.
    std::unordered_map<std::string_view, std::function<void(const Value&)>> settings;
    const auto enter = [&settings](std::string_view name, auto& global) {
        settings[name] = [&global](const Value& value) { assignSetting(global, value); };
    };
    eachPublic(build(), enter);
    eachServer(build(), enter);
    eachSecret(build(), enter);

    LiteralReader reader(text, {.file = file, .comments = true});
    // Entries take effect one by one: those before a faulty one stay set, and of a name given
    // twice the later value counts.
    while (!reader.atEnd()) {
        const std::string_view name = reader.name();
        const auto setting = settings.find(name);
        if (setting == settings.end()) reader.fail("there is no setting \"" + std::string(name) + "\"");
        reader.expect('=');
        if (reader.atEnd()) reader.fail("a value expected");
        // Reading the value moves the reader past it. This copy stays at its start, so that an
        // error found while assigning is reported there, with the name of the setting.
        const LiteralReader at_value = reader;
        const Value value = reader.value();
        try {
            setting->second(value);
        } catch (const Error& wrong) {
            at_value.fail(std::string(name) + ": " + wrong.what());
        }
    }
}

}
