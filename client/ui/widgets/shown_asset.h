#pragma once
#include "client/assets/held_asset.h"
#include "engine/scene/component.h"

namespace client::Vorn::UI {

// Keeps what a control shows. That stays until the next one has arrived, however slow it is.
class ShownAsset {
 public:
  // Shows an asset, and tells whether it did: otherwise the one before stays. Only what was asked for last is
  // shown. The owner holds this object.
  template <class Show>
  void Load(engine::Component* owner, const std::string& path, Show show) {
    next_.Release();
    if (path.empty()) return;
    next_.LoadUnpaced(path, owner, [this, show](const Ref<engine::Entity>& asset) {
      HeldAsset before = std::exchange(shown_, std::move(next_));
      bool isShown = show(asset);
      if (!isShown) shown_ = std::move(before);
      return isShown;
    });
  }
  void Cancel() { next_.Release(); }  // what still loads
  void Release() {
    Cancel();
    shown_.Release();
  }

 private:
  HeldAsset shown_, next_;
};

}  // namespace client::Vorn::UI
