#pragma once
#include <string>

#include "client/assets/asset_scene.h"
#include "client/core/collections/ordered_map.h"
#include "client/core/manager_base.h"

namespace client {

// Loads and unloads one main scene and any number of additive scenes, each known by its location.
// Every unload is announced on the event bus; that of a scene which is still loading waits until
// the scene is there.
class GameSceneManager : public ManagerBase<GameSceneManager> {
 public:
  using Finished = Delegate<void()>;

  // `LoadScene` and `LoadAdditiveScene` tell `OnSceneLoadedCallBack` the scene's file name: the
  // first with its extension, the second without.
  void LoadScene(const std::string& scenePath);
  bool LoadAdditiveScene(const std::string& scenePath, bool active, const Finished& finishCb);
  // Replaces the main scene and closes all additive ones. "Start" is the application's own first
  // scene: it is never held, and its callback never called.
  void ChangeMainScene(const std::string& location, bool activeOnLoad, const Finished& callback);
  // False when the additive scene is there already, and the callback has run, or while it still
  // loads.
  bool LoadAdditionScene(const std::string& location, bool activeOnLoad, const Finished& callback);

  // Lets an additive scene activate as soon as it has loaded, and with `bActiveScene` makes it the
  // active one. `activeFinsh` is never called for a scene that can't be loaded or is unloaded
  // before.
  void ActiveLoadedScene(const std::string& scenePath, bool bActiveScene,
                         const Finished& activeFinsh);
  engine::Routine ActiveSceneTask(Ref<Vorn::Res::AssetScene> scene, bool bActiveScene,
                                  Finished finishCb);

  // Unloads an additive scene. If it was the active one, the scene before it becomes active again.
  void UnLoadScene(const std::string& sceneName);
  void UnLoadAdditionScene(const std::string& location);
  void UnLoadAllAdditionScenes();

  bool CheckSceneLoaded(const std::string& scenePath);
  bool CheckSceneIsDone(const std::string& location);
  bool CheckCurrentExistAddtiveScene();
  int GetAddtiveSceneCount();
  int GetSceneLoadProgress(const std::string& location);

  static inline Delegate<void(std::string sceneName)> OnSceneLoadedCallBack;
  BOOST_DESCRIBE_CLASS(GameSceneManager, (ManagerBase<GameSceneManager>), (OnSceneLoadedCallBack),
                       (), ())

 private:
  // The main scene or an additive one by its location, or none.
  Ref<Vorn::Res::AssetScene> Find(const std::string& location);

  // Additive scenes, loaded or loading.
  OrderedMap<std::string, Ref<Vorn::Res::AssetScene>> additionScenes_;
  Ref<Vorn::Res::AssetScene> mainScene_;
  // Scenes that were active before an additive one took over, the latest last.
  std::vector<int> formerActiveScenes_;
};

}  // namespace client
