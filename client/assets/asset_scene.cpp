/*
 * Follows one scene from its load through its activation to its unloading. Load takes a reference
 * and starts the load, Handle_Completed stores the handle and counts this object as a user of the
 * scene, and UnLoad gives both back. A scene may be loaded and still wait for its activation, so
 * LoadIsOver decides whether it can be closed yet. If it can't, GiveUp keeps a delegate, and a
 * routine lets the scene activate and checks frame by frame until the delegate can be called.
 */
#include "client/assets/asset_scene.h"

#include "client/assets/asset_system.h"
#include "client/core/lua/guarded_listener.h"
#include "client/core/threads/task_manager.h"
#include "client/scene/camera_manager.h"
#include "client/ui/panels/over_mask_ui_camera.h"
#include "engine/graphics/camera.h"

namespace client::Vorn::Res {
namespace {

// Takes the scene's own UI cameras out of the camera manager, which must not keep them when the
// scene goes.
void RemoveOverMaskCameras(int scene) {
  // A scene that isn't loaded has no roots to walk.
  if (!engine::Scenes::loaded(scene)) return;
  for (const auto& root : engine::Scenes::roots(scene)) {
    for (const auto& camera : root->allInChildren<engine::Camera>()) {
      if (!camera->object()->get<OverMaskUICamera>()) continue;
      camera->object()->setActive(false);
      CameraManager::Instance()->RemoveBaseCamera(camera,
                                                  camera->object()->get<engine::CameraSettings>());
    }
  }
}

}  // namespace

AssetScene::AssetScene(const std::string& location) : Location(location) {
  LUA_CONSTRUCTOR(AssetScene, location);
}

void AssetScene::Load(bool isAdditive, bool activeOnLoad, const Delegate<void()>& callback) {
  LUA_METHOD(Load, isAdditive, activeOnLoad, callback);
  // Until UnLoad, a further Load is ignored together with its callback; WhenLoaded is the way to
  // add one.
  if (isLoadScene_) return;
  Await(callback);
  bSetAllowActived = activeOnLoad;
  // The flag and the reference are set before the load starts, because the completion may arrive
  // inside that call and a callback may unload the scene. UnLoad does nothing without the flag.
  isLoadScene_ = true;
  sceneRef_ = New<AssetReference>(
      Location, AssetReference::Callback(this, [this](const Ref<AssetOperationHandle>& handle) {
        Handle_Completed(handle);
      }));
  sceneRef_->LoadAssetSceneAsync(isAdditive, activeOnLoad);
}

void AssetScene::WhenLoaded(const Delegate<void()>& callback) {
  LUA_METHOD(WhenLoaded, callback);
  // Without the delegate, the waiting routine ends at its next check and the scene stays.
  givenUp_ = {};
  sceneInstance_ ? callback() : Await(callback);
}

void AssetScene::Await(const Delegate<void()>& callback) {
  LUA_METHOD(Await, callback);
  if (callback) userCallbacks_.add(lua::guardedListener(callback));
}

bool AssetScene::IsLost() const {
  LUA_METHOD(IsLost);
  return !sceneInstance_ && sceneRef_ && !sceneRef_->IsAcitive();
}

int AssetScene::Progress() const {
  LUA_GET(Progress);
  // The cast drops the fraction: 0.9 gives 90 and 0.999 gives 99, so IsDone stays false until the
  // progress reaches 1.
  return sceneRef_ ? static_cast<int>(sceneRef_->Progress() * 100) : 0;
}

bool AssetScene::IsDone() const { LUA_GET(IsDone, Progress() == 100); }

bool AssetScene::LoadFailed() const {
  LUA_METHOD(LoadFailed);
  // The handle has arrived but carries no scene. Before it arrives, the load is merely unfinished.
  return sceneInstance_ && !Instance();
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

bool AssetScene::IsActiveScene() const {
  LUA_METHOD(IsActiveScene);
  Ref<SceneInstance> instance = Instance();
  return instance && instance->Scene == engine::Scenes::active();
}

void AssetScene::UnLoad(bool unloadScene) {
  LUA_METHOD(UnLoad, unloadScene);
  if (!isLoadScene_) return;
  // The delegate calls UnLoad again once LoadIsOver is true, so the second call passes this line.
  // Without unloadScene nothing has to be closed, and the rest runs at once.
  if (unloadScene && !LoadIsOver()) return GiveUp({this, [this] { UnLoad(true); }});
  Ref<SceneInstance> instance = Instance();
  // Other owners use the scene, too, or are just about to hear of it, so it stays open.
  bool shared = instance && (--instance->Users > 0 || sceneInstance_->Completed()->IsAwaited());
  if (instance && !shared) {
    if (unloadScene) engine::Scenes::unload(instance->Scene);
    RemoveOverMaskCameras(instance->Scene);
    // The scene goes at once, so a loader that others still hold opens it afresh.
    engine::destroyNow(instance);
  }
  isLoadScene_ = false;
  userCallbacks_.clear();
  givenUp_ = {};
  sceneInstance_ = none;
  if (Ref<AssetReference> reference = std::exchange(sceneRef_, none)) reference->Release();
  // This must follow the reference's Release, since only loaders without owners are taken.
  AssetSystem::ReleaseScene();
}

void AssetScene::Handle_Completed(const Ref<AssetOperationHandle>& obj) {
  LUA_METHOD(Handle_Completed, obj);
  if (!obj || !obj->IsValid()) return;
  sceneInstance_ = obj;
  // UnLoad takes this count back. It is raised before the callbacks run, as one of them may unload
  // the scene right away.
  if (Ref<SceneInstance> instance = Instance()) ++instance->Users;
  userCallbacks_();
  // A scene that was given up goes before the picture is drawn, so that nobody sees it.
  if (LoadIsOver()) std::exchange(givenUp_, {})();
}

void AssetScene::GiveUp(const Delegate<void()>& whenOver) {
  LUA_METHOD(GiveUp, whenOver);
  // If a delegate was waiting already, its routine is still running, so only the delegate is
  // replaced.
  if (!std::exchange(givenUp_, whenOver)) TaskManager::CreateTask(waitSceneActive2UnLoad(), none);
}

engine::Routine AssetScene::waitSceneActive2UnLoad() {
  LUA_ROUTINE(waitSceneActive2UnLoad);
  while (givenUp_) {
    // The instance may arrive only after some frames, so activation is allowed anew on each pass.
    // A scene left waiting at 90 percent would never be over.
    SetAllowActivate();
    if (LoadIsOver()) {
      // The delegate is taken out before it is called, which ends the loop unless the call gives
      // the scene up again.
      std::exchange(givenUp_, {})();
    } else {
      co_await engine::nextFrame();
    }
  }
}

bool AssetScene::LoadIsOver() const {
  LUA_METHOD(LoadIsOver);
  // A load is over when it ended without a scene, when its loader was destroyed, or when the scene
  // has activated. A loaded scene that waits for activation is not.
  return LoadFailed() || IsLost() || (sceneInstance_ && IsDone());
}

Ref<SceneInstance> AssetScene::Instance() const {
  LUA_METHOD(Instance);
  return sceneInstance_ ? refCast<SceneInstance>(sceneInstance_->AssetObject()) : none;
}

}  // namespace client::Vorn::Res
