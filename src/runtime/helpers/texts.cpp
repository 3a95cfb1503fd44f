/*
 * Turns raw strings into what the screen shows: colour runs become rich-text markup, names of
 * other players get a tag for their server, and long texts are shortened or measured for a
 * background. The server functions share one path: take the player's role, sort out missing ids
 * and robots, then compare the two ids through Server. Without a role, names come back unchanged
 * and server names come back empty. publishTexts wraps several functions so that callers by name
 * may leave arguments out.
 */
#include "runtime/helpers/texts.h"

#include "core/hook.h"
#include "core/modules.h"
#include "core/strings.h"
#include "core/translation.h"
#include "platform/nodes/edit_box.h"
#include "runtime/helpers/node_search.h"
#include "services/features.h"
#include "services/tips_format.h"
#include "value/literal.h"

#include <cmath>

namespace quest {

namespace {

// Nothing when the palette isn't there or has no such index; markup relies on that to tell an
// unknown colour.
Value paletteColour(const Value& index) {
    const Table* palette = config("ColorData");
    return palette ? palette->get("data_color3")[index] : Value();
}

/// One that names no colour is shown without; one that names no text stays as it is.
std::string markup(std::string_view run) {
    // The braces are cut off before the split, so "{3:abc}" gives "3" and "abc", while "{abc}"
    // gives one part and keeps its braces.
    const std::vector<std::string> parts = Split(run.substr(1, run.size() - 2), ":");
    if (parts.size() < 2) return std::string(run);
    const Value colour = tryReadLiteral(parts[0]);
    if (paletteColour(colour).isNothing()) return parts[1];
    return "<div fontcolor=" + tranformC3bTostr(colour) + ">" + parts[1] + "</div>";
}

// Replaces every occurrence: the text is split at the part and joined again with the other one.
std::string replaced(std::string_view text, std::string_view part, std::string_view by) {
    return Join(Split(text, part), by);
}

/// A server as seen from that of the player.
struct Server {
    Server(const std::string& srv_id, const RoleVo& player) {
        // "a_3" is number "3" of group "a". An id of one part returns early, which leaves it
        // neither foreign nor numbered.
        const std::vector<std::string> parts = Split(srv_id, "_");
        if (parts.size() < 2) return;
        is_foreign = parts.front() != Split(player.srv_id, "_").front();
        number = parts.back();
    }

    bool is_foreign = false;
    std::string number; // empty for an id of one part
};

// Must be asked before a Server is built, which would take "robot_1" for number 1 of a group
// called "robot".
bool isRobot(std::string_view srv_id) {
    return srv_id == "robot" || srv_id == "robot_1";
}

std::optional<RoleVo> player() {
    return RoleController::getInstance().getRoleVo();
}

void setTextOf(Node& node, const std::string& text) {
    if (auto* label = dynamic_cast<Label*>(&node)) return label->setText(text);
    if (auto* box = dynamic_cast<EditBox*>(&node)) return box->setText(text);
    // Any other node takes the text only if its setString is a function; otherwise it is left as
    // it is.
    if (const Value method = node.get("setString"); method.function()) callMethod(method, node, text);
}

}

std::string splitDataStr(std::string_view text) {
    std::string result;
    // Each round consumes the text up to the end of one run, so positions count from what is left.
    // In "a{3:b}c" the run spans 1 to 5: "a" and the markup are appended, six characters go, and
    // "c" remains for after the loop.
    for (size_t start; (start = text.find('{')) != text.npos;) {
        const size_t end = text.find('}', start);
        // A brace that is never closed is no run; it stays in the rest that is appended below.
        if (end == text.npos) break;
        result += text.substr(0, start);
        result += markup(text.substr(start, end + 1 - start));
        text.remove_prefix(end + 1);
    }
    result += text;
    const auto role = player();
    // Done after the markup, so "~n" also works inside a colour run and braces in a player's name
    // aren't read as one.
    return role ? replaced(result, "~n", role->name) : result;
}

std::string tranformC3bTostr(const Value& colour) {
    return c3bToStr(fromValue<Colour>(paletteColour(colour)));
}

std::string transformNameByServ(const std::string& name, const std::optional<std::string>& srv_id) {
    const auto role = player();
    // A name that already contains this bracket gets no server in front.
    if (!srv_id || !role || isRobot(*srv_id) || name.find("【") != name.npos) return name;
    if (RoleController::getInstance().isTheSameSvr(*srv_id)) return name;
    const Server server(*srv_id, *role);
    // The group decides before the number. For a player of "a_1", someone from "a_3" is shown as
    // "[S3]name" and someone from "b_3" as "[異域]name".
    if (server.is_foreign) return formatText(TI18N("[異域]%s"), {name});
    return server.number.empty() ? name : "[S" + server.number + "]" + name;
}

std::string getServerName(const std::optional<std::string>& srv_id) {
    const auto role = player();
    if (!srv_id || !role || isRobot(*srv_id)) return {};
    // Unlike transformNameByServ, this doesn't ask whether the server is the player's own, so that
    // one is named as well.
    const Server server(*srv_id, *role);
    if (server.is_foreign) return TI18N("異域");
    return server.number.empty() ? "" : "S" + server.number;
}

ServerIndex getServerIndex(const std::optional<std::string>& srv_id) {
    // A missing id answers an empty text, which callers can tell from the 0 for robots, foreign
    // servers and a missing role.
    if (!srv_id) return {""};
    const auto role = player();
    if (!role || isRobot(*srv_id)) return {0};
    const Server server(*srv_id, *role);
    if (server.is_foreign || server.number.empty()) return {0};
    return {server.number, *srv_id == role->srv_id || *srv_id == role->main_srv_id};
}

Size getTextBgSizeByTextContent(const TextBackground& background) {
    // Bound by position: the names must follow the order of the fields in TextBackground.
    const auto& [text, top, bottom, side, max_width, font_size, line_spacing, character_spacing] = background;
    if (text.empty()) return {};
    // Two units of getStrLen count as one character of full width, and an odd one is rounded up.
    // With the default sizes, 21 units make 11 characters, 220 long: three lines at a width of
    // 100, so the background is 160 wide and 120 high.
    const double characters = std::ceil(StringUtil::getStrLen(text) / 2.0);
    const double length = characters * (font_size + character_spacing);
    if (length < max_width) return {2 * side + length, font_size + top + bottom};
    const double lines = std::ceil(length / max_width);
    return {2 * side + max_width, lines * font_size + (lines - 1) * line_spacing + top + bottom};
}

std::string transformTextToShort(std::string_view text, int most) {
    // The dots come on top of the limit: with a limit of 5, a text of 6 becomes 5 characters and
    // "...".
    if (StringUtil::SubStringGetTotalIndex(text) <= most) return std::string(text);
    return StringUtil::SubStringUTF8(text, 1, most) + "...";
}

void setTextContentList(Node* root, const std::vector<NamedText>& texts) {
    // Names that the layout doesn't have are skipped. The texts are translated here, so callers
    // pass them untranslated.
    for (const auto& [name, text] : texts)
        if (Node* node = findNodeByName(root, name)) setTextOf(*node, TI18N(text));
}

void publishTexts(Names& names) {
    names.function("splitDataStr", [](std::optional<std::string> text) {
        // A missing text answers nothing instead of an empty text.
        return text ? Value(splitDataStr(*text)) : Value();
    });
    names.function("tranformC3bTostr", tranformC3bTostr);
    names.function("transformNameByServ",
                   [](std::optional<std::string> name, std::optional<std::string> srv_id) {
                       return name ? Value(transformNameByServ(*name, srv_id)) : Value();
                   });
    names.function("getServerName", getServerName);
    // A call by name answers one value; the number is what callers show.
    names.function("getServerIndex",
                   [](std::optional<std::string> srv_id) { return getServerIndex(srv_id).number; });
    names.function("getTextBgSizeByTextContent", getTextBgSizeByTextContent);
    names.function("transformTextToShort", [](std::optional<std::string> text, std::optional<int> most) {
        return text && most ? transformTextToShort(*text, *most) : "";
    });
    names.function("setTextContentList", setTextContentList);
}

}
