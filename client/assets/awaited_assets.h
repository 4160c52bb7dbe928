#pragma once
#include <string>

#include "client/core/object.h"

namespace engine {
class Entity;
}

namespace client {

namespace Vorn::Res {
class AssetReference;
}

// Something was downloaded: loads the assets that were missing and are there now, for those who still want them
// (`HeldAsset`).
void LoadAwaitedAssets();

// For who keeps the reference himself, since others see it. He is told of none when the asset is missing, and again
// once it was downloaded, unless he has released the reference by then.
Ref<Vorn::Res::AssetReference> LoadAwaited(const std::string& path,
                                           const Delegate<void(Ref<engine::Entity>)>& arrived);

}  // namespace client
