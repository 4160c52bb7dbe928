/*
 * Lends each uid one land mask at a time. A uid that already has one gets the same mask back,
 * whatever size is asked; a deleted one returns to the pool under its size.
 */
#include "client/city/ground/land_effect_manager.h"

#include "client/core/manager_bodies.h"

namespace client {

Ref<LandMask> LandEffectManager::SpwanCityLandTexture(int64_t uid, int size) {
  LUA_METHOD(SpwanCityLandTexture, uid, size);
  if (const Ref<LandMask>* living = alive_.find(uid)) return *living;
  Ref<LandMask> mask;
  bool isNew = pool_->Spwan(size, mask);
  // Start reads Size to make the texture, so it is set first.
  mask->Size = size;
  isNew ? mask->Start() : mask->Enable();
  return alive_[uid] = mask;
}

void LandEffectManager::DeleteCityTexture(int64_t uid) {
  LUA_METHOD(DeleteCityTexture, uid);
  const Ref<LandMask>* living = alive_.find(uid);
  if (!living) return;
  // Keeps the mask in hand, as erasing the entry ends what living points to.
  Ref<LandMask> mask = *living;
  alive_.erase(uid);
  mask->Disable();
  pool_->Close(mask->Size, mask);
}

void LandEffectManager::Destroy() {
  LUA_METHOD(Destroy);
  pool_->Destroy();
  alive_.clear();
}

}  // namespace client

template class client::ManagerBase<client::LandEffectManager>;
template class client::ModuleManager<client::LandEffectManager>;
