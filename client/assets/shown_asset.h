#pragma once
#include "client/assets/held_asset.h"

namespace client {

// The asset that its owner shows. It stays until the next one has arrived, however slow that is,
// and only the asset that was asked for last is shown. The owner's method tells whether it shows
// the new asset: else the old one stays.
class ShownAsset {
 public:
  template <class Owner, class Show>
  void Load(const std::string& path, Owner* owner, Show show) {
    next_.Load(path, owner, Shown(HeldAsset::Typed(owner, show)));
  }
  template <class Owner, class Show>
  void LoadUnpaced(const std::string& path, Owner* owner, Show show) {
    next_.LoadUnpaced(path, owner, Shown(HeldAsset::Typed(owner, show)));
  }
  void Cancel() { next_.Release(); }  // gives up the asset that still loads
  void Release() {
    next_.Release();
    shown_.Release();
  }

 private:
  template <class Show>
  auto Shown(Show show) {
    return [this, show](const Ref<engine::Entity>& asset) {
      if (!asset) return show(asset);  // the asset may still be downloaded, and comes then
      HeldAsset before = std::exchange(shown_, std::move(next_));
      bool isShown = show(asset);
      if (!isShown) shown_ = std::move(before);
      return isShown;
    };
  }

  HeldAsset shown_, next_;
};

}  // namespace client
