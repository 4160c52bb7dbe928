#include "client/city/wall/wall_actor.h"
#include "client/scene/camera_manager.h"
#include "client/ui/panels/ui_helper.h"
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
  if (rootName.empty() && !bSelfPlayerCity) return;
  PlayEffectAtRoot(rootName.empty() ? "cityWall_levelup" : rootName,
                   KeyOf(rootName, "wall", effectPath), effectPath, scale, offset);
}
void WallActor::StopPlayWallEffect(const std::string& effectPath, const std::string& rootName) {
  LUA_METHOD(StopPlayWallEffect, effectPath, rootName);
  StopPlayingEffect(KeyOf(rootName, "wall", effectPath));
}

void WallActor::PlayEffectAtTurret(const std::string& effectPath, Vec3 scale, Vec3 offset,
                                   const std::string& rootName) {
  LUA_METHOD(PlayEffectAtTurret, effectPath, scale, offset, rootName);
  if (rootName.empty() && !bSelfPlayerCity) return;
  PlayEffectAtRoot(rootName.empty() ? "turret_levelup" : rootName,
                   KeyOf(rootName, "turret", effectPath), effectPath, scale, offset);
}
void WallActor::StopPlayTurretEffect(const std::string& effectPath, const std::string& rootName) {
  LUA_METHOD(StopPlayTurretEffect, effectPath, rootName);
  StopPlayingEffect(KeyOf(rootName, "turret", effectPath));
}

void WallActor::PlayEffectAtRoot(const std::string& rootName, const std::string& key,
                                 const std::string& effectPath, Vec3 scale, Vec3 offset) {
  LUA_METHOD(PlayEffectAtRoot, rootName, key, effectPath, scale, offset);
  Ref<Transform> model = model_ ? model_->copy : none;
  if (!model) {
    auto play = [=, this] { PlayEffectAtRoot(rootName, key, effectPath, scale, offset); };
    return earlyEffects_.Add(key, {this, play});
  }
  Ref<Transform> root = model->find(rootName);  // may be a path
  if (!root) root = UIHelper::FindChild(rootName, model);
  if (!root) return;
  HungAssets::Shape shape{offset, scale};
  if (Ref<SceneObject> holder = effects_->ShowAgain(key, shape)) {
    return HungAssets::PlayEffect(holder);
  }
  auto shown = [](const Ref<SceneObject>& effect) {
    HungAssets::BeginEffect(effect);
    for (const auto& renderer : effect->allInChildren<engine::Renderer>(true)) {
      if (renderer->sharedMaterial()) CameraManager::Instance()->ChangeStaticShadowPass(renderer);
    }
  };
  effects_->Hang(key, effectPath, root, shape, {this, shown});
}

void WallActor::StopPlayingEffect(const std::string& key) {
  LUA_METHOD(StopPlayingEffect, key);
  earlyEffects_.Forget(key);
  effects_->StopEffect(key);
}

}  // namespace client
