#pragma once
#include <string>

#include "client/assets/held_asset.h"
#include "client/assets/res_manager.h"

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

bool IsToDownload(const std::string& path);

// Gives the owner what is there at once, or none, and what has to be downloaded first later.
template <class T, class Owner, class Take>
void LoadNowOrLater(HeldAsset& held, const std::string& path, Owner* owner, Take take) {
  Ref<T> asset = held.LoadNow<T>(path);
  if (!asset && IsToDownload(path)) {
    held.LoadUnpaced(path, owner, [=](const Ref<T>& downloaded) {
      if (downloaded) take(downloaded);
      return static_cast<bool>(downloaded);
    });
  }
  take(asset);
}

// An asset that is in memory comes within the call while the frame has room for it, so that a panel and what it shows
// are there in one picture. Others come in their turn. `held` must stay where it is.
template <class Owner, class Take>
void LoadNowOrInTurn(HeldAsset& held, const std::string& path, Owner* owner, Take take) {
  held.LoadUnpaced(path, owner, [=, &held](const Ref<engine::Entity>& asset) {
    const bool isInCall = !held.Reference();  // it gets one as the call returns
    if (!asset || (isInCall && ResManager::Instance()->TakesTurn())) return take(asset);
    held.Load(path, owner, take);
    return true;
  });
}

}  // namespace client
