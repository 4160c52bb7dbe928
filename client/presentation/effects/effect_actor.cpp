/*
 * Ties an effect's model to its player and trails. OnLoaded makes no copy itself but queues the
 * template at EffectMngr. OnInstance receives the copy, puts it under the manager's root, collects
 * the player, duration and trails, and brings them in line with the actor's state. From then on
 * Enable and Disable start and stop the player.
 */
#include "client/presentation/effects/effect_actor.h"

#include "client/core/logger.h"
#include "client/presentation/effects/effect_mngr.h"
#include "client/presentation/effects/telm_gfx_player.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/scene_object.h"

namespace client {

using TelmToolkit::TelmGFXPlayer;

void EffectActor::OnLoaded(Ref<engine::Entity> loaded) {
  LUA_METHOD(OnLoaded, loaded);
  EffectMngr::Instance()->PushInstQueue(Ref<ResActor>(this), refCast<engine::Template>(loaded));
}

void EffectActor::OnInstance(const Ref<engine::SceneObject>& inst) {
  LUA_METHOD(OnInstance, inst);
  ResActor::OnInstance(inst);
  rootTrans = inst->transform();
  rootTrans->setParent(EffectMngr::Instance()->GetRoot());
  gfxPlayer = inst->get<TelmGFXPlayer>();
  if (gfxPlayer) {
    gfxPlayer->Init();
  } else {
    Logger::LogError(inst->name() +
                     "没有挂 TelmGFXPlayer 脚本 (the effect's model needs a TelmGFXPlayer)");
  }
  // Has to follow the lookup of the player, without which the duration is 0.
  maxDuration = GetMaxDuration();
  trails_.clear();
  for (const auto& trail : inst->allInChildren<engine::TrailRenderer>(true))
    trails_.push_back(trail);
  SyncStartState();
}

// Enable and Disable may have been called before the copy existed, when PlayPS had no player to
// act on, so the present state is applied now.
void EffectActor::SyncStartState() {
  LUA_METHOD(SyncStartState);
  if (!IsEnable()) ResActor::Disable();  // the copy of a model given back meanwhile goes
  PlayPS(IsEnable());
}

void EffectActor::Enable() {
  LUA_METHOD(Enable);
  ResActor::Enable();
  for (const auto& trail : trails_) {
    if (trail) trail->clear();  // otherwise a trail would lead here from where the effect waited
  }
  PlayPS(true);
}
void EffectActor::Disable() {
  LUA_METHOD(Disable);
  waitsForStart = false;
  ResActor::Disable();
  PlayPS(false);
}

void EffectActor::ResetLook() {
  LUA_METHOD(ResetLook);
  // Brings the model back under the manager's root in case it was attached elsewhere since
  // OnInstance.
  if (Ref<engine::Transform> root = rootTrans) root->setParent(EffectMngr::Instance()->GetRoot());
  ResActor::ResetLook();
  if (gfxPlayer) gfxPlayer->ResetRunSpeed();
}

void EffectActor::PlayPS(bool isPlay) {
  LUA_METHOD(PlayPS, isPlay);
  if (isValid() && gfxPlayer) isPlay ? gfxPlayer->Play() : gfxPlayer->Stop();
}

float EffectActor::GetMaxDuration() const {
  LUA_METHOD(GetMaxDuration);
  return gfxPlayer ? gfxPlayer->maxDuration : 0;
}

}  // namespace client
