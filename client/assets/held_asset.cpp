#include "client/assets/held_asset.h"

#include "client/assets/asset_reference.h"
#include "client/assets/res_manager.h"
#include "engine/base/log.h"

namespace client {

using engine::Entity;
using Vorn::Res::AssetReference;

// One load and what it brought. It outlives its holder where an owner dies, or asks again, while it is told.
class HeldAsset::Hold : public Object {
 public:
  explicit Hold(const Told& told) : told_(told) {}

  void Keep(const Ref<AssetReference>& reference) {
    isOver_ ? reference->Release() : void(reference_ = reference);
  }
  void Arrive(Ref<Entity> asset) {
    bool isUsed = true;  // by an owner that fails half-way, too
    engine::guarded("HeldAsset", [&] { isUsed = std::exchange(told_, none)(asset); });
    if (!isUsed) Release();
  }
  void Release() {
    isOver_ = true;
    told_ = none;
    if (Ref<AssetReference> reference = std::exchange(reference_, none)) reference->Release();
  }
  bool IsOver() const { return isOver_; }
  const Ref<AssetReference>& Reference() const { return reference_; }
  bool IsActive() const { return !isOver_ && (!reference_ || reference_->IsAcitive()); }

 private:
  Told told_;
  Ref<AssetReference> reference_;  // once the load has begun
  bool isOver_ = false;
};

HeldAsset& HeldAsset::operator=(HeldAsset other) noexcept {
  std::swap(hold_, other.hold_);
  return *this;
}

// Only the hold is safe to touch after the load: this may have gone meanwhile.
void HeldAsset::Start(const std::string& path, const Told& told, bool isPaced) {
  Release();
  auto hold = New<Hold>(told);
  hold_ = hold;
  auto load = isPaced ? &ResManager::AsyncLoad : &ResManager::AsyncLoadAsset;
  hold->Keep((*ResManager::Instance().*load)(path, {hold, &Hold::Arrive}));
}

Ref<Entity> HeldAsset::LoadAtOnce(const std::string& path) {
  Release();
  hold_ = New<Hold>(none);
  Ref<Vorn::Res::AssetOperationHandle> handle;
  hold_->Keep(ResManager::Instance()->LoadSync(path, handle, false, false));
  return handle ? handle->AssetObject() : none;
}

void HeldAsset::Release() {
  if (Ref<Hold> hold = std::exchange(hold_, none)) hold->Release();
}

HeldAsset::operator bool() const { return hold_ && !hold_->IsOver(); }

Ref<AssetReference> HeldAsset::Reference() const { return hold_ ? hold_->Reference() : none; }

bool HeldAsset::IsActive() const { return hold_ && hold_->IsActive(); }

}  // namespace client
