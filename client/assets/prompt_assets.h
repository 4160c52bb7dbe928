#pragma once
#include <string>

#include "client/assets/held_asset.h"

namespace client {

namespace Vorn::Res {
class AssetReference;
}

bool IsLoaded(const std::string& path);

// For what takes the place of something: what is loaded already comes inside the call, else the pictures between
// would show neither.
template <class Owner, class Arrived>
void LoadPromptly(HeldAsset& held, const std::string& path, Owner* owner, Arrived arrived) {
  IsLoaded(path) ? held.LoadUnpaced(path, owner, arrived) : held.Load(path, owner, arrived);
}
// As `LoadAwaited`.
Ref<Vorn::Res::AssetReference> LoadAwaitedPromptly(
    const std::string& path, const Delegate<void(Ref<engine::Entity>)>& arrived);

}  // namespace client
