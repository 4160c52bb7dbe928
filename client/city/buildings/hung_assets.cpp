/*
 * Keeps loaded assets under string keys, each below a holder object in the scene. Show creates the
 * holder at once and starts the load; the copy arrives later and is then shaped and reported
 * through Begin. Putting away keeps holder and copy, so that a later Show needs no new load. The
 * map holds weak references: the scene may destroy a holder first, and Find then treats its key as
 * free.
 */
#include "client/city/buildings/hung_assets.h"

#include <utility>

#include "client/assets/awaited_assets.h"
#include "client/presentation/effects/telm_gfx_player.h"
#include "client/render/shadows/shadow_mananger.h"
#include "client/ui/panels/ui_helper.h"
#include "engine/assets/template.h"
#include "engine/scene/scene.h"

namespace client {

using engine::SceneObject;
using engine::Template;
using TelmToolkit::TelmGFXPlayer;

// An asset whose holder has gone counts as unknown.
HungAssets::Hanging* HungAssets::Find(const std::string& key) {
  auto found = all_.find(key);
  return found == all_.end() || !found->second.holder ? nullptr : &found->second;
}

// The callback may drop all assets, so a copy of it is called.
void HungAssets::Hanging::Begin() const {
  ShadowMananger::StillSceneChanged();
  // An asset still loading, or put away before it arrived, isn't reported; the next Show calls
  // this again.
  if (!copy || isPutAway) return;
  copy->setLocalPosition(shape.place);
  copy->setLocalScale(shape.scale);
  const Begins told = begins;
  told(copy->object());
}

void HungAssets::Show(const std::string& key, const std::string& path,
                      const Ref<engine::Transform>& parent, const Shape& shape,
                      const Begins& begins) {
  LUA_METHOD(Show, key, path, parent, shape, begins);
  // A known key keeps its holder, so path and parent have no effect here.
  if (Hanging* known = Find(key)) {
    known->shape = shape;
    known->begins = begins;
    known->isPutAway = false;
    known->holder->setActive(true);
    return known->Begin();
  }
  Ref<SceneObject> holder = engine::createObject(path, parent->object());
  holder->transform()->setLocalPosition(place_);
  Hanging& hanging = all_[key] = {};
  hanging.holder = holder;
  hanging.shape = shape;
  hanging.begins = begins;
  // Key and path are captured by value, as the load can end after Show has returned.
  auto arrived = [=, this](const Ref<Template>& source) {
    // A failed load removes the holder, except when the file is still to be downloaded.
    if (!source && !IsToDownload(path)) engine::destroy(holder);
    // The key is looked up anew, because the asset may have been dropped while it loaded.
    Hanging* arriving = source ? Find(key) : nullptr;
    if (!arriving) return false;
    arriving->copy = engine::copy(source, holder)->transform();
    arriving->copy->setLocalRotation(engine::Quat::identity);
    arriving->Begin();
    return true;
  };
  hanging.asset.Load(path, this, arrived);
}

Ref<SceneObject> HungAssets::PutAway(const std::string& key) {
  LUA_METHOD(PutAway, key);
  Hanging* hanging = Find(key);
  if (!hanging) return none;
  // The holder stays active, so that a closing effect remains visible until HidePutAway.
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

void HungAssets::MoveTo(engine::Vec3 place) {
  LUA_METHOD(MoveTo, place);
  place_ = place;
  for (const auto& [key, hanging] : all_) {
    if (hanging.holder) hanging.holder->transform()->setLocalPosition(place);
  }
  ShadowMananger::StillSceneChanged();
}

void HungAssets::MoveInto(const Ref<engine::Transform>& model) {
  LUA_METHOD(MoveInto, model);
  for (const auto& [key, hanging] : all_) {
    Ref<SceneObject> holder = hanging.holder;
    if (!holder) continue;
    std::string name = holder->transform()->parent()->name();
    // Without a model no parent is found, and all holders go. Their entries remain in the map, but
    // Find no longer answers them.
    Ref<engine::Transform> parent = model ? UIHelper::FindChild(name, model) : none;
    if (parent) {
      holder->transform()->setParent(parent, false);
    } else {
      engine::destroy(holder);
    }
  }
  ShadowMananger::StillSceneChanged();
}

void HungAssets::Drop() {
  LUA_METHOD(Drop);
  // The map is emptied before the holders are destroyed, so a lookup made meanwhile finds nothing.
  for (const auto& [key, hanging] : std::exchange(all_, {})) {
    engine::destroy(hanging.holder.lock());
  }
  ShadowMananger::StillSceneChanged();
}

// Effects that hang on a building or a wall

void HungAssets::PlayEffect(const Ref<SceneObject>& copy) {
  // Has the form of a Begins callback, so it can be handed to Show and start the effect whenever
  // the copy is shown.
  LUA_STATIC(HungAssets, PlayEffect, copy);
  auto player = copy->inChildren<TelmGFXPlayer>(true);
  if (!player) return;
  player->Init();
  player->Play();
}

void HungAssets::StopEffect(const std::string& key) {
  LUA_METHOD(StopEffect, key);
  Ref<SceneObject> holder = PutAway(key);
  if (!holder) return;
  if (auto player = holder->inChildren<TelmGFXPlayer>(true)) player->Stop();
  // Hides the holder in the same call, without waiting for the effect to fade.
  HidePutAway(key);
}

}  // namespace client
