/*
 * Sums up texture and script memory as rich text and keeps it on screen in a draggable box.
 * `dumpTextureInfo` switches the box on or off, with `rem_box` as the state it goes by, and a
 * timer repeats `dumpTextureInfo2` while it is on. That method builds the box if needed and fills
 * it through `memoryText`, which sorts the lines of the texture description by the resource path
 * in them.
 */
#include "gm/inspectors/memory_monitor.h"

#include "core/log.h"
#include "core/strings.h"
#include "core/timers.h"
#include "gm/commands/gm_cmd.h"
#include "gm/helpers/tool_buttons.h"
#include "gm/scripting/script.h"
#include "platform/graphics/texture.h"
#include "runtime/helpers/factories.h"
#include "runtime/helpers/spines.h"
#include "value/literal.h"

#include <algorithm>

namespace quest {

namespace {

constexpr std::string_view TIMER = "dumpTextureInfo_timer";

std::string yellow(std::string_view text) {
    return "<div fontcolor=#ffff00>" + std::string(text) + "</div>";
}

// Keeps the order of first appearance, and one skeleton with several textures is named and counted
// once.
void addOnce(std::vector<std::string>& list, const std::string& text) {
    if (std::ranges::find(list, text) == list.end()) list.push_back(text);
}

/// The resource that a line of the description is about.
std::string resourcePath(std::string_view line) {
    constexpr std::string_view ROOT = "/res/";
    const size_t start = line.find(ROOT);
    if (start == std::string_view::npos) return {};
    // The path runs up to the closing quote, or to the end of the line without one:
    // "/data/res/spine/H30/a.png" in quotes gives spine/H30/a.png.
    const std::string_view path = line.substr(start + ROOT.size());
    return std::string(path.substr(0, path.find('"')));
}

}

std::string memoryText(std::string_view textures, size_t script_bytes) {
    std::vector<std::string> skeletons, scenes, pictures;
    const auto lines = Split(textures, "\n");
    for (const std::string& line : lines) {
        const auto has = [&](const char* part) { return line.find(part) != std::string::npos; };
        const std::string path = resourcePath(line);
        const auto parts = Split(path, "/");
        // The second part of the path names the skeleton or scene: H30 in spine/H30/a.png.
        const std::string name = parts.size() > 1 ? parts[1] : "";
        // The order matters: a spine line is never tried as a picture. A scene line whose name
        // isn't a number is listed nowhere, as the last case excludes scenes.
        if (has("spine"))
            addOnce(skeletons, name);
        else if (has("scene") && tryReadLiteral(name).isNumber())
            addOnce(scenes, name);
        else if (!has("scene") && has("resource") && (has(".jpg") || has(".png")))
            addOnce(pictures, path);
    }
    // The last line is taken as the total, and what follows " for " in it is shown; 5 is the
    // length of that mark.
    const std::string& total = lines.back();
    const size_t size = total.find(" for ");
    const double kilobytes = static_cast<double>(script_bytes) / 1024;
    char megabytes[32];
    // For 1572864 bytes there are 1536 KB, shown here as 1.50 MB.
    std::snprintf(megabytes, sizeof megabytes, "(%.2f MB)", kilobytes / 1024);

    return "<div>內存管理監控 ver1.0.0\n骨骼數據:[" + yellow(Join(skeletons, ",")) + "]\n骨骼數量:[總個數" +
           yellow(std::to_string(skeletons.size())) + "]\n場景數據:[" + yellow(Join(scenes, ",")) +
           "]\nUI數據:[" + yellow(Join(pictures, ",\n")) +
           "]\n當前紋理佔用內存:" + yellow(size == std::string::npos ? "" : total.substr(size + 5)) +
           "\n腳本佔用內存:" + yellow(toText(std::floor(kilobytes)) + " KB ") + megabytes + "</div>";
}

void MemoryMonitor::dumpTextureInfo() {
    for (auto [key, value] : *Game::current().the<SpineLists>().spine_list)
        print(toText(key) + "\t" + toText(value));
    if (!rem_box) {
        dumpTextureInfo2();
        // The first text is drawn at once, as the timer then takes over at intervals of two
        // seconds.
        return void(GlobalTimeTicket::getInstance().add([this] { dumpTextureInfo2(); }, 2, 0, TIMER));
    }
    GlobalTimeTicket::getInstance().remove(TIMER);
    // The text is a child of this layout and leaves the screen with it. Emptying both handles
    // makes the next call build a new box.
    rem_box_back->removeFromParent();
    rem_box = nullptr;
    rem_box_back = nullptr;
}

void MemoryMonitor::dumpTextureInfo2() {
    if (!rem_box) {
        const auto back = make<Layout>();
        showLayoutRect(back.get());
        makeDraggable(*back);
        Layout& layer = *GmCmd::getInstance().root_wnd;
        layer.addChild(back);
        back->setPosition(layer.toLocal({5, 5}));
        rem_box_back = back;
        const auto text = createRichLabel({.font_size = 16, .colour = 70, .max_width = 400});
        back->addChild(text);
        rem_box = text;
    }
    rem_box->setString(
        memoryText(theTextures().description(), Game::current().the<Script>().collectGarbage()));
    // Follows the new text, whose size is known after `setString`.
    rem_box_back->setContentSize(rem_box->contentSize());
}

}
