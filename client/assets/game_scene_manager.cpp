/*
 * Keeps one main scene and a map of additional scenes by location. Changing the main scene drops
 * all additional ones; these can also be loaded, activated and unloaded singly. Activation runs as
 * a routine that waits for the scene, and it remembers which scene was active before, so that
 * UnLoadScene can go back to it. An entry stays in the map while its scene loads and also after a
 * failed load, so being listed doesn't mean being loaded.
 */
#include "client/assets/game_scene_manager.h"

#include "client/assets/asset_path_helper.h"
#include "client/core/event_manager.h"
#include "client/core/logger.h"
#include "client/core/manager_bodies.h"
#include "client/core/threads/task_manager.h"
#include "engine/base/log.h"

namespace client {

using Vorn::Res::AssetScene;
using Vorn::Res::FileNameOf;
using Vorn::Res::FileNameWithoutExtension;

namespace {

void AnnounceUnload() {
  EventManager::Instance()->PostMessage(EEventType::BEFOREUNLOADSCENE, none);
}

}  // namespace

void GameSceneManager::LoadScene(const std::string& scenePath) {
  LUA_METHOD(LoadScene, scenePath);
  ChangeMainScene(scenePath, true, [scenePath] { OnSceneLoadedCallBack(FileNameOf(scenePath)); });
}

// Returns true if a new load was begun and false if the scene was already held; finishCb is passed
// on in both cases.
bool GameSceneManager::LoadAdditiveScene(const std::string& scenePath, bool active,
                                         const Finished& finishCb) {
  LUA_METHOD(LoadAdditiveScene, scenePath, active, finishCb);
  return LoadAdditionScene(scenePath, active, [scenePath, finishCb] {
    engine::guarded(scenePath, [&] { OnSceneLoadedCallBack(FileNameWithoutExtension(scenePath)); });
    engine::guarded(scenePath, finishCb);
  });
}

void GameSceneManager::ChangeMainScene(const std::string& location, bool activeOnLoad,
                                       const Finished& callback) {
  LUA_METHOD(ChangeMainScene, location, activeOnLoad, callback);
  if (mainScene_) AnnounceUnload();
  // Scenes that still load are given up now, since the tasks that would unload them later may end
  // with the old main scene.
  for (const auto& [place, scene] : additionScenes_) {
    if (!scene->IsDone()) scene->UnLoad(false);
  }
  UnLoadAllAdditionScenes();
  // The engine closes the old main scene by itself when the new one opens, so only its assets are
  // given back.
  if (mainScene_) std::exchange(mainScene_, none)->UnLoad(false);
  // This scene is opened directly, without an AssetScene: mainScene_ stays none, the callback
  // isn't run, and the next change of scene posts no unload message.
  if (location == "Start") {
    engine::openSceneNow(location);
    return;
  }
  // Stored before Load is called, so Find and the progress query know the scene while it loads.
  mainScene_ = New<AssetScene>(location);
  mainScene_->Load(false, activeOnLoad, callback);
}

bool GameSceneManager::LoadAdditionScene(const std::string& location, bool activeOnLoad,
                                         const Finished& callback) {
  LUA_METHOD(LoadAdditionScene, location, activeOnLoad, callback);
  Ref<AssetScene>* known = additionScenes_.find(location);
  // A scene that is held and sound isn't loaded twice: the callback joins the present load, and
  // activeOnLoad has no effect. A failed or lost one is replaced below.
  if (known && !(*known)->LoadFailed() && !(*known)->IsLost()) {
    (*known)->WhenLoaded(callback);
    return false;
  }
  if (known) UnLoadAdditionScene(location);  // the scene's file may have been downloaded since
  // This reference keeps the scene alive through Load even if a callback takes it out of the map.
  auto scene = New<AssetScene>(location);
  additionScenes_[location] = scene;
  scene->Load(true, activeOnLoad, callback);
  return true;
}

void GameSceneManager::ActiveLoadedScene(const std::string& scenePath, bool bActiveScene,
                                         const Finished& activeFinsh) {
  LUA_METHOD(ActiveLoadedScene, scenePath, bActiveScene, activeFinsh);
  Ref<AssetScene>* scene = additionScenes_.find(scenePath);
  if (!scene) {
    Logger::LogError("没有加载此场景" + scenePath + " (this scene isn't loaded)");
    return;
  }
  TaskManager::CreateTask(ActiveSceneTask(*scene, bActiveScene, activeFinsh), none);
}

// The parameters are taken by value because the routine outlives its caller's arguments once it
// waits for a frame.
engine::Routine GameSceneManager::ActiveSceneTask(Ref<AssetScene> scene, bool bActiveScene,
                                                  Finished finishCb) {
  LUA_ROUTINE(ActiveSceneTask, scene, bActiveScene, finishCb);
  while (true) {
    // Looked up anew in each frame, since the scene may have been unloaded, or replaced by another
    // object at the same location, during the wait. The routine then ends without calling
    // finishCb.
    Ref<AssetScene>* held = additionScenes_.find(scene->Location);
    if (!held || *held != scene || scene->LoadFailed()) co_return;
    // Comes before the check, because a scene loaded with activeOnLoad false may wait for this
    // permission to finish.
    scene->SetAllowActivate();
    if (scene->IsDone()) break;
    co_await engine::nextFrame();
  }
  if (bActiveScene && !scene->IsActiveScene()) {
    int former = engine::Scenes::active();
    // Moves the scene to the end instead of listing it twice: if 1 is active and the list is 1, 2,
    // it becomes 2, 1, and UnLoadScene tries 1 first.
    std::erase(formerActiveScenes_, former);
    formerActiveScenes_.push_back(former);
    scene->SetActiveScene();
  }
  finishCb();
}

void GameSceneManager::UnLoadScene(const std::string& sceneName) {
  LUA_METHOD(UnLoadScene, sceneName);
  AnnounceUnload();
  Ref<AssetScene>* scene = additionScenes_.find(sceneName);
  // Must be read before the unloading, which may take the scene out of the map.
  bool wasActive = scene && (*scene)->IsActiveScene();
  UnLoadAdditionScene(sceneName);
  // Goes back from the latest entry until one can be activated. With 2, 1 in the list and 1
  // closed, 1 is dropped and 2 becomes active; when the list runs out, no scene is set.
  while (wasActive && !formerActiveScenes_.empty()) {
    int former = formerActiveScenes_.back();
    formerActiveScenes_.pop_back();
    try {
      return engine::Scenes::setActive(former);
    } catch (const engine::Error&) {  // the scene was closed meanwhile: try the one before
    }
  }
}

void GameSceneManager::UnLoadAdditionScene(const std::string& location) {
  LUA_METHOD(UnLoadAdditionScene, location);
  Ref<AssetScene>* found = additionScenes_.find(location);
  if (!found) return;
  // Holds the scene itself, since the pointer into the map is no longer valid after erase.
  Ref<AssetScene> scene = *found;
  // A scene still loading stays in the map and gets a callback that comes back through
  // UnLoadScene, so that the former active scene can be restored then.
  if (!scene->LoadIsOver())
    return scene->GiveUp({this, [this, location] { UnLoadScene(location); }});
  additionScenes_.erase(location);
  scene->UnLoad(true);
}

// Unlike UnLoadAdditionScene, doesn't wait for loads to end. The list of formerly active scenes is
// kept; UnLoadScene skips entries that were closed.
void GameSceneManager::UnLoadAllAdditionScenes() {
  LUA_METHOD(UnLoadAllAdditionScenes);
  for (const auto& [location, scene] : additionScenes_) scene->UnLoad(true);
  additionScenes_.clear();
}

bool GameSceneManager::CheckSceneLoaded(const std::string& scenePath) {
  LUA_METHOD(CheckSceneLoaded, scenePath);
  return CheckSceneIsDone(scenePath);
}

bool GameSceneManager::CheckSceneIsDone(const std::string& location) {
  LUA_METHOD(CheckSceneIsDone, location);
  Ref<AssetScene> scene = Find(location);
  return scene && scene->IsDone();
}

bool GameSceneManager::CheckCurrentExistAddtiveScene() {
  LUA_METHOD(CheckCurrentExistAddtiveScene);
  return !additionScenes_.empty();
}

// Counts entries that are still loading or have failed, but not the main scene.
int GameSceneManager::GetAddtiveSceneCount() {
  LUA_METHOD(GetAddtiveSceneCount);
  return static_cast<int>(additionScenes_.size());
}

int GameSceneManager::GetSceneLoadProgress(const std::string& location) {
  LUA_METHOD(GetSceneLoadProgress, location);
  if (Ref<AssetScene> scene = Find(location)) return scene->Progress();
  engine::Log::warning("Not found scene " + location);
  return 0;
}

// The main scene comes first if the same location is also held as an additional one.
Ref<AssetScene> GameSceneManager::Find(const std::string& location) {
  LUA_METHOD(Find, location);
  if (mainScene_ && mainScene_->Location == location) return mainScene_;
  Ref<AssetScene>* scene = additionScenes_.find(location);
  return scene ? *scene : none;
}

}  // namespace client

// Compiles the members of ManagerBase for this manager here.
template class client::ManagerBase<client::GameSceneManager>;
