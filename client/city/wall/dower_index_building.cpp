/*
 * Adds the number of a tower to what a wall collider already does, so that a tap tells the rules
 * which tower was meant. Touch begin and the test for a tap come from the base class.
 */
#include "client/city/wall/dower_index_building.h"

#include "client/core/lua_event_key.h"
#include "client/core/lua_event_manager.h"
#include "engine/scene/scene_object.h"

namespace client {

void DowerIndexBuilding::InitWithData(const Ref<engine::SceneObject>& collider, int64_t uniquied,
                                      int64_t CityUid, int confid, int index) {
  LUA_METHOD(InitWithData, collider, uniquied, CityUid, confid, index);
  staticCityBuilding::InitWithData(collider, uniquied, CityUid, confid);
  dowerIndex = index;
}

void DowerIndexBuilding::OnTouchEnd(WorldRayTarget rayType, const Ref<LActor>& rayActor,
                                    engine::Vec3 clickPoint) {
  LUA_METHOD(OnTouchEnd, rayType, rayActor, clickPoint);
  // The OnTouchEnd of staticCityBuilding isn't called here: it sends the same event without the
  // index, and the rules would hear of one tap twice.
  if (rayType == WorldRayTarget::None || !WasTapped()) return;
  TellRules(LuaEventKey::ClickCityBuilding, {cityUid, uniqueId, dowerIndex});
}

}  // namespace client
