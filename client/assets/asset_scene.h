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
  // Calls back when the load is over, or right away when it is already. A scene that was given up
  // is wanted again.
  void WhenLoaded(const Delegate<void()>& callback);
  bool LoadIsOver() const;  // the scene has activated, or there will be none
  // True when the scene's loader was destroyed during the load: there will be no scene.
  bool IsLost() const;
  // Progress of the load in percent; 90 while the scene waits for its activation.
  int Progress() const;
  bool IsDone() const;
  // True when the load has ended without a scene.
  bool LoadFailed() const;
  // Lets a loaded scene activate; false when there is none.
  bool SetAllowActivate();
  void SetActiveScene();
  bool IsActiveScene() const;  // whether this scene is still the active one
  // Unloads the scene; one that hasn't activated yet is unloaded as soon as it has.
  void UnLoad(bool unloadScene);
  // For a scene that is no longer wanted while it loads: lets it activate, and calls once its load
  // is over, unless it was unloaded or wanted again before.
  void GiveUp(const Delegate<void()>& whenOver);

  void Handle_Completed(const Ref<AssetOperationHandle>& obj);
  engine::Routine waitSceneActive2UnLoad();

  std::string Location;
  bool bSetAllowActived = false;
  bool bSceneActived = false;
  BOOST_DESCRIBE_CLASS(AssetScene, (Object), (Location, bSetAllowActived, bSceneActived), (), ())

 private:
  Ref<SceneInstance> Instance() const;
  void Await(const Delegate<void()>& callback);  // none is fine

  Ref<AssetReference> sceneRef_;
  Ref<AssetOperationHandle> sceneInstance_;
  DelegateList<void()> userCallbacks_;
  Delegate<void()> givenUp_;
  bool isLoadScene_ = false;
};

}  // namespace client::Vorn::Res
