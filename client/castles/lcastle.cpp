/*
 * Turns the rules' calls on a castle into messages for its view, and answers where the castle
 * stands and whether camera or fog covers it. The view is reached through Tell, with values whose
 * order depends on the message. Place questions rest on SetCurPosition, which also decides whether
 * the place counts from the parent, and on a stored rectangle that it clears. Disable brings the
 * object back to a state from which another castle can start, while Destroy ends it.
 */
#include "client/castles/lcastle.h"

#include "client/castles/castle_kinds.h"
#include "client/castles/castle_manager.h"
#include "client/castles/city_worker_manager.h"
#include "client/city/layout/city_building_builder.h"
#include "client/core/slips.h"
#include "client/scene/camera_manager.h"
#include "client/ui/panels/ui_helper.h"
#include "client/world/fog/bigworld_fog_manager.h"

namespace client {

using engine::Quat;
using engine::Rect;
using engine::Vec2;
using engine::Vec3;
using Msg = GameDefine::MapMsg;

namespace {

// Only warns; the caller still sends its message with the scale of 0.
void CheckScale(const std::string& model, float scale) {
  if (scale == 0) TellDoubt("Nobody can see " + model + ", since its scale is 0");
}

}  // namespace

LCastle::LCastle() { LUA_CONSTRUCTOR(LCastle); }
LCastle::LCastle(int id) : LActor(id) { LUA_CONSTRUCTOR_N(2, LCastle, id); }

void LCastle::Tell(Msg message, const Args& values) {
  LUA_METHOD(Tell, message, values);
  SendMessage(static_cast<int>(message), values);
}

// The state changes before anybody is told, so a listener that asks isShowing gets the new answer.
// A repeated call with the same value sends nothing.
void LCastle::SetCastleVisible(bool visible) {
  LUA_METHOD(SetCastleVisible, visible);
  if (visible == isShowing_) return;
  isShowing_ = visible;
  Tell(Msg::VISIBLE_CASTLE, {visible});
  if (cityBuilder_) cityBuilder_->NotifyCastleVisible(visible);
}

void LCastle::SetCityBuildingVisible(bool visible) {
  LUA_METHOD(SetCityBuildingVisible, visible);
  Tell(Msg::CITYBUILDVISIBLE, {visible});
}

// An empty path changes nothing, not even the stored scale. The scale is stored before the message
// is built, since ReplaceModelScale reads it. Without a colour the model is white, and a hidden
// model is sent with scale 0.
void LCastle::SetReplaceModelVisible(const std::string& path, const std::string& colorStr,
                                     bool visible, float modelScale, float rotateY) {
  LUA_METHOD(SetReplaceModelVisible, path, colorStr, visible, modelScale, rotateY);
  if (path.empty()) return;
  if (visible) CheckScale(path, modelScale);
  replaceModelScale_ = modelScale;
  bool isPlain = colorStr.empty();
  engine::Color color = isPlain ? engine::Color::white : UIHelper::HexToColor(colorStr);
  Tell(Msg::SHOWREPLACEMODEL,
       {path, color, visible, visible ? ReplaceModelScale() : 0.0f, rotateY});
}

// With an own scale of 2 and a camera factor of 1.5 the model gets 3.
float LCastle::ReplaceModelScale() const {
  LUA_METHOD(ReplaceModelScale);
  return replaceModelScale_ * CastleManager::Instance()->GetCurCastleReplaceScale(CastleType);
}

// The factor is multiplied with the stored scale but not stored itself, so calls don't build up:
// with an own scale of 2, factors of 1.5 and then 1 send 3 and then 2. Nothing is sent while
// bShowReplaceModel is false.
void LCastle::SetReplaceModelScale(float scale) {
  LUA_METHOD(SetReplaceModelScale, scale);
  if (bShowReplaceModel) Tell(Msg::REPLACEMODELSCALE, {replaceModelScale_ * scale});
}

void LCastle::ScaleReplaceCastleByUid() {
  LUA_METHOD(ScaleReplaceCastleByUid);
  if (!isShowing_) return;
  SetReplaceModelScale(CastleManager::Instance()->GetCurCastleReplaceScale(CastleType));
}

void LCastle::SetReplaceModelFilterEffect(bool show, engine::Color color) {
  LUA_METHOD(SetReplaceModelFilterEffect, show, color);
  Tell(Msg::CITY_FILTER_EFFECT_SHOW, {show, color});
}

void LCastle::PlayCastleEffect(const std::string& effectPath, float scale) {
  LUA_METHOD(PlayCastleEffect, effectPath, scale);
  PlayCastleEffect(effectPath, scale, Vec3(), Quat::identity);
}
void LCastle::PlayCastleEffect(const std::string& effectPath, float scale, Vec3 position,
                               Quat rotation) {
  LUA_METHOD_N(2, PlayCastleEffect, effectPath, scale, position, rotation);
  CheckScale(effectPath, scale);
  Tell(Msg::CONTROLCASTLEEFFECT, {true, effectPath, scale, position, rotation});
}
// Shares its message with PlayCastleEffect. The first value tells start from stop, and a stop
// carries only the path after it, so a receiver must check that value before it reads a scale or
// place.
void LCastle::StopCastleEffect(const std::string& effectPath) {
  LUA_METHOD(StopCastleEffect, effectPath);
  Tell(Msg::CONTROLCASTLEEFFECT, {false, effectPath});
}

void LCastle::PlaySkillEffect(bool visible, const std::string& effectPath, ParticleSkillType type) {
  LUA_METHOD(PlaySkillEffect, visible, effectPath, type);
  Tell(Msg::PLAYSKILLEFFECT, {visible, effectPath, type});
}

// Also shows a castle that was hidden, before the effect is asked for. TransferEndCastle takes
// back the flag and the effect, but leaves the castle visible.
void LCastle::TransferCastle(const std::string& effectPath) {
  LUA_METHOD(TransferCastle, effectPath);
  bTransfer(true);
  SetCastleVisible(true);
  PlaySkillEffect(true, effectPath, ParticleSkillType::Enter);
}
void LCastle::TransferEndCastle(const std::string& effectPath) {
  LUA_METHOD(TransferEndCastle, effectPath);
  bTransfer(false);
  PlaySkillEffect(false, effectPath, ParticleSkillType::Enter);
}

bool LCastle::bTransfer() const { LUA_GET(bTransfer, leaves_); }
void LCastle::bTransfer(bool leaves) {
  LUA_SET(bTransfer, leaves);
  leaves_ = leaves;
  CastleManager::Instance()->LookAtPlaces();
}

void LCastle::SetRealShadowEnable(bool enable) { LUA_METHOD(SetRealShadowEnable, enable); }

// The second coordinate of the flat position becomes z. The height is 0, and the place counts in
// the world, not from a parent.
void LCastle::ChangeCastlePos(Vec2 newPos) {
  LUA_METHOD(ChangeCastlePos, newPos);
  SetCurPosition({newPos.x, 0, newPos.y}, false);
}

void LCastle::SetCurPosition(Vec3 pos, bool isLogic) {
  LUA_METHOD(SetCurPosition, pos, isLogic);
  // The stored rectangle belongs to the old place. It must go before LookAtPlaces runs, or a
  // question about the view could be answered with it.
  castleRect_.reset();
  isBelowParent_ = isLogic;
  LActor::SetCurPosition(pos, isLogic);
  // While the player carries the castle, its moves don't set off this look at the places.
  if (!isPlacing_) CastleManager::Instance()->LookAtPlaces();
}

// A place below a parent is converted at each call, so it follows a parent that moves. Without a
// root or parent the position is taken as it is.
Vec3 LCastle::WorldPlace() const {
  LUA_METHOD(WorldPlace);
  Ref<engine::Transform> parent = isBelowParent_ && rootTrans ? rootTrans->parent() : none;
  return parent ? parent->toWorld(GetCurPosition()) : GetCurPosition();
}

// The rectangle around the castle's square, however that is turned. An object of the rules may
// carry the castle along, and then it is worked out anew.
Rect LCastle::GetCastleRect() {
  LUA_METHOD(GetCastleRect);
  // A stored rectangle serves until SetCurPosition or Disable clears it, but below a parent it is
  // never reused.
  if (castleRect_ && !isBelowParent_) return *castleRect_;
  float half = CastleManager::Instance()->GetCastleViewHalfSize(CastleType);
  Quat turn = rootTrans ? rootTrans->rotation() : Quat::identity;
  Vec3 place = WorldPlace(), ahead = turn * Vec3::forward;
  // Half the side of the upright rectangle around a square turned about the vertical. With a half
  // size of 10, an unturned castle reaches 10; turned by 45 degrees, both parts of the direction
  // are about 0.707 and it reaches about 14.1. At x 100 and z 50 the unturned rectangle starts at
  // 90 and 40 and is 20 wide.
  float reach = half * (std::abs(ahead.x) + std::abs(ahead.z));
  castleRect_ = Rect{place.x - reach, place.z - reach, 2 * reach, 2 * reach};
  return *castleRect_;
}

// All that this function calls is inlined, since every castle is asked as soon as the camera moves.
[[gnu::flatten]] bool LCastle::IsCastleInViewPort() {
  LUA_METHOD(IsCastleInViewPort);
  return CameraManager::Instance()->IsRectInViewRect(GetCastleRect());
}

// Kinds that show through fog are sorted out first, which spares them the lookup at their place.
bool LCastle::IsInFog() const {
  LUA_METHOD(IsInFog);
  if (CastleKinds::ShowsThroughFog(CastleType)) return false;
  return BigworldFogManager::Instance()->CheckOccOquareFogAtWorldVec3Pos(WorldPlace());
}

bool LCastle::IsCastleCenterInViewPort() {
  LUA_METHOD(IsCastleCenterInViewPort);
  constexpr Vec2 border{10, 10};  // room around the view, both sides together
  ViewPort view = CameraManager::Instance()->GetCurViewPort();
  view.Size -= border;
  return view.Contain(GetCastleRect().center());
}

void LCastle::SetMainBuildingCollider(bool enable) {
  LUA_METHOD(SetMainBuildingCollider, enable);
  Tell(Msg::ENABLE_CASTLE_COLLIDER, {enable});
}

// The size is a factor on cityBoxCollider, which stays as it is: 1.5 and a size of 4 send 6,
// however often this is called.
void LCastle::SetCastleBoxColliderSize(float size) {
  LUA_METHOD(SetCastleBoxColliderSize, size);
  Tell(Msg::SETBOXCOLLISIONSIZE, {cityBoxCollider * size});
}

void LCastle::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  LActor::Tick(deltaTime);
  // Whoever hears of the city may take the castle away.
  if (Ref<CityBuildingBuilder> city = cityBuilder_) city->Tick(deltaTime);
}

// Forgets everything of the castle, since the next one may be made from this object.
void LCastle::Disable() {
  LUA_METHOD(Disable);
  LActor::Disable();
  isPlacing_ = bPlacingVaild = leaves_ = bShowReplaceModel = isBelowParent_ = false;
  // Set directly instead of through SetCastleVisible, so the view gets no message that the castle
  // shows.
  isShowing_ = castleCirclePlaceArena = true;
  collisionSize = 0;
  castleRect_.reset();
  ResetState();
  canDragTroops_ = dragsTroops_ = false;
  // The field is emptied before the city ends, so whoever asks this castle for its city meanwhile
  // finds none. The city learns that it is deleted before it is torn down.
  if (auto city = std::exchange(cityBuilder_, none)) {
    city->SetCityDeletedFlag();
    city->Destory();
  }
  if (auto workers = std::exchange(cityWorkerMgr_, none)) workers->Disable();
  cityRoot_ = none;
}

void LCastle::Destroy() {
  LUA_METHOD(Destroy);
  // After Disable the field is already empty, so a city isn't ended twice. One that is still there
  // goes before the base class ends the actor.
  if (auto city = std::exchange(cityBuilder_, none)) city->Destory();
  LActor::Destroy();
}

}  // namespace client
