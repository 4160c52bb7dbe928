/*
 * Loads a named model beneath Root and swaps it in for the former one once it has come. LoadData
 * needs the name and Root beforehand. It notes the path and the callback, and OnAssetLoaded later
 * copies the model and runs the callback. A held callback is the sign that a load is under way.
 */
#include "client/scene/lod/lod_element.h"

#include "client/assets/res_manager.h"
#include "client/core/game_define.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Transform;

namespace {

void Discard(Weak<Transform>& model) {
  if (!model) return;
  Ref<engine::SceneObject> object = model->object();
  // Taken from its parent first, so that Root no longer holds the old model when the next one is
  // copied in.
  model->setParent(none);
  engine::destroy(object);
  model = none;
}

}  // namespace

LodElement::LodElement() { LUA_CONSTRUCTOR(LodElement); }

std::string LodElement::LodAssetName() const { LUA_GET(LodAssetName, assetName_); }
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
  if (path == path_) return;
  path_ = path;
  // Set before the load starts, since OnAssetLoaded may run within the call and needs the
  // callback.
  loaded_ = callback;
  // While the frame has room, a model in memory comes within the call, so that a wood's
  // model stands there in the very frame in which its single trees go.
  bool hasRoom = ResManager::Instance()->TakesTurn();
  hasRoom ? model_.LoadUnpaced(path, this, &LodElement::OnAssetLoaded)
          : model_.Load(path, this, &LodElement::OnAssetLoaded);
}

bool LodElement::IsThere() const {
  LUA_METHOD(IsThere);
  return Target && !IsLoading();
}
bool LodElement::IsLoading() const {
  LUA_METHOD(IsLoading);
  return static_cast<bool>(loaded_);
}

bool LodElement::OnAssetLoaded(const Ref<engine::Template>& source) {
  LUA_METHOD(OnAssetLoaded, source);
  if (!source || !Root) {
    path_.clear();  // lets the next call load the model again
    // Empties loaded_ before the callback runs, so that the callback finds IsLoading false and a
    // LoadData call from inside it keeps its new callback.
    std::exchange(loaded_, none)();
    return false;
  }
  Discard(Target);
  Ref<Transform> model = engine::copy(source, Root->object())->transform();
  model->setLocalPosition({});
  model->setLocalRotation(engine::Quat::identity);
  // SetLocalScale may have been called before a model stood. Its value was kept and is applied
  // here.
  model->setLocalScale(scale_);
  Target = model;
  effects_ = model->find("effects");
  std::exchange(loaded_, none)();
  return true;
}

void LodElement::JustClearAssets() {
  LUA_METHOD(JustClearAssets);
  Discard(Target);
  model_.Release();
  // With the old path left in place, LoadData would take the same model for present and return
  // early.
  path_.clear();
  loaded_ = none;
}

void LodElement::Enable() { LUA_METHOD(Enable); }
void LodElement::Disable() { LUA_METHOD(Disable); }

void LodElement::Destroy() {
  LUA_METHOD(Destroy);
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
  // Moves the effects away instead of removing them. The move isn't remembered, so a model loaded
  // later has its effects unmoved.
  if (effects_) effects_->setPosition(GameDefine::InvalidatePosition);
}

}  // namespace client
