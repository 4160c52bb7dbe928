#include "client/shooter/characters/unit_bind_manager.h"

#include "engine/base/record.h"
#include "engine/scene/scene_object.h"

namespace client::Vorn::ShootingGame {

// Each check of a line of fire asks for a muzzle. So the model is searched only when a name isn't
// among the known places.
Ref<engine::Transform> UnitBindManager::GetBindPointByKey(const Ref<ChaState>& chaState,
                                                          const std::string& key) {
  LUA_METHOD(GetBindPointByKey, chaState, key);
  if (Ref<engine::Transform> known = Find(key)) return known;
  bindPoints.clear();
  for (const auto& point : object()->allInChildren<UnitBindPoint>()) bindPoints.push_back(point);
  Ref<engine::Transform> found = Find(key);
  return found ? found : transform();
}

// A known place must still be on the model and shown: weapons come, go and hide with theirs.
Ref<engine::Transform> UnitBindManager::Find(const std::string& key) const {
  LUA_METHOD(Find, key);
  for (const Weak<UnitBindPoint>& point : bindPoints) {
    if (!point || point->key != key || !point->object()->activeInHierarchy()) continue;
    if (point->transform()->isChildOf(transform())) return point->transform();
  }
  return none;
}

LUA_EXPOSE(UnitBindPoint);
REGISTER_TYPE(UnitBindPoint);
REGISTER_TYPE(UnitBindManager);

}  // namespace client::Vorn::ShootingGame
