/*
 * Keeps one element of the screen over a building, a mark, an actor or a fixed place. The
 * InitTrack methods store the target and what identifies it, then Track stores the element and
 * calls follow at once. In follow, FindTarget brings trackWorldPos_ up to date and Place turns it
 * into a position and scale on the screen. Nothing is placed until SetHUDVisible has switched
 * following on.
 */
#include "client/ui/panels/hud/update_hud_screen_pos.h"

#include "client/city/buildings/lbuilding.h"
#include "client/scene/only_ractor.h"
#include "client/shell/game_settings.h"
#include "client/ui/panels/safe_area.h"
#include "client/ui/widgets/own_scale.h"
#include "client/world/scene/big_world_manager.h"
#include "client/world/scene/marks/lmark.h"
#include "engine/base/record.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace client {

using engine::Transform;
using engine::Vec2;
using engine::Vec3;

UpdateHUDScreenPos::UpdateHUDScreenPos() {
  LUA_CONSTRUCTOR(UpdateHUDScreenPos);
  join(engine::Pass::Follow);
}

void UpdateHUDScreenPos::SetScaleFactory(float x, float y) {
  LUA_METHOD(SetScaleFactory, x, y);
  scaleFactory_ = {x, y};
}

// What an element of the screen follows

void UpdateHUDScreenPos::InitTrackCityBuilding(const Ref<Transform>& UIRoot,
                                               const Ref<Transform>& trans,
                                               const Ref<LBuilding>& building, Vec3 offsetPos) {
  LUA_METHOD(InitTrackCityBuilding, UIRoot, trans, building, offsetPos);
  trackCityBuilding_ = building;
  // Lets FindTarget accept the new building whatever its uid, and note that uid for later.
  isThere_ = true;
  Track(UIRoot, trans, offsetPos);
}

void UpdateHUDScreenPos::InitTrackMark(const Ref<Transform>& UIRoot, const Ref<Transform>& trans,
                                       const Ref<LMark>& mark, Vec3 offsetPos) {
  LUA_METHOD(InitTrackMark, UIRoot, trans, mark, offsetPos);
  trackMark_ = mark;
  markUid_ = mark ? mark->Uid : 0;
  Track(UIRoot, trans, offsetPos);
}

void UpdateHUDScreenPos::InitTrackOnlyRActor(const Ref<Transform>& UIRoot,
                                             const Ref<Transform>& trans,
                                             const Ref<OnlyRActor>& actor, Vec3 offsetPos) {
  LUA_METHOD(InitTrackOnlyRActor, UIRoot, trans, actor, offsetPos);
  onlyRActor_ = actor;
  lastHandBack_ = actor ? actor->DeadLine : 0;
  Track(UIRoot, trans, offsetPos);
}

void UpdateHUDScreenPos::InitTrackPos(const Ref<Transform>& UIRoot, const Ref<Transform>& trans,
                                      Vec3 worldPos) {
  LUA_METHOD(InitTrackPos, UIRoot, trans, worldPos);
  // Has to be set before Track, which places the element at once.
  trackWorldPos_ = worldPos;
  Track(UIRoot, trans, {});
}

void UpdateHUDScreenPos::Track(const Ref<Transform>& UIRoot, const Ref<Transform>& trans,
                               Vec3 offsetPos) {
  LUA_METHOD(Track, UIRoot, trans, offsetPos);
  offsetPos_ = offsetPos;
  safeArenaRect_ = UIRoot ? UIRoot->object()->get<SafeArea>() : none;
  viewTrans_ = trans;
  follow();
}

void UpdateHUDScreenPos::ClearData() {
  LUA_METHOD(ClearData);
  // The element and the last trackWorldPos_ stay, so a visible element then holds to that place as
  // if it were a fixed one.
  trackCityBuilding_ = none;
  trackMark_ = none;
  onlyRActor_ = none;
}

void UpdateHUDScreenPos::SetHUDVisible(bool visible) {
  LUA_METHOD(SetHUDVisible, visible);
  // Only starts or stops the following; the element itself is neither shown nor hidden here.
  bUpdate_ = visible;
}

void UpdateHUDScreenPos::SetLocalScale(float value) {
  LUA_METHOD(SetLocalScale, value);
  originScale = value;
}

// Placing the element on the screen

void UpdateHUDScreenPos::follow() {
  LUA_METHOD(follow);
  if (!bUpdate_ || !viewTrans_) return;
  Ref<engine::Camera> camera = BigWorldManager::Instance()->GetCurMainCamera();
  if (camera && FindTarget()) Place(camera);
}

// Takes over the place of the thing that the element follows. False while that thing is away; one
// that was freed never comes back.
bool UpdateHUDScreenPos::FindTarget() {
  LUA_METHOD(FindTarget);
  // The identity outlasts the building, so a freed one leads to false here and not on to the mark
  // or the place.
  if (trackCityBuilding_.identity()) {
    Ref<LBuilding> building = trackCityBuilding_;
    // A building that is there may get another uid. But one that was away and has another uid is
    // another building.
    isThere_ = building && building->IsEnable() && (isThere_ || building->uniqueId == buildingUid_);
    if (!isThere_) return false;
    // Noted in each frame in which the building is there. If uid 5 turns into 8 meanwhile, 8 is
    // noted; should the building go away and come back with 9, it isn't followed.
    buildingUid_ = building->uniqueId;
    trackWorldPos_ = building->GetDragCenterWorldPosition() + offsetPos_;
  } else if (trackMark_.identity()) {
    Ref<LMark> mark = trackMark_;
    if (!mark || mark->IsDestroyed() || mark->Uid != markUid_) return false;
    trackWorldPos_ = mark->GetCurPosition() + offsetPos_;
  } else if (onlyRActor_.identity()) {
    Ref<OnlyRActor> actor = onlyRActor_;
    if (!actor || actor->IsDestroyed() || actor->DeadLine != lastHandBack_) return false;
    trackWorldPos_ = actor->GetPosition() + offsetPos_;
  }
  // With no target set, trackWorldPos_ is the fixed place itself.
  return true;
}

void UpdateHUDScreenPos::Place(const Ref<engine::Camera>& camera) const {
  LUA_METHOD(Place, camera);
  const Transform& eye = *camera->transform();
  Vec3 way = normalized(trackWorldPos_ - eye.position());
  // Both angles are in degrees and zero at a right angle to the camera's axis. A direction 80
  // degrees from the right axis gives -10, and with the default factor of -1.2 that moves the
  // element 12 pixels further right.
  float aside = engine::angle(Vec3{way.x, way.y, 0}, eye.right()) - 90;
  float above = engine::angle(eye.up(), Vec3{0, way.y, way.z}) - 90;

  Vec3 seen = camera->worldToViewport(trackWorldPos_);
  Ref<SafeArea> safeArea = safeArenaRect_;
  Vec2 corner = safeArea ? Vec2{safeArea->LastSafeArea.x, safeArea->LastSafeArea.y} : Vec2();
  // The viewport's share becomes pixels, counted from the corner of the safe area: 0.5 of 1000
  // pixels, a shift of 12 and a corner at 40 give 500 + 12 - 40 = 472.
  float x =
      seen.x * static_cast<float>(GameSettings::GetScreenWidth()) + aside * fixOffsetX - corner.x;
  float y =
      seen.y * static_cast<float>(GameSettings::GetScreenHeight()) + above * fixOffsetY - corner.y;
  // The sum is in pixels until here; the factor turns it into units of the user interface.
  viewTrans_->setAnchoredPosition(scaled(Vec2{x, y}, scaleFactory_.value_or(SafeArea::Scale())));
  // With the default values, a thing 10 degrees above the middle has above = -10 and gets a scale
  // of 1 - 0.2 = 0.8, and one 10 degrees below it gets 1.2.
  SetOwnScale(*viewTrans_.lock(), Vec3::one * (originScale + above * scaleUIFix));
}

REGISTER_TYPE(UpdateHUDScreenPos);

}  // namespace client
