/*
 * Keeps one role in the scene: an empty object that is placed and turned, and under it a copy of
 * the model that LoadRes asks for. When the model arrives, __LoadRes copies it and Wear puts it on
 * through SetBody, which also finds the controller that plays its clips. Disable lets go of the
 * controller but keeps the model, so that the next LoadRes can wear it again without loading.
 * Destroy gives up both.
 */
#include "client/battle/soldiers/actors/role_actor.h"

#include "client/assets/asset_system.h"
#include "client/battle/armies/arm_manager.h"
#include "client/battle/soldiers/actors/soldier.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/lua/doubts.h"
#include "client/presentation/baked/bake_role_controller.h"
#include "engine/assets/template.h"
#include "engine/base/log.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Transform;
using engine::Vec3;

namespace {

// Has an object come from memory while other things are done. Thousands of roles lie
// too far apart to be found in the processor's caches.
template <class T>
void Fetch(const Ref<T>& object) {
  // Only the address is needed, and a prefetch of a bad address does no harm, so nobody checks
  // here whether the object still lives.
  auto* begin = reinterpret_cast<const char*>(object.evenIfGone());
  constexpr size_t line = 64;
  // One prefetch for each line of 64 bytes: an object of 200 bytes takes four, at 0, 64, 128 and
  // 192.
  for (size_t at = 0; at < sizeof(T); at += line) __builtin_prefetch(begin + at);
}

}  // namespace

RoleActor::RoleActor() : _currLayer(ArmManager::Instance()->defautArmLayer) {
  LUA_CONSTRUCTOR(RoleActor);
}

void RoleActor::Made() {
  LUA_METHOD(Made);
  OnlyRActor::Made();
  _Init();
}

void RoleActor::_Init() {
  LUA_METHOD(_Init);
  // The object exists before any model does, so the role can be placed and turned while its model
  // is still loading.
  target(engine::createObject("Role")->transform());
}

// The model of a role.

void RoleActor::LoadRes(bool force) {
  LUA_METHOD(LoadRes, force);
  if (ID() < 0) return;
  std::string path = SoldierManager::Instance()->GetSoldierPath(ID());
  if (path.empty()) {
    if (!lua::NameRead::isDoubted("GlobalConfig.GetRoleResPath"))
      engine::Log::errorOnce("role " + std::to_string(ID()) + " has no path to its model");
    return;
  }
  if (path == lastRoleSkin_ && model_) {
    // The model is still there but its controller was let go, as Disable does. Wearing it again
    // finds the controller and sets it up anew.
    if (roleTran_ && !roleController_) return Wear(roleTran_);
    // What falls through is a model that was worn once and has gone since. It is loaded again
    // although its path is the same.
    if (roleTran_ || !haveRoleObj_) return;  // the model is there, or on its way
  }
  // Stored before the load begins, since __LoadRes names this path if the model is missing, and a
  // second LoadRes compares with it.
  lastRoleSkin_ = path;
  model_.Load(path, this, &RoleActor::__LoadRes);
}

bool RoleActor::__LoadRes(const Ref<engine::Template>& source) {
  LUA_METHOD(__LoadRes, source);
  if (!source)
    Vorn::Res::AssetSystem::TellMissing(
        lastRoleSkin_, "role " + std::to_string(ID()) + " has no model at " + lastRoleSkin_);
  // The role may have ended while its model was loading. Then no copy is made, for nobody would be
  // left to destroy it.
  if (!source || IsDestroyed() || !target()) return false;
  if (roleTran_ && !holdTarget) engine::destroy(roleTran_->object());
  roleTran_ = engine::copy(source)->transform();
  Wear(roleTran_);
  return true;
}

void RoleActor::Wear(const Ref<Transform>& role) {
  LUA_METHOD(Wear, role);
  SetBody(role, true, false);
  if (IsEnable()) LoadEndPlayAnim();
  // The handler is taken out before it runs, so it serves one Wear. If the role is disabled by
  // then, the handler is dropped without a call.
  LoadedCallback loaded = std::exchange(onRoleLoaded_, none);
  __OnAfterInstance();
  if (IsEnable()) loaded(role);
}

void RoleActor::SetResLoadedHandler(const LoadedCallback& callBack) {
  LUA_METHOD(SetResLoadedHandler, callBack);
  onRoleLoaded_ = callBack;
  // A model that is already there is reported at once. The handler also stays stored for the next
  // Wear.
  if (roleTran_) callBack(roleTran_);
}

void RoleActor::__OnAfterInstance() { LUA_METHOD(__OnAfterInstance); }

Ref<BakeRoleController> RoleActor::SetBody(const Ref<Transform>& role, bool resetParent,
                                           bool resetRenderQueue) {
  LUA_METHOD(SetBody, role, resetParent, resetRenderQueue);
  if (resetParent) {
    role->setParent(target(), false);
    role->setLocalPosition({});
    role->setLocalRotation(engine::angleAxis(180, Vec3::up));  // models are made looking backwards
    role->setLocalScale(Vec3::one);
  }
  // The list is built anew from the whole role, since parts of an earlier model may still be in
  // it.
  children_.clear();
  for (const auto& part : target()->object()->allInChildren<Transform>(true)) {
    children_.emplace_back(part);
  }
  SetLayer(_currLayer);
  haveRoleObj_ = true;
  auto controller = role->object()->get<BakeRoleController>();
  if (!controller) return none;
  int queue = resetRenderQueue ? SoldierManager::Instance()->GetCurrSoldierRenderQueue(ID()) : -1;
  roleController_ = controller;
  controller->Init(ID(), queue);
  controller->InitRoleAnim(transAgent);
  // Scale, uid and layer may have been set before there was a controller, and SetUid and
  // SetLocalScale reach it only if it exists. So they are handed over here.
  controller->SetSoldierScale(GetLocalScale().x);
  controller->RoleAnimEffectUid(parentUid_);
  controller->SetLayer(_currLayer);
  return controller;
}

// Forgets the model without destroying it, unlike Destroy. The emptied path makes the next LoadRes
// load again.
void RoleActor::ClearRef() {
  LUA_METHOD(ClearRef);
  haveRoleObj_ = false;
  roleController_ = none;
  roleTran_ = none;
  lastRoleSkin_.clear();
  children_.clear();
}

// Where a role stands and looks.

void RoleActor::SetUid(int64_t uid) {
  LUA_METHOD(SetUid, uid);
  parentUid_ = uid;
  if (roleController_) roleController_->RoleAnimEffectUid(uid);
}

void RoleActor::UpdatePositionHeight(float h) {
  LUA_METHOD(UpdatePositionHeight, h);
  height_ = h;
}
void RoleActor::SetOffectPos(Vec3 offset) {
  LUA_METHOD(SetOffectPos, offset);
  // The height replaces the y of the offset, so UpdatePositionHeight has to come before this. With
  // a height of 2, the offset (1, 5, 3) becomes (1, 2, 3), and SetRootPos with (10, 0, 10) puts
  // the role at (11, 2, 13).
  posOffect = {offset.x, height_, offset.z};
}
void RoleActor::SetRootPos(Vec3 pos) {
  LUA_METHOD(SetRootPos, pos);
  SetPosition(pos + posOffect, false);
}
void RoleActor::UpdatePosition(const Ref<Transform>& trans, Vec3 pos) {
  LUA_METHOD(UpdatePosition, trans, pos);
  transAgent->position(pos);
}
void RoleActor::SetParent(const Ref<Transform>& parent) {
  LUA_METHOD(SetParent, parent);
  SetTargetRoot(parent);
}

void RoleActor::InitDir(Vec3 dir) {
  LUA_METHOD(InitDir, dir);
  // Stored here too because UpdateDir can be overridden: a FortSoldier does nothing in it, yet
  // GetDir still has to answer with this direction.
  armCurDir_ = dir;
  UpdateDir(dir);
}
void RoleActor::UpdateMoveDir(Vec3 dir) {
  LUA_METHOD(UpdateMoveDir, dir);
  armCurDir_ = dir;
  transAgent->forward(dir);
}
void RoleActor::UpdateDir(Vec3 dir) {
  LUA_METHOD(UpdateDir, dir);
  armCurDir_ = dir;
  transAgent->forward(dir);
}
Vec3 RoleActor::GetDir() const {
  LUA_METHOD(GetDir);
  return armCurDir_;
}

void RoleActor::SetLocalScale(Vec3 scale) {
  LUA_METHOD(SetLocalScale, scale);
  OnlyRActor::SetLocalScale(scale);
  // The controller takes a single number, so x stands for the whole scale.
  if (roleController_) roleController_->SetSoldierScale(scale.x);
}

void RoleActor::SetTargetLayour(int layer) {
  LUA_METHOD(SetTargetLayour, layer);
  if (IsResReady() && target()) GameUtility::SetAllLayer(target()->object(), layer);
}

// The end and the frames of a role.

void RoleActor::Disable() {
  LUA_METHOD(Disable);
  OnlyRActor::Disable();
  ++Life;
  parentUid_ = -1;
  lastPlayType_ = AnimType::None;
  LetGoOfController();
}

void RoleActor::LetGoOfController() {
  LUA_METHOD(LetGoOfController);
  // The member is emptied before the call, so whatever runs during Disable finds no controller
  // here, and a second call does nothing.
  if (auto controller = std::exchange(roleController_, none)) controller->Disable();
}

void RoleActor::Destroy() {
  LUA_METHOD(Destroy);
  OnlyRActor::Destroy();
  // The controller goes first, while the model to which it belongs still exists.
  LetGoOfController();
  haveRoleObj_ = false;
  lastRoleSkin_.clear();
  // With holdTarget the copy is left in the scene, and the role only forgets it.
  if (roleTran_ && !holdTarget) engine::destroy(roleTran_->object());
  roleTran_ = none;
  model_.Release();
}

void RoleActor::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  Fetch(transAgent);  // the role's place is fetched early, since the role moves later in the frame
  Fetch(target_);
  OnlyRActor::Tick(deltaTime);
  if (roleController_) roleController_->Tick(deltaTime);
}

void RoleActor::DeleteSoldier() {
  LUA_METHOD(DeleteSoldier);
  // Asks for the manager only if it is alive, so a role that ends after it doesn't bring it back.
  // A role that isn't a Soldier is left alone as well.
  auto soldiers = SoldierManager::InstanceIfAlive();
  Ref<Soldier> soldier(dynamic_cast<Soldier*>(this));
  if (soldiers && soldier) soldiers->DeleteSoldier(soldier);
}

LUA_DESCRIBE(RoleActor);

}  // namespace client
