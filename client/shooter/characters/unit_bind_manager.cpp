#include "client/shooter/characters/unit_bind_manager.h"

#include "engine/base/record.h"
#include "engine/scene/scene_object.h"

namespace client::Vorn::ShootingGame {

Ref<engine::Transform> UnitBindManager::GetBindPointByKey(const Ref<ChaState>& chaState,
                                                          const std::string& key) {
  LUA_METHOD(GetBindPointByKey, chaState, key);
  bindPoints.clear();
  Ref<engine::Transform> found;
  for (const auto& point : object()->allInChildren<UnitBindPoint>()) {
    bindPoints.push_back(point);
    if (!found && point->key == key) found = point->transform();
  }
  return found ? found : transform();
}

LUA_EXPOSE(UnitBindPoint);
REGISTER_TYPE(UnitBindPoint);
REGISTER_TYPE(UnitBindManager);

}  // namespace client::Vorn::ShootingGame
