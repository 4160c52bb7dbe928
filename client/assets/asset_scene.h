#pragma once
#include <string>

#include "client/assets/asset_reference.h"
#include "client/assets/scene_instance.h"
#include "engine/frame/routine.h"

namespace client::Vorn::Res {

// Loads, activates and unloads one scene.
class AssetScene : public Object {
 public:
  explicit AssetScene(const std::string& location);

  void Load(bool isAdditive, bool activeOnLoad, const Delegate<void()>& callback);
  // Calls back at once when the load is over. One that was given up is wanted again.
  void WhenLoaded(const Delegate<void()>& callback);
  bool LoadIsOver() const;  // the scene has activated, or there will be none
  // The loader went while it was loading: there will be no scene.
  bool IsLost() const;
  // In percent; 90 while the scene waits for its activation.
  int Progress() const;
  bool IsDone() const;
  // The load is over, and there is no scene.
  bool LoadFailed() const;
  // Lets a loaded scene activate; false when there is none.
  bool SetAllowActivate();
  void SetActiveScene();
  bool IsActiveScene() const;  // now: another one may have taken its place
  // Before the scene has activated, the unloading waits for that.
  void UnLoad(bool unloadScene);
  // Lets it activate, and calls once its load is over, unless it was unloaded or wanted again before.
  void GiveUp(const Delegate<void()>& whenOver);

  void Handle_Completed(const Ref<AssetOperationHandle>& obj);
  engine::Routine waitSceneActive2UnLoad();

  std::string Location;
  bool bSetAllowActived = false;
  bool bSceneActived = false;
  BOOST_DESCRIBE_CLASS(AssetScene, (Object), (Location, bSetAllowActived, bSceneActived), (), ())

 private:
  Ref<SceneInstance> Instance() const;

  Ref<AssetReference> sceneRef_;
  Ref<AssetOperationHandle> sceneInstance_;
  DelegateList<void()> userCallbacks_;
  Delegate<void()> givenUp_;
  bool isLoadScene_ = false;
};

}  // namespace client::Vorn::Res
