/*
 * Loads images by path, shares them as textures and draws them whole or in nine parts. Loading at
 * once and loading in the background follow the same path: fileToDecode decides whether there is
 * anything to do, decodeFile makes the bitmap, and addOrRefuse either stores it or remembers the
 * file's size so that it is not tried again unchanged. An image holds its own reference to the
 * texture, so it can go on drawing after the entry is removed.
 */
#include "platform/graphics/texture.h"

#include "platform/graphics/canvas.h"
#include "platform/system/files.h"
#include "platform/system/workers.h"

#include <algorithm>
#include <map>

namespace quest {

namespace {

/// A crossed box in a colour that no art has.
Bitmap drawPlaceholder() {
    constexpr double SIDE = 48;
    constexpr Colour MARK = {255, 0, 200};
    Bitmap bitmap(SIDE, SIDE);
    Canvas canvas(bitmap, {});
    canvas.fill({0, 0, SIDE, SIDE}, MARK);
    // Leaves a border two pixels wide in the marking colour.
    canvas.fill({2, 2, SIDE - 4, SIDE - 4}, {60, 0, 50});
    canvas.line({2, 2}, {SIDE - 2, SIDE - 2}, 2, MARK);
    canvas.line({2, SIDE - 2}, {SIDE - 2, 2}, 2, MARK);
    return bitmap;
}

// Touches nothing of Textures, so it can be handed to the workers.
Bitmap decodeFile(const std::string& file) {
    return Bitmap::decode(readFile(file).value_or(""));
}

}

Image::Image(Ref<Texture> texture) : texture(std::move(texture)) {
    // The parameter has the member's name and has been moved from, hence `this->`.
    if (this->texture)
        part = {0, 0, double(this->texture->bitmap.width()), double(this->texture->bitmap.height())};
}

void Image::draw(Canvas& canvas, const Rect& area) const {
    if (texture) canvas.draw(texture->bitmap, part, area);
}

// The corners keep their size, the edges stretch in one direction and the middle in both. The
// centre is measured within the part; without one it is the middle third.
void Image::drawStretched(Canvas& canvas, const Rect& area, const std::optional<Rect>& centre) const {
    if (!texture) return;
    const Rect middle =
        centre.value_or(Rect{part.width / 3, part.height / 3, part.width / 3, part.height / 3});
    // An area that is too small for the corners squeezes them.
    const auto cuts = [](double start, double length, double first, double last, double whole, double sign) {
        // With a whole of 30 and a centre from 10 to 20, a length of 100 is cut at 0, 10, 90 and
        // 100. A length of 10 has no room for corners of 20, so they shrink by half and the cuts
        // are 0, 5, 5 and 10. The tiny minimum avoids dividing by zero when there are no corners.
        const double squeeze = std::min(1.0, length / std::max(1e-9, first + whole - last));
        return std::array{start, start + sign * first * squeeze,
                          start + sign * (length - (whole - last) * squeeze), start + sign * length};
    };
    const auto x = cuts(area.x, area.width, middle.x, middle.right(), part.width, 1);
    // The area counts y upwards and the image's rows run downwards, so these cuts start at the top
    // and go down.
    const auto y = cuts(area.top(), area.height, middle.y, middle.top(), part.height, -1);
    const std::array u = {0.0, middle.x, middle.right(), part.width},
                     v = {0.0, middle.y, middle.top(), part.height};
    for (size_t row = 0; row < 3; ++row)
        for (size_t column = 0; column < 3; ++column)
            canvas.draw(texture->bitmap,
                        {part.x + u[column], part.y + v[row], u[column + 1] - u[column], v[row + 1] - v[row]},
                        {x[column], y[row + 1], x[column + 1] - x[column], y[row] - y[row + 1]});
}

Image Textures::load(std::string_view path) {
    if (path.empty()) return {};
    if (Texture* known = find(path)) return Ref(known);
    const std::string name(path), file = fileToDecode(name);
    if (!file.empty()) addOrRefuse(name, decodeFile(file));
    // Looks again instead of trusting the decoding, as a refused or absent file leaves no entry.
    Texture* loaded = find(path);
    return loaded ? Image(Ref(loaded)) : missing();
}

void Textures::loadInBackground(std::string_view path, std::function<void()> done) {
    const std::string name(path), file = fileToDecode(name);
    // The job runs even when there is nothing to decode, so `done` is called in that case too. The
    // callback uses `this`, so the Textures must still exist by then.
    theWorkers().run([file] { return decodeFile(file); },
                     [this, name, file, done = std::move(done)](Bitmap decoded) {
                         // Meanwhile somebody else may have loaded it, or the file may have come.
                         if (!file.empty() && file == fileToDecode(name))
                             addOrRefuse(name, std::move(decoded));
                         if (done) done();
                     });
}

std::string Textures::fileToDecode(const std::string& path) const {
    const auto refused = refused_.find(path);
    // A refused file is tried again once its size differs from the one noted.
    if (find(path) || (refused != refused_.end() && refused->second == theFiles().size(path))) return {};
    return theFiles().find(path);
}

void Textures::addOrRefuse(const std::string& path, Bitmap decoded) {
    if (!decoded.isEmpty()) {
        // Replaces an entry already there; images that hold the former texture keep it.
        textures_[path] = make<Texture>(std::move(decoded));
        return;
    }
    refused_[path] = theFiles().size(path);
    const std::string side = std::to_string(Bitmap::LONGEST_SIDE);
    theClock().guard([&] { error(path + ": it is no sound PNG or JPEG of at most " + side + " x " + side); });
}

Image Textures::missing() {
    if (!marks_missing) return {};
    // Drawn at the first need and then shared by all missing images.
    if (!placeholder_) placeholder_ = make<Texture>(drawPlaceholder());
    return placeholder_;
}

// The pointer is borrowed from the map; load wraps it in a Ref before handing it out.
Texture* Textures::find(std::string_view path) const {
    const auto found = textures_.find(std::string(path));
    return found == textures_.end() ? nullptr : found->second.get();
}

void Textures::remove(std::string_view path) {
    // The note of a refusal stays, so removing a path does not make a refused file load again.
    textures_.erase(std::string(path));
}

void Textures::removeUnused() {
    // The placeholder is not in this map and therefore stays.
    std::erase_if(textures_, [](const auto& entry) { return !entry.second->isShared(); });
}

std::string Textures::description() const {
    std::string text;
    size_t total = 0;
    // The copy into a map sorts the list by path.
    for (const auto& [path, texture] : std::map(textures_.begin(), textures_.end())) {
        const Bitmap& bitmap = texture->bitmap;
        text += "\"/res/" + path + "\" " + std::to_string(bitmap.width()) + " x " +
                std::to_string(bitmap.height()) + " => " + std::to_string(texture->bytes() / 1024) + " KB\n";
        total += texture->bytes();
    }
    // The total is added up in bytes before it is rounded down, so it can exceed the sum of the
    // lines: two textures of 1536 bytes show 1 KB each and 3 KB together.
    return text + std::to_string(textures_.size()) + " textures, for " + std::to_string(total / 1024) + " KB";
}

}
