#pragma once

#include "platform/nodes/sprite.h"
#include "runtime/resources/resources_load.h"

namespace quest {

// Pictures that may first have to be downloaded. The caller keeps the loader, gives it back as the previous
// one for the next picture, and frees it with the node.

/// Calls back once the file is in memory.
Ref<ResourcesLoad> createResourcesLoad(std::string_view path, ResourcesType type, std::function<void()> ready,
                                       const Ref<ResourcesLoad>& previous = nullptr);

/// Shows the picture as soon as it is there, then calls back; null without a sprite. A picture that is no
/// longer used stays in memory for the delay, in seconds.
Ref<ResourcesLoad> loadSpriteTextureFromCDN(Sprite* sprite, std::string_view image, ResourcesType type,
                                            const Ref<ResourcesLoad>& previous = nullptr,
                                            std::optional<double> delete_time = std::nullopt,
                                            std::function<void()> done = nullptr);
/// The same for what `createImage` made.
inline constexpr auto& loadImageTextureFromCDN = loadSpriteTextureFromCDN;

void publishTextureLoaders(Names& names);

}
