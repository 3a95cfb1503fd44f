#pragma once

#include "platform/scene/node.h"

namespace quest {

/// Turns the colour runs of a text, such as "{3:abc}", into markup for rich texts, and "~n" into the player's
/// name.
std::string splitDataStr(std::string_view text);
/// A colour of the palette as rich texts take it.
std::string tranformC3bTostr(const Value& colour);

// Where another player comes from. The id of a server is that of its group, "_" and its number.

/// The name, with the server in front if it is another one: "[S3]name", "[異域]name".
std::string transformNameByServ(const std::string& name, const std::optional<std::string>& srv_id);
/// The server alone: "S3", "異域", or nothing to tell.
std::string getServerName(const std::optional<std::string>& srv_id);
struct ServerIndex {
    /// A text, or 0 for a server outside the player's group and for robots.
    Value number;
    bool is_own = false;
};
ServerIndex getServerIndex(const std::optional<std::string>& srv_id);

/// The background that a text needs.
struct TextBackground {
    std::string text;
    double top = 30, bottom = 30;
    double side = 30;
    double max_width = 100;
    double font_size = 20;
    double line_spacing = 0;
    double character_spacing = 0;
    template<class Visit>
    void members(Visit&& visit) {
        visit("text", text), visit("top", top), visit("bottom", bottom), visit("side", side);
        visit("max_width", max_width), visit("font_size", font_size);
        visit("line_spacing", line_spacing), visit("character_spacing", character_spacing);
    }
};
Size getTextBgSizeByTextContent(const TextBackground& background);

/// At most so many characters, then "...".
std::string transformTextToShort(std::string_view text, int most);

/// By name {name, text}, where the text may be missing.
struct NamedText {
    std::string name;
    std::string text;
};
template<>
struct Convert<NamedText> {
    static Value toValue(const NamedText& text) { return Table::list({text.name, text.text}); }
    static NamedText fromValue(const Value& pair) {
        return {toText(pair[1]), pair[2] ? toText(pair[2]) : ""};
    }
};
/// Sets the texts of a layout, each found by its name: labels, edit boxes, and widgets that have `setString`,
/// such as rich labels.
void setTextContentList(Node* root, const std::vector<NamedText>& texts);

void publishTexts(Names& names);

}
