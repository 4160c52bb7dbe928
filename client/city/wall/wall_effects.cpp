#include "client/city/wall/wall_actor.h"
#include "client/presentation/effects/effect_mngr.h"
#include "client/presentation/effects/telm_gfx_player.h"
#include "client/scene/camera_manager.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/scene.h"

// Effects that the rules play at a place of the wall. One that was stopped waits there to be played again.

namespace client {

using engine::SceneObject;
using engine::Transform;
using engine::Vec3;
using TelmToolkit::TelmGFXPlayer;

namespace {

std::string keyOf(const std::string& rootName, const char* otherwise,
                  const std::string& effectPath) {
  return (rootName.empty() ? otherwise : rootName) + effectPath;
}

void play(const SceneObject& holder) {
  auto player = holder.inChildren<TelmGFXPlayer>(true);
  if (player && holder.active()) player->Play(EffectMngr::Instance()->TelmEffectQuality(), false);
}

}  // namespace

void WallActor::PlayEffectAtWall(const std::string& effectPath, Vec3 scale, Vec3 offset,
                                 const std::string& rootName) {
  LUA_METHOD(PlayEffectAtWall, effectPath, scale, offset, rootName);
  PlayEffectAtRoot(EffectRoot(rootName, "cityWall_levelup"), keyOf(rootName, "wall", effectPath),
                   effectPath, scale, offset);
}
void WallActor::StopPlayWallEffect(const std::string& effectPath, const std::string& rootName) {
  LUA_METHOD(StopPlayWallEffect, effectPath, rootName);
  StopPlayingEffect(keyOf(rootName, "wall", effectPath));
}

void WallActor::PlayEffectAtTurret(const std::string& effectPath, Vec3 scale, Vec3 offset,
                                   const std::string& rootName) {
  LUA_METHOD(PlayEffectAtTurret, effectPath, scale, offset, rootName);
  PlayEffectAtRoot(EffectRoot(rootName, "turret_levelup"), keyOf(rootName, "turret", effectPath),
                   effectPath, scale, offset);
}
void WallActor::StopPlayTurretEffect(const std::string& effectPath, const std::string& rootName) {
  LUA_METHOD(StopPlayTurretEffect, effectPath, rootName);
  StopPlayingEffect(keyOf(rootName, "turret", effectPath));
}

// Only the player's own wall has a place for those without a name.
Ref<Transform> WallActor::EffectRoot(const std::string& rootName,
                                     const std::string& otherwise) const {
  LUA_METHOD(EffectRoot, rootName, otherwise);
  Ref<Transform> model = model_ ? model_->copy : none;
  if (!model || (rootName.empty() && !bSelfPlayerCity)) return none;
  return model->find(rootName.empty() ? otherwise : rootName);
}

void WallActor::PlayEffectAtRoot(const Ref<Transform>& root, const std::string& key,
                                 const std::string& effectPath, Vec3 scale, Vec3 offset) {
  LUA_METHOD(PlayEffectAtRoot, root, key, effectPath, scale, offset);
  if (!root) return;
  Effect& effect = effects_[key];
  if (Ref<SceneObject> holder = effect.holder) {
    holder->setActive(true);
    play(*holder);
    return;
  }
  effect.holder = engine::createObject(effectPath, root->object());
  effect.piece = New<WallPiece>(effectPath);
  auto arrived = [=, this](const Ref<engine::Template>& source) {
    EffectArrived(key, source, scale, offset);
  };
  Ref(effect.piece)->Load({this, arrived});
}

void WallActor::EffectArrived(const std::string& key, const Ref<engine::Template>& source,
                              Vec3 scale, Vec3 offset) {
  LUA_METHOD(EffectArrived, key, source, scale, offset);
  Effect effect = effects_[key];
  Ref<SceneObject> holder = effect.holder;
  if (!source || !holder) {  // the next call tries again
    effects_.erase(key);
    effect.piece->Destroy();
    engine::destroy(holder);
    return;
  }
  Ref<Transform> copy = effect.piece->Stand(source, holder->transform(), offset);
  copy->setLocalScale(scale);
  if (auto player = copy->object()->inChildren<TelmGFXPlayer>(true)) player->Init();
  play(*holder);
  for (const auto& renderer : holder->allInChildren<engine::Renderer>(true)) {
    if (renderer->sharedMaterial()) CameraManager::Instance()->ChangeStaticShadowPass(renderer);
  }
}

void WallActor::StopPlayingEffect(const std::string& key) {
  LUA_METHOD(StopPlayingEffect, key);
  auto effect = effects_.find(key);
  Ref<SceneObject> holder = effect == effects_.end() ? none : effect->second.holder;
  if (!holder) return;
  if (auto player = holder->inChildren<TelmGFXPlayer>(true)) player->Stop();
  holder->setActive(false);
}

void WallActor::DropEffects() {
  LUA_METHOD(DropEffects);
  for (const auto& [key, effect] : std::exchange(effects_, {})) {
    if (effect.piece) effect.piece->Destroy();
    engine::destroy(effect.holder.lock());
  }
}

}  // namespace client
