#pragma once

#include "platform/nodes/layout.h"
#include "window/rich_text/rich_label.h"

namespace quest {

/// A text over the game that tells which skeletons, scenes and pictures are in memory, and how much they
/// take.
class MemoryMonitor {
public:
    /// Shows it, or takes it away again.
    void dumpTextureInfo();
    /// Reads anew what is in memory.
    void dumpTextureInfo2();

    Handle<RichLabel> rem_box;
    Handle<Layout> rem_box_back;
};

/// The text, made from the description of the textures and the bytes that scripts use.
std::string memoryText(std::string_view textures, size_t script_bytes);

}
