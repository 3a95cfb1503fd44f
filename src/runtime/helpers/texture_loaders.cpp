#include "runtime/helpers/texture_loaders.h"

#include "core/constants.h"
#include "runtime/helpers/factories.h"

namespace quest {

namespace {

Ref<ResourcesLoad> load(std::string_view path, ResourcesType type, std::function<void()> ready,
                        const Ref<ResourcesLoad>& previous, std::optional<double> delete_time) {
    if (previous) previous->DeleteMe();
    const auto loader = make<ResourcesLoad>();
    loader->addDownloadList(path, type, std::move(ready), delete_time);
    return loader;
}

}

Ref<ResourcesLoad> createResourcesLoad(std::string_view path, ResourcesType type, std::function<void()> ready,
                                       const Ref<ResourcesLoad>& previous) {
    return load(path, type, std::move(ready), previous, std::nullopt);
}

Ref<ResourcesLoad> loadSpriteTextureFromCDN(Sprite* sprite, std::string_view image, ResourcesType type,
                                            const Ref<ResourcesLoad>& previous,
                                            std::optional<double> delete_time, std::function<void()> done) {
    if (!sprite) {
        if (previous) previous->DeleteMe();
        return nullptr;
    }
    const auto show = [sprite = Handle(sprite), image = std::string(image), done = std::move(done)] {
        if (!sprite) return;
        loadSpriteTexture(sprite.get(), image, LOADTEXT_TYPE);
        if (done) done();
    };
    return load(image, type, show, previous, delete_time);
}

void publishTextureLoaders(Names& names) {
    names.function("createResourcesLoad", createResourcesLoad);
    names.function("loadSpriteTextureFromCDN", loadSpriteTextureFromCDN);
    names.function("loadImageTextureFromCDN", loadImageTextureFromCDN);
}

}
