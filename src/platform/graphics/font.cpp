/*
 * Loads fonts through FreeType, measures characters and renders them to coverage bitmaps, keeping
 * the results. Advances are stored without a size, in pages of 256 characters, so one measurement
 * serves all sizes; glyphs are stored per size, phase and stroke. A glyph reference lasts until
 * the glyphs are trimmed, so trimming belongs where none is held. The collection of fonts maps
 * paths to loaded fonts and falls back to the house font, which has to exist.
 */
#include "platform/graphics/font.h"

#include "core/paths.h"
#include "platform/system/files.h"
#include "value/utf8.h"

#include <algorithm>

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_ADVANCES_H
#include FT_GLYPH_H
#include FT_STROKER_H

namespace quest {

namespace {

constexpr const char* HOUSE_FONT = "/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc";
constexpr std::string_view FAMILY_ENDING = " TC";
constexpr double LARGEST_SIZE = 400;
constexpr size_t GLYPH_CACHE_BYTES = 32 << 20;
constexpr size_t MOST_NAMES = 100;

// FreeType counts in 64ths of a pixel, so 12.5 pixels become 800.
FT_F26Dot6 to26Dot6(double pixels) {
    return static_cast<FT_F26Dot6>(std::lround(pixels * 64));
}

}

struct Font::Face {
    FT_Library library = nullptr;
    FT_Face face = nullptr;
    FT_Stroker stroker = nullptr;

    // The library goes last, because closing it frees what was made with it.
    ~Face() {
        if (stroker) FT_Stroker_Done(stroker);
        if (face) FT_Done_Face(face);
        if (library) FT_Done_FreeType(library);
    }
    /// Faces are chosen by name, so one without a name is of no use.
    bool open(const std::string& path, FT_Long index) {
        // The pointer is cleared before the next attempt, so that a failure does not leave a
        // closed face for the destructor to close again.
        if (face) FT_Done_Face(std::exchange(face, nullptr));
        return FT_New_Face(library, path.c_str(), index, &face) == 0 && face->family_name;
    }
};

Font::Font(std::unique_ptr<Face> face) : face_(std::move(face)) {}
Font::~Font() = default;

Ref<Font> Font::load(const std::string& path) {
    auto face = std::make_unique<Face>();
    // The first face is opened to learn how many there are.
    if (FT_Init_FreeType(&face->library) || !face->open(path, 0)) return nullptr;
    const FT_Long faces = face->face->num_faces;
    // Stops at the first face whose family name has the ending. If none has it, the last face
    // stays open.
    for (FT_Long index = 1;
         index < faces && !std::string_view(face->face->family_name).ends_with(FAMILY_ENDING); ++index)
        if (!face->open(path, index)) return nullptr;
    if (!FT_IS_SCALABLE(face->face) || FT_Stroker_New(face->library, &face->stroker)) return nullptr;
    return Ref<Font>::adopt(new Font(std::move(face)));
}

double Font::advance(char32_t character) const {
    if (character > 0x10FFFF) return 0;
    // The 0x1100 pages reach exactly up to 0x10FFFF, and a page is made when one of its characters
    // is first asked for.
    auto& page = advances_[character >> 8];
    if (!page) {
        page = std::make_unique<Advances>();
        // A measured advance is never negative, so -1 can mark those still to be measured.
        page->fill(-1);
    }
    float& advance = (*page)[character & 0xFF];
    if (advance < 0) advance = measure(character);
    return advance;
}

float Font::measure(char32_t character) const {
    if (character < ' ' || character == 0x7F) return 0;
    FT_Fixed units = 0;
    const FT_UInt glyph = FT_Get_Char_Index(face_->face, character);
    // Unscaled advances are in font units and do not depend on the size last set for rendering:
    // 500 of 1000 units give 0.5.
    if (FT_Get_Advance(face_->face, glyph, FT_LOAD_NO_SCALE, &units)) return 0;
    return std::max<float>(0, static_cast<float>(units) / face_->face->units_per_EM);
}

double Font::width(std::string_view text, double size) const {
    double width = 0;
    for (size_t position = 0; position < text.size();) width += advance(nextCharacter(text, position));
    return width * size;
}

const Glyph& Font::glyph(char32_t character, double pixel_size, int phase, double stroke) {
    pixel_size = std::clamp(pixel_size, 1.0, LARGEST_SIZE);
    stroke = std::clamp(stroke, 0.0, LARGEST_SIZE / 4);
    // The parts of the key must not overlap: 21 bits for the character, 16 for the size, 3 for the
    // phase and the rest for the stroke. The limits above ensure that the size fits, as 400 pixels
    // make 25600.
    const uint64_t key = static_cast<uint64_t>(character) |
                         static_cast<uint64_t>(to26Dot6(pixel_size)) << 21 |
                         static_cast<uint64_t>(phase) << 37 | static_cast<uint64_t>(to26Dot6(stroke)) << 40;
    if (const auto found = glyphs_.find(key); found != glyphs_.end()) return found->second;
    // Entries of an unordered map stay in place when others are added, so earlier references
    // survive this.
    const Glyph& made = glyphs_.emplace(key, render(character, pixel_size, phase, stroke)).first->second;
    glyph_bytes_ += made.coverage.size() + sizeof(Glyph);
    return made;
}

void Font::trim() {
    if (glyph_bytes_ <= GLYPH_CACHE_BYTES) return;
    // All glyphs go at once, and those still needed are rendered again on demand.
    glyphs_.clear();
    glyph_bytes_ = 0;
}

Glyph Font::render(char32_t character, double pixel_size, int phase, double stroke) const {
    Glyph result;
    const FT_Face face = face_->face;
    // At 72 dots per inch a point is a pixel, so the size can be passed as it is. On failure the
    // empty glyph is returned, and the caller stores it like any other.
    if (FT_Set_Char_Size(face, 0, to26Dot6(pixel_size), 72, 72)) return result;
    if (FT_Load_Glyph(face, FT_Get_Char_Index(face, character), FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT))
        return result;
    FT_Glyph glyph = nullptr;
    if (face->glyph->format != FT_GLYPH_FORMAT_OUTLINE || FT_Get_Glyph(face->glyph, &glyph)) return result;
    if (stroke > 0) {
        FT_Stroker_Set(face_->stroker, to26Dot6(stroke), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND,
                       0);
        // The stroked glyph replaces the plain one, which is freed here.
        FT_Glyph_Stroke(&glyph, face_->stroker, true);
    }
    // The shift is in 64ths too: phase 1 of 4 moves the outline by 16, a quarter of a pixel.
    FT_Vector shift = {64 * phase / PHASES, 0};
    if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, &shift, true) == 0) {
        const auto* rendered = reinterpret_cast<FT_BitmapGlyph>(glyph);
        const FT_Bitmap& bitmap = rendered->bitmap;
        result.left = rendered->left;
        result.top = rendered->top;
        result.width = static_cast<int>(bitmap.width);
        result.height = static_cast<int>(bitmap.rows);
        result.coverage.resize(static_cast<size_t>(result.width) * result.height);
        // FreeType's rows may be longer than the glyph is wide, so they are copied one by one and
        // packed.
        for (int row = 0; row < result.height; ++row)
            std::copy_n(bitmap.buffer + row * bitmap.pitch, result.width,
                        result.coverage.data() + row * result.width);
    }
    FT_Done_Glyph(glyph);
    return result;
}

Font& Fonts::get(const std::string& path) {
    // Only entries that stand for the house font are dropped below. It lives on in its own
    // reference, so fonts already handed out stay valid.
    if (const auto known = fonts_.find(path); known != fonts_.end()) return *known->second;
    // A text may name any number of fonts that there aren't.
    if (fonts_.size() >= MOST_NAMES)
        std::erase_if(fonts_, [this](const auto& entry) { return entry.second == house_; });
    const std::string file = staysInside(path) ? theFiles().find(path) : "";
    const Ref<Font> font = file.empty() ? nullptr : Font::load(file);
    // A path without a usable font is remembered with the house font, which saves looking for the
    // file each time.
    return *(fonts_[path] = font ? font : house());
}

const Ref<Font>& Fonts::house() {
    if (!house_) house_ = Font::load(HOUSE_FONT);
    if (!house_) error(std::string("the house font is missing: ") + HOUSE_FONT);
    return house_;
}

}
