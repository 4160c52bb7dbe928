/*
 * Turns short touches on a collider of the wall into an event for the rules. OnCast finds the part
 * by its collider, OnTouchBegin notes the time, and OnTouchEnd measures against it, so a touch has
 * to pass through both. The collider is held weakly, as it belongs to the scene.
 */
#include "client/city/wall/static_city_building.h"

#include "client/castles/castle_manager.h"
#include "client/core/lua_event_key.h"
#include "client/core/lua_event_manager.h"
#include "client/scene/uinput.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace client {

void staticCityBuilding::InitWithData(const Ref<engine::SceneObject>& collider, int64_t uniquied,
                                      int64_t CityUid, int confid) {
  LUA_METHOD(InitWithData, collider, uniquied, CityUid, confid);
  curCollider = collider;
  uniqueId = uniquied;
  cityUid = CityUid;
  confId = confid;
}

bool staticCityBuilding::OnCast(const Ref<engine::SceneObject>& castObj) const {
  LUA_METHOD(OnCast, castObj);
  // The null test comes first: once the collider is gone, the weak reference would equal a null
  // object and report a hit.
  return castObj && curCollider == castObj;
}

bool staticCityBuilding::OnTouchBegin() {
  LUA_METHOD(OnTouchBegin);
  // Noted before the base class acts, as WasTapped counts from here.
  toouchBeginTime_ = UInput::Instance()->TouchTime();
  return LBuilding::OnTouchBegin();
}

void staticCityBuilding::OnTouchEnd(WorldRayTarget rayType, const Ref<LActor>& rayActor,
                                    engine::Vec3 clickPoint) {
  LUA_METHOD(OnTouchEnd, rayType, rayActor, clickPoint);
  LBuilding::OnTouchEnd(rayType, rayActor, clickPoint);
  if (rayType == WorldRayTarget::None || !WasTapped()) return;
  TellRules(LuaEventKey::ClickCityBuilding, {cityUid, uniqueId});
}

bool staticCityBuilding::WasTapped() const {
  LUA_METHOD(WasTapped);
  constexpr double longest = 0.2;  // seconds that a tap may last
  Ref<UInput> fingers = UInput::Instance();
  // All three must hold. A touch from 10.0 to 10.15 seconds is a tap if the finger didn't drag and
  // the camera is low; one that ends at 10.3 is not.
  return fingers->TouchTime() - toouchBeginTime_ < longest && !fingers->HasDragged() &&
         CastleManager::Instance()->IsLowOverCity();
}

bool staticCityBuilding::IsStaticBuilding() const {
  LUA_METHOD(IsStaticBuilding);
  return true;
}

engine::Vec3 staticCityBuilding::GetCenterWorldPosition() const {
  LUA_METHOD(GetCenterWorldPosition);
  // Held strongly while it is read. If the collider is gone, the answer is the origin.
  Ref<engine::SceneObject> collider = curCollider;
  return collider ? collider->transform()->position() : engine::Vec3{};
}
engine::Vec3 staticCityBuilding::GetDragCenterWorldPosition() const {
  LUA_METHOD(GetDragCenterWorldPosition);
  return GetCenterWorldPosition();
}

}  // namespace client
