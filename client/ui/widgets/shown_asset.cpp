/*
 * Loads an asset, offers it to a callback, and keeps hold of the one before until the new one is
 * taken. A load settles once its asset has arrived and its reference is stored, in whichever order
 * these happen.
 */
#include "client/ui/widgets/shown_asset.h"

#include "client/assets/asset_reference.h"
#include "client/assets/res_manager.h"
#include "engine/scene/component.h"

namespace client::Vorn::UI {

void ShownAsset::Load(engine::Component& owner, const std::string& path, const Show& show) {
  Cancel();
  if (path.empty()) return;
  int request = request_;
  auto arrive = [this, request, show](const Ref<engine::Entity>& asset) {
    if (request != request_) return;
    bool taken = show(asset);
    if (request != request_) return;  // showing it has asked for another one
    arrived_ = true;
    taken_ = taken;
    if (next_) Settle();
  };
  Ref<Res::AssetReference> reference =
      ResManager::Instance()->AsyncLoadAsset(path, {&owner, arrive});
  // The asset came during the call and showing it began another load, so this reference belongs to
  // nobody.
  if (request != request_) return reference->Release();
  next_ = reference;
  if (arrived_) Settle();  // it came before the call returned
}

void ShownAsset::Settle() {
  // After the swap, next_ holds the old reference, which Cancel releases; a refused asset stays in
  // next_ and is released instead.
  if (taken_) std::swap(shown_, next_);
  Cancel();
}

void ShownAsset::Cancel() {
  ++request_;
  arrived_ = taken_ = false;
  if (auto reference = std::exchange(next_, none)) reference->Release();
}

void ShownAsset::Release() {
  Cancel();
  if (auto reference = std::exchange(shown_, none)) reference->Release();
}

}  // namespace client::Vorn::UI
