/*
 * Loads a template, makes a copy of it and uses the copy as the actor's model. The copy's first
 * place, scale, rotation and layers are remembered so that ResetLook can bring them back. Disable
 * puts the copy aside at a far place and keeps it for the next Enable, while Destroy gives up both
 * copy and asset. Layer and disabled state may be set before the copy exists, and OnInstance
 * applies them.
 */
#include "client/scene/res_actor.h"

#include "client/assets/awaited_assets.h"
#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/render/shadows/shadow_mananger.h"
#include "engine/assets/template.h"
#include "engine/scene/scene.h"

namespace client {

using engine::SceneObject;
using engine::Transform;

ResActor::ResActor() { LUA_CONSTRUCTOR(ResActor); }

void ResActor::LoadRes(const std::string& resPath) {
  LUA_METHOD(LoadRes, resPath);
  // Until there is a copy, a running request counts as there, so further calls change nothing,
  // even with another path. Afterwards the copy itself counts, and one that has gone is loaded
  // anew.
  bool isThere = isValid_ ? RootIsValid() : asset_.IsActive();
  if (isThere) return;
  isValid_ = false;
  resPath_ = resPath;
  LoadNowOrInTurn(asset_, resPath, this, [this](const Ref<engine::Entity>& loaded) {
    bool isModel = static_cast<bool>(refCast<engine::Template>(loaded));
    if (loaded && !isModel) TellOtherKind(*loaded, typeid(engine::Template));
    // After a failure the next request loads the resource anew, even one that comes
    // from `OnLoaded`, unless the resource is being downloaded and comes by itself.
    if (!isModel && !IsToDownload(resPath_)) asset_.Release();
    OnLoaded(loaded);
    return isModel;
  });
}

std::string ResActor::resPath() const { LUA_GET(resPath, resPath_); }

void ResActor::OnLoaded(Ref<engine::Entity> loaded) {
  LUA_METHOD(OnLoaded, loaded);
  if (auto source = refCast<engine::Template>(loaded)) OnInstance(engine::copy(source));
}

void ResActor::OnInstance(const Ref<SceneObject>& inst) {
  LUA_METHOD(OnInstance, inst);
  transform_ = inst->transform();
  // Read before StepAside below, which would otherwise make the far place the copy's own.
  ownPosition_ = transform_->position();
  ownScale_ = transform_->localScale();
  ownRotation_ = transform_->localRotation();
  ownLayers_.clear();
  isValid_ = true;
  // Catches up a layer that was set during loading. ResetLook leaves -1, which means none.
  if (layer_ > 0) SetAllLayer(layer_);
  if (isAside_) StepAside();
}

bool ResActor::isValid() const { LUA_GET(isValid, isValid_); }

void ResActor::SetCurrLayer(int layer) {
  LUA_METHOD(SetCurrLayer, layer);
  if (layer == layer_) return;
  layer_ = layer;
  SetAllLayer(layer);
}
void ResActor::SetAllLayer(int layer) {
  LUA_METHOD(SetAllLayer, layer);
  if (!transform_) return;
  // Saved only once, before the first change. If the parts start on layers 0 and 5 and are set to
  // 8 and then to 9, ResetLook still restores 0 and 5.
  if (ownLayers_.empty()) {
    for (const auto& part : transform_->object()->allInChildren<Transform>(true)) {
      ownLayers_.emplace_back(part->object(), part->object()->layer());
    }
  }
  GameUtility::SetAllLayer(transform_->object(), layer);
}

void ResActor::ResetLook() {
  LUA_METHOD(ResetLook);
  layer_ = -1;
  transAgent->Init();
  // Doesn't move the copy. One that is put aside takes this place at the next Enable.
  lastPosition_ = ownPosition_;
  if (!transform_) return;
  transform_->setLocalScale(ownScale_);
  transform_->setLocalRotation(ownRotation_);
  for (const auto& [part, layer] : std::exchange(ownLayers_, {})) {
    if (part) part->setLayer(layer);
  }
}

void ResActor::Enable() {
  LUA_METHOD(Enable);
  DynamicActor::Enable();
  if (!std::exchange(isAside_, false) || !transform_) return;
  transform_->setPosition(lastPosition_);
  // Runs after the old place is restored, so that what the proxy was told meanwhile wins.
  DynamicActor::Update();
}

// While the copy is put aside it stays there. What the proxy is told meanwhile counts
// once the copy is seen again.
void ResActor::Update() {
  LUA_METHOD(Update);
  if (!isAside_) DynamicActor::Update();
}

void ResActor::Disable() {
  LUA_METHOD(Disable);
  // A second StepAside would save the far place as the last position and lose the real one.
  if (isAside_) return Actor::Disable();
  DynamicActor::Disable();
  // Set even without a copy, so that one which arrives later is put aside at once.
  isAside_ = true;
  if (transform_) StepAside();
}

void ResActor::StepAside() {
  LUA_METHOD(StepAside);
  lastPosition_ = transform_->position();
  transform_->setPosition(GameDefine::InvalidatePosition);
}

void ResActor::Destroy() {
  LUA_METHOD(Destroy);
  DynamicActor::Destroy();
  if (transform_) engine::destroy(transform_->object());
  ShadowMananger::StillSceneChanged();
  transform_ = none;
  allChild_.clear();
  isValid_ = isAside_ = false;
  asset_.Release();
  resPath_.clear();
}

Ref<Transform> ResActor::Root() const { LUA_GET(Root, transform_); }
bool ResActor::RootIsValid() const { LUA_GET(RootIsValid, isValid_ && transform_); }
int16_t ResActor::index() const { LUA_GET(index, index_); }
void ResActor::index(int16_t slot) {
  LUA_SET(index, slot);
  index_ = slot;
}

}  // namespace client
