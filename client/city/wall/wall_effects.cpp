/*
 * Plays effects below named places of the wall's model and stops them by a key made of a place
 * name and the effect's path. A request that comes before the model stands is stored in
 * earlyEffects_, and PlayEarlyEffects runs it again once the model has arrived. When one wall
 * replaces another, TakeEffects swaps in the effects of the former wall, hangs them below the new
 * model and then goes through the requests that were still stored there.
 */
#include "client/city/wall/wall_actor.h"
#include "client/scene/camera_manager.h"
#include "client/ui/panels/ui_helper.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/scene.h"

// Effects that the rules play at a place of the wall. One that was stopped waits there to be
// played again.

namespace client {

using engine::SceneObject;
using engine::Transform;
using engine::Vec3;

void WallActor::PlayEffectAtWall(const std::string& effectPath, Vec3 scale, Vec3 offset,
                                 const std::string& rootName) {
  LUA_METHOD(PlayEffectAtWall, effectPath, scale, offset, rootName);
  if (!rootName.empty()) return PlayEffectAtRoot(rootName, rootName, effectPath, scale, offset);
  // Without a root name the key begins with "wall", not with "cityWall_levelup", so
  // StopPlayWallEffect can build the same key from its own arguments: the path "fx/a" gives
  // "wallfx/a" in both.
  if (bSelfPlayerCity) PlayEffectAtRoot("cityWall_levelup", "wall", effectPath, scale, offset);
}
void WallActor::StopPlayWallEffect(const std::string& effectPath, const std::string& rootName) {
  LUA_METHOD(StopPlayWallEffect, effectPath, rootName);
  StopPlayingEffect((rootName.empty() ? "wall" : rootName) + effectPath);
}

void WallActor::PlayEffectAtTurret(const std::string& effectPath, Vec3 scale, Vec3 offset,
                                   const std::string& rootName) {
  LUA_METHOD(PlayEffectAtTurret, effectPath, scale, offset, rootName);
  if (!rootName.empty()) return PlayEffectAtRoot(rootName, rootName, effectPath, scale, offset);
  if (bSelfPlayerCity) PlayEffectAtRoot("turret_levelup", "turret", effectPath, scale, offset);
}
void WallActor::StopPlayTurretEffect(const std::string& effectPath, const std::string& rootName) {
  LUA_METHOD(StopPlayTurretEffect, effectPath, rootName);
  StopPlayingEffect((rootName.empty() ? "turret" : rootName) + effectPath);
}

void WallActor::PlayEffectAtRoot(const std::string& rootName, const std::string& part,
                                 const std::string& effectPath, Vec3 scale, Vec3 offset) {
  LUA_METHOD(PlayEffectAtRoot, rootName, part, effectPath, scale, offset);
  const std::string key = part + effectPath;
  Ref<Transform> model = model_ ? model_->copy : none;
  if (!model) {
    // A second request under the same key replaces the first, so the latest scale and offset
    // count.
    earlyEffects_[key] = {rootName, part, effectPath, scale, offset};
    return;
  }
  Ref<Transform> root = model->find(rootName);  // the name may be a path
  if (!root) root = UIHelper::FindChild(rootName, model);
  if (!root) return;
  auto begins = [](const Ref<SceneObject>& effect) {
    HungAssets::PlayEffect(effect);
    for (const auto& renderer : effect->allInChildren<engine::Renderer>(true)) {
      if (renderer->sharedMaterial()) CameraManager::Instance()->ChangeStaticShadowPass(renderer);
    }
  };
  effects_->Show(key, effectPath, root, {offset, scale}, begins);
}

void WallActor::StopPlayingEffect(const std::string& key) {
  LUA_METHOD(StopPlayingEffect, key);
  // A request that still waits must go too, or the effect would begin after it was stopped, as
  // soon as the model arrives.
  earlyEffects_.erase(key);
  effects_->StopEffect(key);
}

void WallActor::PlayEarlyEffects() {
  LUA_METHOD(PlayEarlyEffects);
  // The exchange empties the map before the loop, because PlayEffectAtRoot stores a request there
  // again if there is no model, which would change the map while it is being walked.
  for (const auto& [key, early] : std::exchange(earlyEffects_, {})) {
    PlayEffectAtRoot(early.rootName, early.part, early.path, early.scale, early.offset);
  }
}

// Takes over the effects of the former wall, which don't begin anew.
void WallActor::TakeEffects(const Ref<WallActor>& former) {
  LUA_METHOD(TakeEffects, former);
  Ref<Transform> model = model_ ? model_->copy : none;
  if (!model) return;  // without a model there is no place for effects
  std::swap(effects_, former->effects_);
  effects_->MoveInto(model);
  earlyEffects_ = former->earlyEffects_;
  PlayEarlyEffects();
}

}  // namespace client
