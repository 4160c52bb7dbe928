#include "client/world/map/trees/map_anim_tree_actor.h"

#include "client/core/held_news.h"
#include "client/core/lua_event_manager.h"
#include "client/core/pools/life_of.h"
#include "client/presentation/baked/bake_role_controller.h"
#include "client/world/map/data/map_config_manager.h"
#include "engine/base/log.h"
#include "engine/scene/scene_object.h"

namespace client {

using engine::Vec3;

namespace {

constexpr int animalRole = -101;  // role of animals, which has no effects

}  // namespace

MapAnimTreeActor::MapAnimTreeActor() { LUA_CONSTRUCTOR(MapAnimTreeActor); }

void MapAnimTreeActor::PlayIdle() {
  LUA_METHOD(PlayIdle);
  Play(AnimType::Idle);
}
void MapAnimTreeActor::PlayWalk() {
  LUA_METHOD(PlayWalk);
  Play(AnimType::Run);
}
void MapAnimTreeActor::Play(AnimType anim) {
  LUA_METHOD(Play, anim);
  anim_ = anim;
  if (role_ && anim != AnimType::None) role_->PlayAnim(anim, 0, AnimLayer::Layer0, true);
}

// Turns the animal to where it walks. The models look backwards.
void MapAnimTreeActor::SetDir(Vec3 dir) {
  LUA_METHOD(SetDir, dir);
  if (root_ && dir != Vec3()) root_->setRotation(engine::lookRotation(dir * -1));
}

// Kept shadows show only what stands still, so an animal changes nothing.
void MapAnimTreeActor::MoveShadow() { LUA_METHOD(MoveShadow); }

void MapAnimTreeActor::SetSpwanPosition(Vec3 pos) {
  LUA_METHOD(SetSpwanPosition, pos);
  spwanPos_ = pos;
}
Vec3 MapAnimTreeActor::GetSpwanPosition() const {
  LUA_METHOD(GetSpwanPosition);
  return spwanPos_;
}
float MapAnimTreeActor::GetMoveRadius() const {
  LUA_METHOD(GetMoveRadius);
  return radius_;
}

void MapAnimTreeActor::Start() {
  LUA_METHOD(Start);
  MapTreeActor::Start();
  hash_ = root_->object()->id();
  Ref<MapActor> kinds = MapConfigManager::Instance()->GetMapActor();
  radius_ = kinds ? kinds->AnimMoveRadius : 0;
  TakeRole();  // the model may stand since an earlier life
}

void MapAnimTreeActor::Enable() {
  LUA_METHOD(Enable);
  MapTreeActor::Enable();
  if (root_) root_->setLocalRotation(engine::Quat::identity);
}

void MapAnimTreeActor::OnResLoaded() {
  LUA_METHOD(OnResLoaded);
  if (IsEnable()) TakeRole();
  MapTreeActor::OnResLoaded();
}

void MapAnimTreeActor::TakeRole() {
  LUA_METHOD(TakeRole);
  target(root_);
  role_ = root_->object()->inChildren<BakeRoleController>(true);
  if (!role_) return;
  role_->Init(animalRole, 0);
  role_->InitRoleAnim(transAgent);
  Play(anim_);
}

void MapAnimTreeActor::LodUpdateVisible(bool isVisible) {
  LUA_METHOD(LodUpdateVisible, isVisible);
  MapTreeActor::LodUpdateVisible(isVisible);
  if (isVisible_) {
    // An animal that goes within the same turn never came: the rules would place the idle actor.
    HeldNews::Tell(InThisLife(this, [this] {
      LuaEventManager::Instance()->SendSpecialEventToLua(LuaEventKey::SpwanAnimActorAi,
                                                         {hash_, Ref(this), radius_, spwanPos_});
    }));
  } else {
    TellRules(LuaEventKey::DeleteAnimActorAi, {hash_});
  }
}

// The rules hear last that the animal goes: by then it may begin another life.
void MapAnimTreeActor::Disable() {
  LUA_METHOD(Disable);
  if (!IsEnable()) return;
  anim_ = AnimType::None;
  if (role_) role_->Disable();
  role_ = none;
  MapTreeActor::Disable();
  TellRules(LuaEventKey::DeleteAnimActorAi, {hash_});
}

void MapAnimTreeActor::Destroy() {
  LUA_METHOD(Destroy);
  if (IsEnable()) engine::guarded("MapAnimTreeActor", [&] { Disable(); });
  target(none);  // the root goes back to its stock
  hash_ = -1;
  MapTreeActor::Destroy();
}

}  // namespace client
