#include "client/assets/asset_scene_provider.h"

#include "client/assets/asset_bundle_loader.h"
#include "client/assets/held_asset.h"
#include "client/assets/scene_instance.h"
#include "engine/assets/assets.h"
#include "engine/assets/template.h"

namespace client::Vorn::Res {
namespace {

// Many folders may hold a scene of the same name, so the scene is looked for at its loader's path
// first.
Ref<engine::SceneOpening> Open(const Ref<AssetLoaderBase>& loader, const std::string& name,
                               engine::Opening how) {
  const std::string& path = loader->diskAssetInfo->ManifestPath;
  Ref<engine::SceneFile> file;
  if (auto packed = refCast<AssetBundleLoader>(loader)) {
    Ref<engine::Bundle> bundle = packed->CacheBundle;
    if (!bundle) return none;
    file = bundle->load<engine::SceneFile>(path);
    if (!file) file = bundle->load<engine::SceneFile>(name);
  } else {
    file = engine::Builtin::load<engine::SceneFile>(path);
  }
  if (!file) return engine::openScene(name, how);  // a scene of the application itself
  return engine::openSceneFrom([&] { return file->build(), true; }, name, how);
}

}  // namespace

AssetSceneProvider::AssetSceneProvider(const Ref<AssetLoaderBase>& owner,
                                       const std::string& assetName, bool bAdditive, bool bActive)
    : AssetProviderBase(owner, assetName), additive_(bAdditive), active_(bActive) {
  LUA_CONSTRUCTOR(AssetSceneProvider, owner, assetName, bAdditive, bActive);
}

void AssetSceneProvider::Update() {
  LUA_METHOD(Update);
  if (IsDone()) return;
  Ref<AssetLoaderBase> owner = _owner;
  if (owner->RefCount < 1) return Cancel();
  if (!asyncOp_ && !StartOpening()) return;
  bool held = !active_ && asyncOp_->progress() == 0.9f;
  if (!asyncOp_->done() && !held) return;
  Opened();
}

Ref<AssetOperationHandle> AssetSceneProvider::LoadAssetSync(bool OnlyLoadAb) {
  LUA_METHOD(LoadAssetSync, OnlyLoadAb);
  if (!IsDone() && StartOpening()) Opened();
  return Handle();
}

// A scene that was given up may not replace the ones that are open by now, so its opening is
// cancelled. The next load opens it afresh.
void AssetSceneProvider::Cancel() {
  LUA_METHOD(Cancel);
  AssetProviderBase::Cancel();
  if (IsDone()) return;
  if (asyncOp_) asyncOp_->cancel();
  States = EAssetStates::Fail;
}

float AssetSceneProvider::Progress() const {
  LUA_GET(Progress);
  return asyncOp_ ? asyncOp_->progress() : 0;
}

void AssetSceneProvider::Release() {
  LUA_METHOD(Release);
  if (asyncOp_ && !asyncOp_->done()) asyncOp_->cancel();  // nobody would let the scene activate
  AssetProviderBase::Release();
}

bool AssetSceneProvider::StartOpening() {
  LUA_METHOD(StartOpening);
  asyncOp_ = Open(_owner, AssetName, additive_ ? engine::Opening::Add : engine::Opening::Replace);
  if (!asyncOp_) {
    const auto other = engine::Builtin::load(_owner->diskAssetInfo->ManifestPath);
    if (other) TellOtherKind(*other, typeid(engine::SceneFile));
    TellMissing("Failed to load scene : " + AssetName);
    States = EAssetStates::Fail;
    return false;
  }
  scene_ = engine::Scenes::all().back();
  asyncOp_->allowActivation = active_;
  States = EAssetStates::Checking;
  return true;
}

void AssetSceneProvider::Opened() {
  LUA_METHOD(Opened);
  auto instance = New<SceneInstance>(asyncOp_);
  instance->Scene = scene_;
  Finish(instance);
}

}  // namespace client::Vorn::Res
