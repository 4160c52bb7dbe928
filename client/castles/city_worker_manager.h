#pragma once
#include "client/castles/city_find_path.h"
#include "client/castles/city_role.h"

namespace client {

// Leads the people of one player's city, whom WorkerManager owns. Cells are those of the building
// grid. Only the player's own city has ways. A uid that isn't here is ignored; questions about it
// have neutral answers.
class CityWorkerManager : public Object {
 public:
  CityWorkerManager(int64_t castleId, const Ref<engine::Transform>& cityRoot, bool isMySelf,
                    const Ref<CityBuildingBuilder::Table>& buildings);

  // The city's ground, as the castle tells of it
  void InitPathsData(int cityLength);
  void OnBuildingChange();
  // A way through the city; empty without ways.
  std::vector<engine::Vec3> GetPathList(int begin, int end) const;
  void DebugPath(int begin, int end) const;
  int GetRandomWalkIndex() const;  // a cell where somebody may stroll to; -1 without ways
  void Disable();                  // the city goes, but its people stay

  // People come, show and go
  void SpawnCityRole(int64_t uid, int confid, const std::string& skinrole, int buildingIndex,
                     int model_id, int speed, engine::Vec3 scale, float offsetY,
                     engine::Vec2 indexOffset, float angleY);
  void DeleteCityRole(int64_t uid);
  Ref<CityRole> GetCityRole(int64_t uid) const;
  void SetWorkerActive(int64_t uid, bool visible);
  void SetWorkerQueue(int64_t uid, bool up);  // whether somebody is drawn over the buildings

  // Where people are, and where they go
  int GetRoleCurIndex(int64_t uid) const;
  bool GetWorkerPos(int64_t uid, Out<engine::Vec2> curPos) const;  // the person's place in the city
  bool GetWorkerWorldPos(int64_t uid, Out<engine::Vec3> curPos) const;
  // Sends somebody to a cell. The offset, in cells, moves the end of the way, and one building (or
  // -1) doesn't block it. False when nobody goes.
  bool workerMoveAction(int64_t uid, int endIndex, const Delegate<void()>& finishCb,
                        engine::Vec3 offsetVe3, int64_t ingoreBuildUid);
  void ImmediateMoveFinish(int64_t uid);
  void ResumeMove(int64_t uid);
  // Sends a servant on along his master's way, or stops him with his master.
  void TrackMaster(int64_t uid, int64_t masterId);
  void UpdateRoleAngle(int64_t uid, engine::Vec3 angle);
  void UpdateRoleToUid(int64_t uid, int64_t targetUid);  // turns somebody towards another

  // What people do. While they idle or fight they stand.
  void PlayIdle(int64_t uid);
  void PlayIdleA(int64_t uid, const Delegate<void()>& finishCb);
  void PlayWalk(int64_t uid);
  void PlayAttack(int64_t uid);
  void PlayRunEnd(int64_t uid, const Delegate<void()>& finishCb);
  void PlayRunStart(int64_t uid, const Delegate<void()>& finishCb);
  void PlayDeath(int64_t uid, const Delegate<void()>& finishCb);
  void PlayDrill(int64_t uid, const Delegate<void()>& finishCb);
  void PlayDrillA(int64_t uid, const Delegate<void()>& finishCb);
  // Actions that only skinned models have
  void PlayMeshSkillIndex(int64_t uid, int index, const Delegate<void()>& finishCb);
  void PlayMotionAnimIndex(int64_t uid, int index, const Delegate<void()>& finishCb,
                           const Delegate<void()>& preparePlayCb);

  const int64_t castleId;
  const Weak<engine::Transform> cityRoot;
  const bool isMySelfCity;
  BOOST_DESCRIBE_CLASS(CityWorkerManager, (Object), (castleId, cityRoot, isMySelfCity), (), ())

 private:
  bool HasFreeWay(const Ref<CityRole>& role) const;

  OrderedMap<int64_t, LifeOf<CityRole>> cityRoles_;
  Ref<CityFindPath> findPathSys_;
};

}  // namespace client
