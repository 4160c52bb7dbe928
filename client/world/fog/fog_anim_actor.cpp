/*
 * Loads a prefab once, puts a copy of it into the scene and restarts the copy's particles for each
 * playing. Start begins the load, and OnLoaded takes the copy as the actor's target, then plays it
 * or hides it. AR is held from then until Destroy or a failed load, so that IsTimeOut can tell a
 * load under way from one that gave nothing.
 */
#include "client/world/fog/fog_anim_actor.h"

#include "client/assets/res_manager.h"
#include "client/core/game_define.h"
#include "engine/assets/template.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Layers;

FogAnimActor::FogAnimActor() { LUA_CONSTRUCTOR(FogAnimActor); }

void FogAnimActor::Start() {
  LUA_METHOD(Start);
  OnlyRActor::Start();
  if (PrefabPath.empty() || AR) return;
  // Hundreds of animations may begin together. In the queue for paced loads all else would wait
  // behind them.
  isMissing_ = false;
  AR = ResManager::Instance()->AsyncLoadAsset(PrefabPath, {this, &FogAnimActor::OnLoaded});
  // OnLoaded may run inside the call above, before AR is assigned, and then its own release finds
  // nothing. The flag carries the failure out to here.
  if (isMissing_) ReleaseAsset();  // the load failed at once
}

void FogAnimActor::OnLoaded(Ref<engine::Entity> asset) {
  LUA_METHOD(OnLoaded, asset);
  auto model = refCast<engine::Template>(asset);
  isMissing_ = IsDestroyed() || !model;
  if (isMissing_) return ReleaseAsset();
  Ref<engine::SceneObject> copy = engine::copy(model);
  target(copy->transform());
  transAgent->SyncTRS(target(), false);
  for (const auto& place : copy->allInChildren<engine::Transform>(true)) children_.push_back(place);
  for (const auto& one : copy->allInChildren<engine::Emitter>(true)) pss_.push_back(one);
  if (Ref<engine::Transform> parent = GetTargetRoot()) target()->setParent(parent);
  IsEnable() ? Play() : Disable();  // the animation may have been hidden while it was loading
}

void FogAnimActor::Play() {
  LUA_METHOD(Play);
  Enable();
  isRunning_ = true;
  lastDeltaTime_ = 0;
  for (const Weak<engine::Emitter>& one : pss_) {
    if (one) one->play(false);
  }
}

void FogAnimActor::Enable() {
  LUA_METHOD(Enable);
  OnlyRActor::Enable();
  SetLayer(Layers::number(GameDefine::ACTOR_LAYER));
}

void FogAnimActor::Disable() {
  LUA_METHOD(Disable);
  isRunning_ = false;
  SetLayer(Layers::number(GameDefine::INVISIBLE_LAYER));
  OnlyRActor::Disable();
}

bool FogAnimActor::IsTimeOut(float deltaTime) {
  LUA_METHOD(IsTimeOut, deltaTime);
  // Waiting for the model doesn't use up the time. While AR is held the model may still come, so
  // the answer is false; without AR nothing will come.
  if (!IsResReady()) return !AR;
  if (!isRunning_) return true;
  lastDeltaTime_ += deltaTime;
  // With a Delay of 1.5 and steps of 0.5 the third call answers true.
  return Delay <= lastDeltaTime_;
}

void FogAnimActor::Destroy() {
  LUA_METHOD(Destroy);
  ReleaseAsset();
  isRunning_ = false;
  pss_.clear();
  OnlyRActor::Destroy();  // destroys the animation's model, too
}

void FogAnimActor::ReleaseAsset() {
  LUA_METHOD(ReleaseAsset);
  if (auto asset = std::exchange(AR, none)) asset->Release();
}

}  // namespace client
