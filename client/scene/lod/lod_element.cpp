#include "client/scene/lod/lod_element.h"

#include "client/assets/res_manager.h"
#include "client/core/game_define.h"
#include "client/core/logger.h"
#include "engine/assets/template.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Transform;

namespace {

void discard(Weak<Transform>& model) {
  if (!model) return;
  Ref<engine::SceneObject> object = model->object();
  model->setParent(none);
  engine::destroy(object);
  model = none;
}

void letGo(Ref<Vorn::Res::AssetReference>& asset) {
  if (Ref<Vorn::Res::AssetReference> last = std::exchange(asset, none)) last->Release();
}

}  // namespace

LodElement::LodElement() { LUA_CONSTRUCTOR(LodElement); }

std::string LodElement::LodAssetName() const {
  LUA_GET(LodAssetName);
  return assetName_;
}
void LodElement::LodAssetName(const std::string& name) {
  LUA_SET(LodAssetName, name);
  assetName_ = name;
}
std::string LodElement::GetFullPath() const {
  LUA_METHOD(GetFullPath);
  return "models/prefabs/" + assetName_;
}

void LodElement::LoadData(const Delegate<void()>& callback) {
  LUA_METHOD(LoadData, callback);
  Enable();
  if (assetName_.empty() || !Root) return;
  std::string path = GetFullPath();
  if (asset_ && asset_->resourcePath == path) return;
  letGo(oldAsset_);
  oldAsset_ = std::exchange(asset_, none);  // the present model needs it until the next one stands
  loaded_ = callback;
  asset_ = ResManager::Instance()->AsyncLoad(path, {this, &LodElement::OnAssetLoaded});
}

void LodElement::OnAssetLoaded(Ref<engine::Entity> asset) {
  LUA_METHOD(OnAssetLoaded, asset);
  if (!enabled_) return letGo(asset_);
  auto source = refCast<engine::Template>(asset);
  if (!source || !Root) return std::exchange(loaded_, none)();
  discard(Target);
  letGo(oldAsset_);
  Ref<Transform> model = engine::copy(source, Root->object())->transform();
  model->setLocalPosition({});
  model->setLocalRotation(engine::Quat::identity);
  model->setLocalScale(scale_);
  Target = model;
  effects_ = model->find("effects");
  std::exchange(loaded_, none)();
}

void LodElement::JustClearAssets() {
  LUA_METHOD(JustClearAssets);
  discard(Target);
  letGo(asset_);
  letGo(oldAsset_);
  loaded_ = none;
}

void LodElement::Enable() {
  LUA_METHOD(Enable);
  enabled_ = true;
}
void LodElement::Disable() { LUA_METHOD(Disable); }

void LodElement::Destroy() {
  LUA_METHOD(Destroy);
  enabled_ = false;
  JustClearAssets();
  Root = none;
  assetName_.clear();
}

void LodElement::SetLocalScale(engine::Vec3 scale) {
  LUA_METHOD(SetLocalScale, scale);
  scale_ = scale;
  if (Target) Target->setLocalScale(scale);
}

void LodElement::HideEffect() {
  LUA_METHOD(HideEffect);
  if (effects_) effects_->setPosition(GameDefine::InvalidatePosition);
}

}  // namespace client
