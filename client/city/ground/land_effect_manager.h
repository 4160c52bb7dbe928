#pragma once
#include "client/city/ground/land_mask.h"
#include "client/core/module_manager.h"
#include "client/core/pools/actor_pool_key_manager.h"

namespace client {

// Lends each castle the mask of its land's colours.
class LandEffectManager : public ModuleManager<LandEffectManager> {
 public:
  Ref<LandMask> SpwanCityLandTexture(int64_t uid, int size);
  void DeleteCityTexture(int64_t uid);
  void Destroy() override;
  BOOST_DESCRIBE_CLASS(LandEffectManager, (ModuleManager<LandEffectManager>), (), (), ())

 private:
  Ref<ActorPoolKeyManager<int>> pool_ = New<ActorPoolKeyManager<int>>(30);  // unused masks, by size
  OrderedMap<int64_t, Ref<LandMask>> alive_;  // masks in use, by castle
};

}  // namespace client
