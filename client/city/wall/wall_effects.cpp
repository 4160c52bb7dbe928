#include "client/city/wall/wall_actor.h"
#include "client/scene/camera_manager.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/scene.h"

// Effects that the rules play at a place of the wall. One that was stopped waits there to be played again.

namespace client {

using engine::SceneObject;
using engine::Transform;
using engine::Vec3;

namespace {

std::string KeyOf(const std::string& rootName, const char* otherwise,
                  const std::string& effectPath) {
  return (rootName.empty() ? otherwise : rootName) + effectPath;
}

}  // namespace

void WallActor::PlayEffectAtWall(const std::string& effectPath, Vec3 scale, Vec3 offset,
                                 const std::string& rootName) {
  LUA_METHOD(PlayEffectAtWall, effectPath, scale, offset, rootName);
  PlayEffectAtRoot(EffectRoot(rootName, "cityWall_levelup"), KeyOf(rootName, "wall", effectPath),
                   effectPath, scale, offset);
}
void WallActor::StopPlayWallEffect(const std::string& effectPath, const std::string& rootName) {
  LUA_METHOD(StopPlayWallEffect, effectPath, rootName);
  effects_->StopEffect(KeyOf(rootName, "wall", effectPath));
}

void WallActor::PlayEffectAtTurret(const std::string& effectPath, Vec3 scale, Vec3 offset,
                                   const std::string& rootName) {
  LUA_METHOD(PlayEffectAtTurret, effectPath, scale, offset, rootName);
  PlayEffectAtRoot(EffectRoot(rootName, "turret_levelup"), KeyOf(rootName, "turret", effectPath),
                   effectPath, scale, offset);
}
void WallActor::StopPlayTurretEffect(const std::string& effectPath, const std::string& rootName) {
  LUA_METHOD(StopPlayTurretEffect, effectPath, rootName);
  effects_->StopEffect(KeyOf(rootName, "turret", effectPath));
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
  if (Ref<SceneObject> holder = effects_->ShowAgain(key)) return HungAssets::PlayEffect(holder);
  auto shown = [=](const Ref<SceneObject>& effect) {
    HungAssets::BeginEffect(effect, offset, scale);
    for (const auto& renderer : effect->allInChildren<engine::Renderer>(true)) {
      if (renderer->sharedMaterial()) CameraManager::Instance()->ChangeStaticShadowPass(renderer);
    }
  };
  effects_->Hang(key, effectPath, root, {this, shown});
}

}  // namespace client
