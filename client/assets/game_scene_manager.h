#pragma once
#include <string>

#include "client/assets/asset_scene.h"
#include "client/core/collections/ordered_map.h"
#include "client/core/manager_base.h"

namespace client {

// One main scene and any number of additive scenes, each known by its location. It announces every
// unload on the event bus, and puts the unload of a scene that is still loading off until it is there.
class GameSceneManager : public ManagerBase<GameSceneManager> {
 public:
  using Finished = Delegate<void()>;

  // These two tell `OnSceneLoadedCallBack`: the first the file name with its extension, the second
  // without.
  void LoadScene(const std::string& scenePath);
  bool LoadAdditiveScene(const std::string& scenePath, bool active, const Finished& finishCb);
  // "Start" is the application's own first scene: it is never held, and its callback never called.
  void ChangeMainScene(const std::string& location, bool activeOnLoad, const Finished& callback);
  // False when the scene is there already, and the callback has run, or when it still loads.
  bool LoadAdditionScene(const std::string& location, bool activeOnLoad, const Finished& callback);

  // Lets an additive scene activate as soon as it has loaded, and makes it the active one if asked
  // to. `activeFinsh` is never called for a scene that can't be loaded or is unloaded before.
  void ActiveLoadedScene(const std::string& scenePath, bool bActiveScene,
                         const Finished& activeFinsh);
  engine::Routine ActiveSceneTask(Ref<Vorn::Res::AssetScene> scene, bool bActiveScene,
                                  Finished finishCb);

  // Also gives the place of the active scene back to the one before.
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
  // The main scene or an additive one, or none.
  Ref<Vorn::Res::AssetScene> Find(const std::string& location);

  OrderedMap<std::string, Ref<Vorn::Res::AssetScene>> additionScenes_;  // loaded or loading
  Ref<Vorn::Res::AssetScene> mainScene_;
  std::vector<int> formerActiveScenes_;  // whose place additive ones took, the latest last
};

}  // namespace client
