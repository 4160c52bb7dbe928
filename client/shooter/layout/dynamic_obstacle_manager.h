#pragma once
#include "client/core/scene_singleton.h"
#include "client/shooter/layout/map_info.h"

namespace client::Vorn::ShootingGame {

// Cuts the level's obstacles out of the ground that can be walked on.
class DynamicObstacleManager : public SceneSingleton<DynamicObstacleManager> {
 public:
  void DoAwake();
  void Init();
  void CreateObstacle(const Ref<MapDynamicObstacle>& obstacle);
  void UpdateObstacleEnable(const Ref<MapDynamicObstacle>& obstacle, bool enable);
  void SetObstacleEnable(int id, bool enable);
  void SetObstacleActive(int id, bool active);
  void DoUpdate();

  Ref<LiveList<Ref<MapDynamicObstacle>>> dynamicObstacles =
      New<LiveList<Ref<MapDynamicObstacle>>>();  // shared with the level's layout
  BOOST_DESCRIBE_CLASS(DynamicObstacleManager, (SceneSingleton<DynamicObstacleManager>),
                       (dynamicObstacles), (), ())
};

}  // namespace client::Vorn::ShootingGame
