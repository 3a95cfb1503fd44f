/*
 * Makes loaders that fetch one file and call back when it is there, and can then put the picture
 * on a sprite. Both public functions and the published names end in load, which frees the previous
 * loader before it makes the next. loadInto adds a callback that shows the picture, provided the
 * sprite still exists by then.
 */
#include "runtime/helpers/texture_loaders.h"

#include "core/constants.h"
#include "runtime/helpers/factories.h"

namespace quest {

namespace {

Ref<ResourcesLoad> load(std::string_view path, std::optional<ResourcesType> type, std::function<void()> ready,
                        const Ref<ResourcesLoad>& previous, std::optional<double> delete_time) {
    // Happens even when no type is given, so asking for nothing still lets go of the last
    // picture's loader.
    if (previous) previous->DeleteMe();
    const auto loader = make<ResourcesLoad>();
    // Without a type the loader has nothing to fetch and the callback is dropped, but the caller
    // still gets an object to keep and to free.
    if (type) loader->addDownloadList(path, *type, std::move(ready), delete_time);
    return loader;
}

Ref<ResourcesLoad> loadInto(Sprite* sprite, std::string_view image, std::optional<ResourcesType> type,
                            const Ref<ResourcesLoad>& previous, std::optional<double> delete_time,
                            std::function<void()> done) {
    if (!sprite) {
        // The caller gets null in place of its old loader, so that one has to be freed here.
        if (previous) previous->DeleteMe();
        return nullptr;
    }
    // The callback may run long after this call. It therefore copies the path, whose view could be
    // dangling by then, and holds the sprite by a handle that turns empty when the sprite goes.
    const auto show = [sprite = Handle(sprite), image = std::string(image), done = std::move(done)] {
        // With the sprite gone, done isn't called either.
        if (!sprite) return;
        loadSpriteTexture(sprite.get(), image, LOADTEXT_TYPE);
        if (done) done();
    };
    return load(image, type, show, previous, delete_time);
}

}

Ref<ResourcesLoad> createResourcesLoad(std::string_view path, ResourcesType type, std::function<void()> ready,
                                       const Ref<ResourcesLoad>& previous) {
    return load(path, type, std::move(ready), previous, std::nullopt);
}

Ref<ResourcesLoad> loadSpriteTextureFromCDN(Sprite* sprite, std::string_view image, ResourcesType type,
                                            const Ref<ResourcesLoad>& previous,
                                            std::optional<double> delete_time, std::function<void()> done) {
    return loadInto(sprite, image, type, previous, delete_time, std::move(done));
}

// By name the path or the kind may be absent: then the loader stays empty.
void publishTextureLoaders(Names& names) {
    using Path = std::optional<std::string>;
    using Kind = std::optional<ResourcesType>;
    names.function("createResourcesLoad", [](Path path, Kind type, std::function<void()> ready,
                                             const Ref<ResourcesLoad>& previous) {
        // A missing path also drops the type, so the empty text that replaces it is never put on a
        // download list.
        return load(path.value_or(""), path ? type : std::nullopt, std::move(ready), previous, std::nullopt);
    });
    for (const std::string_view name : {"loadSpriteTextureFromCDN", "loadImageTextureFromCDN"})
        names.function(name, [](Sprite* sprite, Path image, Kind type, const Ref<ResourcesLoad>& previous,
                                std::optional<double> delete_time, std::function<void()> done) {
            return loadInto(sprite, image.value_or(""), image ? type : std::nullopt, previous, delete_time,
                            std::move(done));
        });
}

}
