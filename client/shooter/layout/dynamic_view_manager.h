#pragma once
#include "client/assets/held_asset.h"
#include "client/core/scene_singleton.h"
#include "client/shooter/layout/map_info.h"

namespace client::Vorn::ShootingGame {

// Shows the models that decorate a level, and plays their animations.
class DynamicViewManager : public SceneSingleton<DynamicViewManager> {
 public:
  void DoAwake();
  void Init() override;
  void CreateView(const Ref<MapDynamicView>& view);
  bool PreloadFinish() const;  // all models have come, or failed
  // Adds a model with an object group of its own. The short form leaves rotation and scale to the
  // model.
  Ref<MapDynamicView> CreateNewView(bool isEnable, const std::string& path, engine::Vec3 position,
                                    engine::Quat rotation, engine::Vec3 scale);
  Ref<MapDynamicView> CreateNewView(bool isEnable, engine::Vec3 position, const std::string& path);
  void SetViewEnable(int id, bool enable);
  void SetViewActive(int id, bool active);
  // Plays an animation of a model, a ShootPreAniType. A model that can't perform has finished at
  // once.
  void PlayViewAnim(int id, int aniType, const Delegate<void()>& finishCallBack);
  void PlayBakeAnim(int id, int aniType, const Delegate<void()>& finishCallBack);
  engine::Vec3 GetWorldPosById(int id) const;
  void DoUpdate();

  Ref<LiveList<Ref<MapDynamicView>>> dynamicViews =
      New<LiveList<Ref<MapDynamicView>>>();  // shared with the level's layout
  BOOST_DESCRIBE_CLASS(DynamicViewManager, (SceneSingleton<DynamicViewManager>),
                       (dynamicViews, _viewId, _preloadCount), (), ())

 protected:
  void onDestroy() override;

 private:
  Ref<MapDynamicView> Add(bool isEnable, const std::string& path, engine::Vec3 position,
                          engine::Quat rotation, engine::Vec3 scale, bool keepsItsOwn);

  int _viewId = 2000;  // highest id so far
  int _preloadCount = 0;
  std::vector<HeldAsset> models_;
};

}  // namespace client::Vorn::ShootingGame
