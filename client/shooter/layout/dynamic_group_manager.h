#pragma once
#include "client/core/scene_singleton.h"
#include "client/shooter/layout/map_info.h"

namespace client::Vorn::ShootingGame {

// Switches whole groups of the level's objects on and off.
class DynamicGroupManager : public SceneSingleton<DynamicGroupManager> {
 public:
  void DoAwake();
  void InitGroup();
  void SetGroupEnable(const Ref<MapDynamicObjectGroup>& group, bool enable);
  void SetGroupEnable(int id, bool enable);
  Ref<MapDynamicObjectGroup> GetObjGroupById(int groupId) const;
  engine::Vec3 GetWorldPosById(int id) const;
  Ref<MapDynamicObjectGroup> CreateNewObjGroup(bool isEnable, engine::Vec3 position,
                                               engine::Quat rotation, engine::Vec3 scale);

  Ref<LiveList<Ref<MapDynamicObjectGroup>>> dynamicGroups =
      New<LiveList<Ref<MapDynamicObjectGroup>>>();  // shared with the level's layout
  BOOST_DESCRIBE_CLASS(DynamicGroupManager, (SceneSingleton<DynamicGroupManager>),
                       (dynamicGroups, _groupId), (), ())

 private:
  int _groupId = 0;  // highest id so far
};

}  // namespace client::Vorn::ShootingGame
