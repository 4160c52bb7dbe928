/*
 * Places a display element over its target by projecting the target's world position to the screen
 * and converting that into the panels' design units. InitTrackPos stores the target and tries a
 * first placement, and the Follow pass repeats it. Nothing moves until SetHUDVisible has switched
 * bUpdate on, and the scale factors, which start at 0, must be set for positions to spread over
 * the screen.
 */
#include "client/shooter/show/update_item_pos.h"

#include "client/shell/game_settings.h"
#include "client/shooter/characters/character_manager.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/script/map_event_show.h"
#include "engine/base/record.h"

namespace client::Vorn::ShootingGame {

using engine::Vec2;
using engine::Vec3;

UpdateItemPos::UpdateItemPos() {
  LUA_CONSTRUCTOR(UpdateItemPos);
  join(engine::Pass::Follow);
}

void UpdateItemPos::InitTrackPos(const Ref<engine::Transform>& UIRoot,
                                 const Ref<engine::Camera>& UICamera, int HubType,
                                 const Ref<engine::Transform>& trans, int id, Vec3 offset,
                                 Vec2 uiOffset) {
  LUA_METHOD(InitTrackPos, UIRoot, UICamera, HubType, trans, id, offset, uiOffset);
  uiRoot = UIRoot;
  uiCamera = UICamera;
  hubType = HubType;
  safeArenaRect = UIRoot ? UIRoot->object()->get<SafeArea>() : none;
  targetId = id;
  viewTrans = trans;
  widthHalf = trans ? trans->rect().width / 2 : 0;
  SetOffset(offset, uiOffset);
  // Places the element at once rather than in the next pass, provided that it is already visible.
  follow();
}
void UpdateItemPos::SetOffset(Vec3 offset, Vec2 uiOffset) {
  LUA_METHOD(SetOffset, offset, uiOffset);
  offsetPos = offset;
  this->uiOffset = uiOffset;
}
void UpdateItemPos::SetScaleFactory(float x, float y) {
  LUA_METHOD(SetScaleFactory, x, y);
  scale_factory_x = x;
  scale_factory_y = y;
}
void UpdateItemPos::SetHUDVisible(bool visible) {
  LUA_METHOD(SetHUDVisible, visible);
  bUpdate = visible;
}

void UpdateItemPos::follow() {
  LUA_METHOD(follow);
  auto level = ShootGameManager::InstanceIfAlive();
  if (!bUpdate || !viewTrans || !level) return;
  Vec3 place;
  if (hubType == 7) {
    Ref<ChaState> character = CharacterManager::Instance()->GetChaStateById(targetId);
    if (!character || character->IsDead) {
      // Cleared first, so HpRecover is called once per death; SetHUDVisible(true) starts the
      // tracking again.
      bUpdate = false;
      return MapEventShow::HpRecover(targetId);
    }
    place = PlaceOf(character);
  } else if (hubType == 8 || hubType == 11) {
    place = level->GetWorldPosByChaID(targetId);
  } else {
    place = level->GetWorldPosById(targetId);
  }
  if (place == Vec3()) place = lastPos;  // the target has gone: the element stays where it was
  lastPos = place;
  trackWorldPos = place + offsetPos;
  auto camera = level->GetShootMainCamera();
  if (!camera) return;
  Vec3 view = camera->worldToViewport(trackWorldPos);
  // With a design width of 1920, -10 becomes -19200, far enough left that the inward shift of 840
  // can't bring it back.
  if (view.z < 0) view.x = -10;  // what lies behind the camera is beside the screen
  Vec2 corner = safeArenaRect ? Vec2{safeArenaRect->LastSafeArea.x * scale_factory_x,
                                     safeArenaRect->LastSafeArea.y * scale_factory_y}
                              : Vec2();
  Vec2 screen =
      scaled(GameSettings::ScreenSize(), {scale_factory_x * view.x, scale_factory_y * view.y});
  // Zero in the middle and largest at the edges: with fixOffsetX at 80, view.x 0 gives +40 and
  // view.x 1 gives -40.
  Vec2 inwards{(0.5f - view.x) * fixOffsetX, (0.5f - view.y) * fixOffsetY};
  viewTrans->setAnchoredPosition(screen + inwards - corner + uiOffset);
}

REGISTER_TYPE(UpdateItemPos);

}  // namespace client::Vorn::ShootingGame
