#pragma once
#include "client/core/scene_singleton.h"
#include "client/shooter/layout/map_info.h"

namespace client::Vorn::ShootingGame {

// Watches the level's trigger areas: where the main player enters, stays and leaves.
class DynamicColliderManager : public SceneSingleton<DynamicColliderManager> {
 public:
  void DoAwake();
  void DoUpdate();
  void SetColliderEnable(int id, bool enable);
  void SetColliderActive(int id, bool active);
  // The area with this id; none while it is switched off.
  Ref<MapDynamicCollider> GetColliderById(int id) const;
  Ref<MapDynamicCollider> CreateNewCollider(bool isEnable, engine::Vec3 position,
                                            engine::Quat rotation, engine::Vec3 scale, Shape shape);

  Ref<LiveList<Ref<MapDynamicCollider>>> dynamicColliders =
      New<LiveList<Ref<MapDynamicCollider>>>();  // shared with the level's layout
  BOOST_DESCRIBE_CLASS(DynamicColliderManager, (SceneSingleton<DynamicColliderManager>),
                       (dynamicColliders, _colliderId), (), ())

 private:
  int _colliderId = 0;  // highest id so far
};

}  // namespace client::Vorn::ShootingGame
