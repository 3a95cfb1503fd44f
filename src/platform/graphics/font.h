#pragma once

#include "core/game.h"

#include <array>
#include <cmath>

namespace quest {

/// A rendered character: its coverage, row by row from the top, and where it lies from the pen on the base
/// line.
struct Glyph {
    int left = 0, top = 0;
    int width = 0, height = 0;
    std::vector<uint8_t> coverage;
};

/// A font. Measuring renders nothing, and a text is exactly as wide as its pieces together, so that it can be
/// measured piece by piece.
class Font : public Object {
public:
    /// A file with several faces is opened at the one for Traditional Chinese. Null for a broken file.
    static Ref<Font> load(const std::string& path);
    ~Font() override;

    static double lineHeight(double size) { return std::round(size * 1.2); }
    /// How far the middle of Chinese characters lies above the base line, as a share of the font size. It is
    /// the middle of the line too.
    static constexpr double MIDDLE = 0.38;

    /// How far the pen moves, as a share of the font size.
    double advance(char32_t character) const;
    double width(std::string_view text, double size) const;

    /// Glyphs exist at quarters of a pixel, so that letters keep their distances.
    static constexpr int PHASES = 4;
    /// With a stroke, the line of that many pixels to each side of the edges. Valid until `trim`.
    const Glyph& glyph(char32_t character, double pixel_size, int phase = 0, double stroke = 0);
    /// Forgets the glyphs when they take up too much memory.
    void trim();

private:
    struct Face;
    using Advances = std::array<float, 256>;

    explicit Font(std::unique_ptr<Face> face);
    float measure(char32_t character) const;
    Glyph render(char32_t character, double pixel_size, int phase, double stroke) const;

    std::unique_ptr<Face> face_;
    mutable std::array<std::unique_ptr<Advances>, 0x1100> advances_;
    std::unordered_map<uint64_t, Glyph> glyphs_;
    size_t glyph_bytes_ = 0;
};

/// The fonts of a game, each loaded once.
class Fonts : public Object {
public:
    /// The house font stands in for every path that names no font among the game's resources.
    Font& get(const std::string& path = {});

private:
    const Ref<Font>& house();

    Ref<Font> house_;
    std::unordered_map<std::string, Ref<Font>> fonts_;
};

}
