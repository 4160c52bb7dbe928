#include "client/assets/asset_scene.h"

#include "client/assets/asset_path_helper.h"
#include "client/assets/asset_system.h"
#include "client/core/threads/task_manager.h"
#include "client/scene/camera_manager.h"
#include "client/ui/panels/over_mask_ui_camera.h"
#include "engine/graphics/camera.h"

namespace client::Vorn::Res {
namespace {

// The scene's own UI cameras must not stay registered when it goes.
void RemoveOverMaskCameras(const std::string& sceneName) {
  for (int scene : engine::Scenes::all()) {
    if (!engine::Scenes::loaded(scene) || engine::Scenes::name(scene) != sceneName) continue;
    for (const auto& root : engine::Scenes::roots(scene)) {
      for (const auto& camera : root->allInChildren<engine::Camera>()) {
        if (!camera->object()->get<OverMaskUICamera>()) continue;
        camera->object()->setActive(false);
        CameraManager::Instance()->RemoveBaseCamera(camera);
      }
    }
  }
}

}  // namespace

AssetScene::AssetScene(const std::string& location)
    : Location(location), _sceneName(FileNameWithoutExtension(location)) {
  LUA_CONSTRUCTOR(AssetScene, location);
}

void AssetScene::Load(bool isAdditive, bool activeOnLoad, const Delegate<void()>& callback) {
  LUA_METHOD(Load, isAdditive, activeOnLoad, callback);
  if (_isLoadScene) return;
  _userCallback = callback;
  bSetAllowActived = activeOnLoad;
  _isLoadScene = true;
  _sceneRef = New<AssetReference>(
      Location, AssetReference::Callback(this, [this](const Ref<AssetOperationHandle>& handle) {
        Handle_Completed(handle);
      }));
  _sceneRef->LoadAssetSceneAsync(isAdditive, activeOnLoad);
}

int AssetScene::Progress() const {
  LUA_GET(Progress);
  return _sceneRef ? static_cast<int>(_sceneRef->Progress() * 100) : 0;
}

bool AssetScene::IsDone() const {
  LUA_GET(IsDone);
  return Progress() == 100;
}

bool AssetScene::LoadFailed() const {
  LUA_METHOD(LoadFailed);
  return _sceneInstance && !Instance();
}

bool AssetScene::SetAllowActivate() {
  LUA_METHOD(SetAllowActivate);
  Ref<SceneInstance> instance = Instance();
  if (!instance) return false;
  instance->Activate();
  bSetAllowActived = true;
  return true;
}

void AssetScene::SetActiveScene() {
  LUA_METHOD(SetActiveScene);
  Ref<SceneInstance> instance = Instance();
  if (!instance) return;
  engine::Scenes::setActive(instance->Scene);
  bSceneActived = true;
}

void AssetScene::UnLoad(bool unloadScene) {
  LUA_METHOD(UnLoad, unloadScene);
  if (!_isLoadScene) return;
  if (unloadScene && !LoadIsOver()) {
    TaskManager::CreateTask(waitSceneActive2UnLoad(), none);
    return;
  }
  Ref<SceneInstance> instance = Instance();
  bool shared = instance && --instance->Users > 0;  // whoever has loaded it meanwhile keeps it
  if (!shared) {
    if (unloadScene) engine::Scenes::unload(_sceneName);
    RemoveOverMaskCameras(_sceneName);
    engine::destroyNow(instance);  // a loader that others hold opens the scene afresh
  }
  _isLoadScene = false;
  _userCallback = none;
  _sceneInstance = none;
  if (Ref<AssetReference> reference = std::exchange(_sceneRef, none)) reference->Release();
  AssetSystem::ReleaseScene();
}

void AssetScene::Handle_Completed(const Ref<AssetOperationHandle>& obj) {
  LUA_METHOD(Handle_Completed, obj);
  if (!obj || !obj->IsValid()) return;
  _sceneInstance = obj;
  if (Ref<SceneInstance> instance = Instance()) ++instance->Users;
  _userCallback();
}

engine::Routine AssetScene::waitSceneActive2UnLoad() {
  LUA_ROUTINE(waitSceneActive2UnLoad);
  while (_isLoadScene) {
    SetAllowActivate();
    if (LoadIsOver()) {
      UnLoad(true);
      co_return;
    }
    co_await engine::nextFrame();
  }
}

bool AssetScene::LoadIsOver() const {
  LUA_METHOD(LoadIsOver);
  return LoadFailed() || (_sceneInstance && IsDone());
}

Ref<SceneInstance> AssetScene::Instance() const {
  LUA_METHOD(Instance);
  return _sceneInstance ? refCast<SceneInstance>(_sceneInstance->AssetObject()) : none;
}

}  // namespace client::Vorn::Res
