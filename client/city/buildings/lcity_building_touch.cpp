/*
 * Turns touches on the player's own, visible building into clicks, drags and new places. A touch
 * begins by noting where and when it started, each drag step measures its way from that start, and
 * the end makes the last place shown the building's own. A building in a multiple selection leaves
 * the leading to the city, and the OnMulti methods do the same steps for one building. The state
 * decides what a touch may do: Normal allows clicks only, and the first drag step turns Selected
 * into Placing.
 */
#include "client/city/buildings/lcity_building.h"
#include "client/city/layout/city_cells.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/lua_event_manager.h"
#include "client/scene/camera_manager.h"
#include "client/scene/uinput.h"
#include "engine/scene/transform.h"

namespace client {

using engine::Vec2;
using engine::Vec3;

namespace {

constexpr float tapSeconds = 0.4f;

}  // namespace

bool LCityBuilding::OnTouchBegin() {
  LUA_METHOD(OnTouchBegin);
  if (!isMySelf || !isShowing) return false;
  touchBeginScreen_ = UInput::Instance()->curTouchPos;
  Ref<CityBuildingDelegate> city = cityBuilderDelegate;
  // A single building notes its start itself; a selected line leaves that to the city.
  if (!multiSelected) {
    OnMultiDragStart();
  } else if (city) {
    city->OnMultiBuildingDragStart();
  }
  if (city) city->OnBuildingBeginDraging(uniqueId);
  return true;
}

bool LCityBuilding::OnTouchDrag(float deltaTime) {
  LUA_METHOD(OnTouchDrag, deltaTime);
  if (!isMySelf || !isShowing || state_ == BuildingState::Normal) return false;
  Ref<UInput> fingers = UInput::Instance();
  // A second finger gives up the placing. With placeVaild_ false, OnTouchEnd won't report a new
  // place for a single building.
  if (fingers->curTouchCount >= 2) {
    placeVaild_ = false;
    TellRules(LuaEventKey::OnCancelPlaceBuilding, {});
    return true;
  }
  Vec3 finger = ConvertScreenPositionToCityPosition(fingers->TapPosition());
  Vec3 way = finger - touchBeginPos_;
  // The conversion answers a zero vector when it finds no ground. Such a finger, or one still at
  // its start, moves nothing but keeps the touch.
  if (finger == Vec3() || engine::dot(way, way) <= 0) return true;
  Ref<CityBuildingDelegate> city = cityBuilderDelegate;
  if (multiSelected) {
    if (city) city->OnMultiBuildingDraging(way);
    return true;
  }
  Vec3 place = DragTo(finger, way);
  // DragTo has told the rules, which may have ended the drag meanwhile.
  if (!city || !draging_) return true;
  city->OnBuildingDraging(uniqueId, CellAt(place), BoundsAt(*this, place));
  return true;
}

// Moves the building under the finger, or as many cells from its place as the finger went. Answers
// where it now shows.
Vec3 LCityBuilding::DragTo(Vec3 finger, Vec3 way) {
  LUA_METHOD(DragTo, finger, way);
  // Read before the state changes, so that the rules hear of the drag once, at its first step, and
  // after the building has moved.
  bool begins = state_ == BuildingState::Selected;
  if (begins) buildingState(BuildingState::Placing);
  draging_ = true;
  if (formatGrid) {
    // On the grid the way is added to the building's place before snapping: from x = 10 with a way
    // of 2.6, it is 12.6 that gets snapped.
    Vec3 moved = buildingLocalPos + way;
    Vec2 corner = GameUtility::FormatGridCityPosition({moved.x, moved.z});
    finger = {corner.x, 0, corner.y};
  }
  SetCurPosition(finger, false);
  touchCurPos_ = finger;
  if (begins) TellRules(LuaEventKey::DragCityBuilding, {cityUid, uniqueId});
  return DragedTo();
}

void LCityBuilding::OnTouchEnd(WorldRayTarget rayType, const Ref<LActor>& rayActor,
                               Vec3 clickPoint) {
  LUA_METHOD(OnTouchEnd, rayType, rayActor, clickPoint);
  LBuilding::OnTouchEnd(rayType, rayActor, clickPoint);
  Ref<CityBuildingDelegate> city = cityBuilderDelegate;
  if (isMySelf && city) city->OnBuildingEndDrag(uniqueId);
  // The place reached is not taken over here, so buildingLocalPos keeps the one from before the
  // drag.
  if (!isMySelf || !isShowing) {  // the building was hidden under the finger
    draging_ = false;
    return;
  }
  OnMultiDragEnd();
  if (state_ == BuildingState::Normal && !UInput::Instance()->HasDragged()) {
    bool isLift = rayType != WorldRayTarget::None;
    // A touch from 10.0 to 10.3 seconds is a click, one from 10.0 to 10.5 is not.
    if (isLift && UInput::Instance()->TouchTime() - touchStartTime_ < tapSeconds) {
      TellRules(LuaEventKey::ClickCityBuilding, {cityUid, uniqueId});
    }
  } else if (state_ == BuildingState::Placing && multiSelected) {
    if (city) city->OnMultiBuildingDragEnd(Ref(this));
  } else if (state_ == BuildingState::Placing && isPlaceFinish && placeVaild_) {
    TellRules(LuaEventKey::DragCityToNewPos, {cityUid, uniqueId, GetCurPlaceIndexByPos()});
  }
}

void LCityBuilding::OnMultiDragStart() {
  LUA_METHOD(OnMultiDragStart);
  draging_ = false;
  touchBeginPos_ = touchCurPos_ =
      ConvertScreenPositionToCityPosition(UInput::Instance()->TapPosition());
  touchStartTime_ = UInput::Instance()->TouchTime();
}

Vec3 LCityBuilding::OnMultiDraging(Vec3 movingDelta) {
  LUA_METHOD(OnMultiDraging, movingDelta);
  // Buildings of a line keep their distances.
  return DragTo(buildingLocalPos + movingDelta, movingDelta);
}

// Does nothing without a drag, and a second call changes nothing, as the first clears draging_.
void LCityBuilding::OnMultiDragEnd() {
  LUA_METHOD(OnMultiDragEnd);
  if (draging_) buildingLocalPos = touchCurPos_;
  draging_ = false;
}

Vec3 LCityBuilding::ConvertScreenPositionToCityPosition(Vec2 screenPosition) const {
  LUA_METHOD(ConvertScreenPositionToCityPosition, screenPosition);
  Ref<engine::Transform> city = worldCityTrans;
  Ref<engine::Camera> camera = CameraManager::Instance()->GetCurCamera();
  Vec3 ground = GameUtility::ConvertScreenToTerrianPos(camera, screenPosition);
  if (!city || ground == Vec3()) return {};
  if (camera) {  // the city stands above the map's ground
    engine::Ray ray = camera->screenRay(screenPosition);
    auto away = hit(ray, engine::Plane::through(city->position(), city->up()));
    if (away) ground = ray.at(*away);
  }
  // Half the footprint is taken off so that the finger holds the middle, not the corner. A local
  // point (5, 2, 8) with a half of (1, 0, 1) gives (4, 0, 7).
  Vec3 place = city->toLocal(ground) - HalfCells(buildingSize);
  return {place.x, 0, place.z};
}

}  // namespace client
