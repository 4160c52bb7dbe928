#pragma once
#include <string>

#include "client/assets/held_asset.h"
#include "client/assets/res_manager.h"

namespace client {

namespace Vorn::Res {
class AssetReference;
}

// Called when something was downloaded: loads the assets that were missing and are there now, for
// those who still want them (`HeldAsset`).
void LoadAwaitedAssets();

// Loads an asset for a caller who keeps the reference himself, since others see it. When the asset
// is missing, `arrived` hears none, and is called again once it was downloaded, unless the
// reference has been released by then.
Ref<Vorn::Res::AssetReference> LoadAwaited(const std::string& path,
                                           const Delegate<void(Ref<engine::Entity>)>& arrived);

bool IsToDownload(const std::string& path);

// Gives the owner the asset at once, or none when it is missing. One that can still be downloaded
// is handed over after that.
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

// Hands over an asset that is in memory within the call while the frame has room for it, so that a
// panel and what it shows are there in one picture. Other assets come in their turn. `held` must
// stay where it is.
template <class Owner, class Take>
void LoadNowOrInTurn(HeldAsset& held, const std::string& path, Owner* owner, Take take) {
  held.LoadUnpaced(path, owner, [=, &held](const Ref<engine::Entity>& asset) {
    const bool isInCall = !held.Reference();  // `held` gets its reference only as the call returns
    if (!asset || (isInCall && ResManager::Instance()->TakesTurn())) return take(asset);
    held.Load(path, owner, take);
    return true;
  });
}

}  // namespace client
