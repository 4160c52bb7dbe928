#pragma once
#include "client/core/collections/live_list.h"
#include "client/shooter/layout/map_records.h"
#include "engine/scene/navigation.h"

namespace client::Vorn::ShootingGame {

// The running level's layout, and where one can go in it. The managers of the level's objects share
// these lists.
class MapInfo : public Object {
 public:
  MapInfo() = default;
  explicit MapInfo(const Ref<MapDynamicScriptObj>& config);

  bool CanGridPasses(int gridX, int gridY, int moveType, bool ignoreBorder) const;
  engine::Vec3 GetRandomPosForCharacter(int moveType) const;
  // Where a move ends that slides along walls. True when a wall was in the way.
  bool FixTargetPosition(engine::Vec3 pivot, float radius, engine::Vec3 targetPos, int moveType,
                         bool ignoreBorder, Out<engine::Vec3> position) const;
  // Follow a straight line along the ground. True when something stops it; `pos` is where it ends.
  bool GetPosByRay(engine::Vec3 pivot, engine::Vec3 targetPos, Out<engine::Vec3> pos) const;
  bool CheckPosByRay(engine::Vec3 pivot, engine::Vec3 targetPos) const;
  // Follow a straight line through the air. True when it meets a wall.
  bool CheckBoxColliderByRay(engine::Vec3 pivot, engine::Vec3 direction, float maxDistance,
                             Out<engine::Vec3> pos, Out<engine::Vec3> normal,
                             Out<std::string> tag) const;
  bool CheckBoxColliderByRay(engine::Vec3 pivot, engine::Vec3 direction, float maxDistance,
                             Out<engine::Vec3> pos) const;
  bool CheckPosCanBeReached(engine::Vec3 point, engine::Vec3 targetPos);
  // The next corner on the way to a goal, at height 0. False when there is no way; `pos` is the
  // start then.
  bool FindPath(engine::Vec3 point, engine::Vec3 targetPos, Out<engine::Vec3> pos);

  Ref<LevelInfo> levelInfo;
  Ref<LiveList<Ref<MapDynamicObjectGroup>>> groupList;
  Ref<LiveList<Ref<MapDynamicObstacle>>> obstacleList;
  Ref<LiveList<Ref<MapDynamicView>>> viewList;
  Ref<LiveList<Ref<MapDynamicCollider>>> colliderList;
  Ref<LiveList<Ref<MapDynamicUnit>>> unitList;
  BOOST_DESCRIBE_CLASS(MapInfo, (Object),
                       (levelInfo, groupList, obstacleList, viewList, colliderList, unitList), (),
                       ())

 private:
  // The path of a search, kept so that its memory serves the next one.
  engine::NavigationPath path_;
};

}  // namespace client::Vorn::ShootingGame
