#include "client/city/buildings/hung_assets.h"

#include <utility>

#include "client/assets/awaited_assets.h"
#include "client/presentation/effects/telm_gfx_player.h"
#include "client/render/shadows/shadow_mananger.h"
#include "engine/assets/template.h"
#include "engine/scene/scene.h"

namespace client {

using engine::SceneObject;
using engine::Template;
using TelmToolkit::TelmGFXPlayer;

// None when its holder has gone.
HungAssets::Hanging* HungAssets::Find(const std::string& key) {
  auto found = all_.find(key);
  return found == all_.end() || !found->second.holder ? nullptr : &found->second;
}

void HungAssets::Hanging::Fit() const {
  if (!copy) return;
  copy->setLocalPosition(shape.place);
  copy->setLocalScale(shape.scale);
}

Ref<SceneObject> HungAssets::ShowAgain(const std::string& key, const Shape& shape) {
  LUA_METHOD(ShowAgain, key, shape);
  Hanging* hanging = Find(key);
  if (!hanging) return none;
  hanging->shape = shape;
  hanging->Fit();
  hanging->isPutAway = false;
  hanging->holder->setActive(true);
  ShadowMananger::StillSceneChanged();
  return hanging->holder;
}

Ref<SceneObject> HungAssets::PutAway(const std::string& key) {
  LUA_METHOD(PutAway, key);
  Hanging* hanging = Find(key);
  if (!hanging) return none;
  hanging->isPutAway = true;
  return hanging->holder;
}

void HungAssets::HidePutAway(const std::string& key) {
  LUA_METHOD(HidePutAway, key);
  Hanging* hanging = Find(key);
  if (!hanging || !hanging->isPutAway) return;
  hanging->holder->setActive(false);
  ShadowMananger::StillSceneChanged();
}

void HungAssets::Hang(const std::string& key, const std::string& path,
                      const Ref<engine::Transform>& parent, const Shape& shape,
                      const Shown& shown) {
  LUA_METHOD(Hang, key, path, parent, shape, shown);
  Ref<SceneObject> holder = engine::createObject(path, parent->object());
  holder->transform()->setLocalPosition(place_);
  Hanging& hanging = all_[key] = {};
  hanging.holder = holder;
  hanging.shape = shape;
  auto arrived = [=, this](const Ref<Template>& source) {
    if (!source && !IsToDownload(path)) engine::destroy(holder);
    if (!source || !holder) return false;
    Ref<SceneObject> copy = engine::copy(source, holder);
    copy->transform()->setLocalRotation(engine::Quat::identity);
    if (Hanging* arriving = Find(key)) {
      arriving->copy = copy->transform();
      arriving->Fit();
    }
    shown(copy);
    ShadowMananger::StillSceneChanged();
    return true;
  };
  hanging.asset.Load(path, this, arrived);
}

void HungAssets::MoveTo(engine::Vec3 place) {
  LUA_METHOD(MoveTo, place);
  place_ = place;
  for (const auto& [key, hanging] : all_) {
    if (hanging.holder) hanging.holder->transform()->setLocalPosition(place);
  }
  ShadowMananger::StillSceneChanged();
}

void HungAssets::Drop() {
  LUA_METHOD(Drop);
  for (const auto& [key, hanging] : std::exchange(all_, {})) {
    engine::destroy(hanging.holder.lock());
  }
  ShadowMananger::StillSceneChanged();
}

// Effects

void HungAssets::BeginEffect(const Ref<SceneObject>& copy) {
  LUA_STATIC(HungAssets, BeginEffect, copy);
  if (auto player = copy->inChildren<TelmGFXPlayer>(true)) player->Init();
  if (copy->parent()->active()) PlayEffect(copy);
}

void HungAssets::PlayEffect(const Ref<SceneObject>& holder) {
  LUA_STATIC(HungAssets, PlayEffect, holder);
  auto player = holder->inChildren<TelmGFXPlayer>(true);
  if (player) player->Play();
}

void HungAssets::StopEffect(const std::string& key) {
  LUA_METHOD(StopEffect, key);
  Ref<SceneObject> holder = PutAway(key);
  if (!holder) return;
  if (auto player = holder->inChildren<TelmGFXPlayer>(true)) player->Stop();
  HidePutAway(key);
}

}  // namespace client
