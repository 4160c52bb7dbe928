#pragma once
#include "client/assets/held_asset.h"

namespace client {

// The asset that its owner shows. That stays until the next one has arrived, however slow it is; only what was
// asked for last is shown. The owner's method tells whether it shows what came: else the one before stays.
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
  void Cancel() { next_.Release(); }  // what still loads
  void Release() {
    next_.Release();
    shown_.Release();
  }

 private:
  template <class Show>
  auto Shown(Show show) {
    return [this, show](const Ref<engine::Entity>& asset) {
      if (!asset) return show(asset);  // it may still be downloaded, and comes then
      HeldAsset before = std::exchange(shown_, std::move(next_));
      bool isShown = show(asset);
      if (!isShown) shown_ = std::move(before);
      return isShown;
    };
  }

  HeldAsset shown_, next_;
};

}  // namespace client
