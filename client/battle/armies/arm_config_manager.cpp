#include "client/battle/armies/arm_config_manager.h"

#include <numeric>

#include "client/core/manager_bodies.h"
#include "engine/math/random.h"

namespace client {
namespace {

int Total(const AnimRat& variants) {
  return std::accumulate(variants.animRat.begin(), variants.animRat.end(), 0);
}

}  // namespace

void ArmConfigManager::Init(const Delegate<void()>& callBack) {
  LUA_METHOD(Init, callBack);
  callBack();
}

// None when all weigh nothing.
const AnimRat* ArmConfigManager::Variants(int roleID, AnimType animType) const {
  auto role = roleAnimRat.find(roleID);
  if (role == roleAnimRat.end()) return nullptr;
  auto found = role->second.find(animType);
  return found != role->second.end() && Total(found->second) > 0 ? &found->second : nullptr;
}

bool ArmConfigManager::IsHaveRatAnim(int roleID, AnimType animType) const {
  LUA_METHOD(IsHaveRatAnim, roleID, animType);
  return Variants(roleID, animType) != nullptr;
}

AnimType ArmConfigManager::GetAnimByRole(int roleID, AnimType animType) const {
  LUA_METHOD(GetAnimByRole, roleID, animType);
  const AnimRat* variants = Variants(roleID, animType);
  if (!variants) return animType;
  int drawn = engine::Random::range(0, Total(*variants)), sum = 0;
  for (size_t i = 0; i < variants->animRat.size(); ++i) {
    sum += variants->animRat[i];
    if (sum >= drawn) return variants->animType.at(i);
  }
  return animType;
}

}  // namespace client

template class client::ManagerBase<client::ArmConfigManager>;
