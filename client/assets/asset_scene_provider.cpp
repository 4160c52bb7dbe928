#include "client/assets/asset_scene_provider.h"

#include "client/assets/asset_loader_base.h"
#include "client/assets/scene_instance.h"
#include "client/core/logger.h"

namespace client::Vorn::Res {

AssetSceneProvider::AssetSceneProvider(const Ref<AssetLoaderBase>& owner,
                                       const std::string& assetName, bool bAdditive, bool bActive)
    : AssetProviderBase(owner, assetName), _bAdditive(bAdditive), _bActive(bActive) {
  LUA_CONSTRUCTOR(AssetSceneProvider, owner, assetName, bAdditive, bActive);
}

void AssetSceneProvider::Update() {
  LUA_METHOD(Update);
  if (IsDone()) return;
  Ref<AssetLoaderBase> owner = _owner;
  if (owner->RefCount < 1) {  // given up: it may not replace the scenes of today
    if (_asyncOp) _asyncOp->cancel();
    States = EAssetStates::Fail;
    return;
  }
  if (!_asyncOp && !StartOpening()) {
    InvokeCompletion();
    return;
  }
  bool held = !_bActive && _asyncOp->progress() == 0.9f;
  if (!_asyncOp->done() && !held) return;
  Opened();
  InvokeCompletion();
}

Ref<AssetOperationHandle> AssetSceneProvider::LoadAssetSync(bool OnlyLoadAb) {
  LUA_METHOD(LoadAssetSync, OnlyLoadAb);
  if (!IsDone() && StartOpening()) Opened();
  return Handle();
}

float AssetSceneProvider::Progress() const {
  LUA_GET(Progress);
  return _asyncOp ? _asyncOp->progress() : 0;
}

bool AssetSceneProvider::StartOpening() {
  LUA_METHOD(StartOpening);
  _asyncOp =
      engine::openScene(AssetName, _bAdditive ? engine::Opening::Add : engine::Opening::Replace);
  if (!_asyncOp) {
    Logger::LogError("Failed to load scene : " + AssetName);
    States = EAssetStates::Fail;
    return false;
  }
  _asyncOp->allowActivation = _bActive;
  States = EAssetStates::Checking;
  return true;
}

void AssetSceneProvider::Opened() {
  LUA_METHOD(Opened);
  auto instance = New<SceneInstance>(_asyncOp);
  instance->Scene = engine::Scenes::find(AssetName);
  Finish(instance);
}

}  // namespace client::Vorn::Res
