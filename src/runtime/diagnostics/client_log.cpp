/*
 * Keeps a text log for developers and a small file of named flags, and describes the device. The
 * flags are read from their file at first use and then held in memory; log_flag changes one,
 * writes the whole file anew and takes the change back if that fails. flagsText and parseFlags are
 * the two ends of one strict format and must change together. publishClientLog offers the
 * functions by name to features.
 */
#include "runtime/diagnostics/client_log.h"

#include "core/build_globals.h"
#include "core/clock.h"
#include "platform/system/files.h"
#include "runtime/device/device.h"
#include "runtime/device/save_local_data.h"
#include "services/native_layer.h"
#include "value/literal.h"

#include <ctime>

namespace quest {

namespace {

struct ClientLog : Object {
    // Settled once, when the object is made. Desktops are excluded here, while log_to_write works
    // on them alone, so a build has the log file or the flags, but not both.
    const bool has_web_log = build().LOG_URL && GameLibrary::getInstance().logsign && !build().isDesktop();
    Ref<Table> flags; // null until they are read
};

std::string timeStamp() {
    const auto now = static_cast<std::time_t>(theClock().wall());
    std::tm local = {};
    localtime_r(&now, &local);
    // The stamp takes 19 characters and a closing zero for a year of four digits, so 32 is ample.
    char text[32];
    std::strftime(text, sizeof text, "%Y-%m-%d %H:%M:%S", &local);
    return text;
}

// The file of the flags:
//     return {
//       first_login = 1,
//       server = [[s9_1]],
//     }

std::string flagsPath() {
    return theFiles().writablePath() + "log_flag.data";
}

std::string flagsText(const Table& flags) {
    std::string text = "return {\n";
    // A text goes between [[ and ]] without any escaping, so one that holds "]],\n" itself would
    // end there when read. That is why log_flag parses the result before it writes.
    for (const auto [name, value] : flags)
        text += "  " + toText(name) + " = " + (value.isText() ? "[[" + toText(value) + "]]" : toText(value)) +
                ",\n";
    return text + "}";
}

/// Passes over what the text begins with.
bool take(std::string_view& text, std::string_view start) {
    // On a mismatch the text stays untouched, so a caller can test for an optional part and go on
    // from the same place.
    if (!text.starts_with(start)) return false;
    text.remove_prefix(start.size());
    return true;
}

/// Passes over everything up to the mark and over the mark; nothing without one.
std::optional<std::string_view> takeUntil(std::string_view& text, std::string_view mark) {
    const size_t end = text.find(mark);
    if (end == text.npos) return std::nullopt;
    const std::string_view taken = text.substr(0, end);
    text.remove_prefix(end + mark.size());
    return taken;
}

/// Null for a text of another form.
Ref<Table> parseFlags(std::string_view text) {
    const auto flags = make<Table>();
    if (!take(text, "return {\n")) return nullptr;
    // Two blanks open an entry, and the closing brace ends the loop. From "  server = [[s9_1]],\n"
    // the steps take the name "server", the mark "[[" and then "s9_1".
    while (take(text, "  ")) {
        const auto name = takeUntil(text, " = ");
        const bool is_text = take(text, "[[");
        const auto written = takeUntil(text, is_text ? "]],\n" : ",\n");
        if (!name || !written) return nullptr;
        const Value value = is_text ? Value(*written) : tryReadLiteral(*written);
        // One value that can't be read rejects the whole text, not just its own entry.
        if (value.isNothing()) return nullptr;
        flags->set(*name, value);
    }
    // The rest must be exactly the brace; even a line break after it makes the text invalid.
    return text == "}" ? flags : nullptr;
}

Table& flags() {
    Ref<Table>& flags = Game::current().the<ClientLog>().flags;
    // A file that is absent or of another form leads to an empty table in the next step; the file
    // itself isn't touched until log_flag saves a flag.
    if (!flags) flags = parseFlags(readFile(flagsPath()).value_or(""));
    if (!flags) flags = make<Table>();
    return *flags;
}

}

void log_to_write(const Value& message, std::string_view title) {
    if (!build().isDesktop()) return;
    const Table* record = message.table();
    // writeTableText is given indentation 1 because its lines stand inside the braces added here.
    const std::string text =
        record ? "{\n" + SaveLocalData::writeTableText(*record, 1) + "}" : toText(message);
    Files::append(theFiles().writablePath() + "log.txt",
                  timeStamp() + " " + std::string(title) + "\n" + text + "\n");
}

bool log_flag(const std::string& name, const Value& value) {
    if (!Game::current().the<ClientLog>().has_web_log) return false;
    const Value earlier = flags().get(Value(name));
    // An equal value is neither written nor reported, so a caller can do something once: the first
    // log_flag("first_login") that is saved answers true, and the next one false.
    if (earlier == value) return false;
    flags().set(name, value);
    const std::string text = flagsText(flags());
    // One flag that can't be read back would cost all the others.
    if (parseFlags(text) && writeFile(flagsPath(), text)) return true;
    // Memory returns to the earlier value, or else a later call with the same value would find it
    // equal and never try to save it.
    flags().set(name, earlier);
    error("can't save the flag " + name + " in " + flagsPath());
}

std::string log_url_encode(std::string_view text) {
    constexpr std::string_view DIGITS = "0123456789ABCDEF";
    std::string encoded;
    // The byte is split into two hexadecimal digits: "/" is 0x2F, so 2 and 15 give "%2F". It must
    // be unsigned, as a negative char would lead outside DIGITS.
    const auto encode = [&](unsigned char byte) { encoded += {'%', DIGITS[byte >> 4], DIGITS[byte & 15]}; };
    for (const char letter : text) {
        // Only the letters and digits of ASCII stay as they are; "-" becomes "%2D", and each byte
        // of a UTF-8 character outside ASCII is encoded by itself.
        const bool is_plain = (letter >= '0' && letter <= '9') || (letter >= 'A' && letter <= 'Z') ||
                              (letter >= 'a' && letter <= 'z');
        // Forms send a line break as a pair, so "\n" becomes "%0D%0A".
        if (letter == '\n') encode('\r');
        if (is_plain || letter == ' ')
            encoded += is_plain ? letter : '+';
        else
            encode(static_cast<unsigned char>(letter));
    }
    return encoded;
}

std::string_view log_get_device_type() {
    switch (build().PLATFORM) {
    case BuildGlobals::WINDOWS:
        return "win";
    case BuildGlobals::LINUX:
        return "linux";
    case BuildGlobals::MAC:
        return "mac";
    case BuildGlobals::ANDROID:
        return "android";
    case BuildGlobals::IPHONE:
        return "iphone";
    case BuildGlobals::IPAD:
        return "ipad";
    default:
        return "other";
    }
}

// The resolution is left empty, and the network counts as mobile data whenever the device doesn't
// report Wi-Fi.
Ref<Table> log_get_device_info() {
    return Table::record({{"resolution", ""},
                          {"device_id", device::getIdFa()},
                          {"device_type", device::getDeviceName()},
                          {"os", device::callFunc("system_version")},
                          {"carrier", device::callFunc("carrier_name")},
                          {"network_type", device::isWifiState() ? "wifi" : "数据"},
                          {"product_name", build().GAME_CODE},
                          {"platform_name", build().PLATFORM_NAME},
                          {"channel_name", device::getChannel()}});
}

void publishClientLog(Names& names) {
    const auto types = make<Table>();
    // Each kind is its own key, so features can look it up by name.
    for (const std::string_view type : LOG_TYPE) types->set(type, type);
    names.set("LOG_TYPE", types);
    names.function("log_to_write", [](const Value& message, std::optional<std::string> title) {
        log_to_write(message, title.value_or(""));
    });
    // An absent value becomes 1, as in the C++ default, so a feature can't clear a flag by leaving
    // the value out.
    names.function("log_flag", [](const std::string& name, const Value& value) {
        return log_flag(name, value.isNothing() ? Value(1) : value);
    });
    names.function("log_url_encode", log_url_encode);
    names.function("log_get_device_type", log_get_device_type);
    names.function("log_get_device_info", log_get_device_info);
    // These names can still be called, but do nothing.
    for (const std::string_view name :
         {"log_to_web", "log_to_idfa_web", "log_activate_device", "log_flash", "log_advice",
          "log_loading_start", "log_loading_end", "log_reg_account", "log_select_server", "log_create_role",
          "log_enter_city", "log_get_def_srv"})
        names.function(name, [] {});
}

}
