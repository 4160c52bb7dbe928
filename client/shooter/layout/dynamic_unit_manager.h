#pragma once
#include <unordered_map>

#include "client/core/scene_singleton.h"
#include "client/shooter/layout/map_info.h"

namespace engine {
class Camera;
}

namespace client::Vorn::ShootingGame {

class ChaState;

// A row of a drop table, as the rules tell it: something that a dead enemy may leave behind.
struct DropInfo {
  int itemType = 0;  // kind of the drop: 1 weapon, 2 item, 3 melee weapon, 4 power
  int itemId = 0;
  int count = 1;
  int dropType = 0;    // 0: one of all such rows drops, by weight; 1: the row has its own chance
  int weight = 10000;  // weight, or chance in ten-thousandths
  static constexpr engine::Limit limits[] = {{"itemType", 0, 4}, {"dropType", 0, 1}, {"weight", 0}};
};
BOOST_DESCRIBE_STRUCT(DropInfo, (), (itemType, itemId, count, dropType, weight))

// Lets enemies be born where the level's layout wants them, and drop things when they die.
class DynamicUnitManager : public SceneSingleton<DynamicUnitManager> {
 public:
  void DoAwake();
  void PreLoad();
  bool PreloadFinish() const;
  void DoUpdate(float deltaTime);

  void NormalBorn(const Ref<MapDynamicUnit>& unit, float deltaTime);
  void RoguelikeBorn(const Ref<MapDynamicUnit>& unit, int aliveNum, float deltaTime);
  void CalCameraViewPort(const Ref<engine::Camera>& camera, Out<engine::Vec3> center,
                         Out<engine::Vec2> size) const;
  engine::Vec3 GetBornPosAverage(engine::Vec3 center, engine::Vec3 forward);
  void UnitBorn(const Ref<MapDynamicUnit>& unit, engine::Vec3 pos, float degree);
  // Lets the first enemy of an object group's first nest be born, unless one of the nest lives.
  void UnitBorn(int groupId);

  void SetUnitActive(int id, bool active);
  void SetUnitEnable(int id, bool enable);
  void SetUnitGroupEnable(int unitGroupId, bool enable);
  bool IsUnitDead(int unitId) const;
  bool IsUnitGroupDead(int unitGroupId) const;
  bool HasUnitGroupFallen(int unitGroupId) const;
  Ref<ChaState> GetUnitById(int unitId) const;  // the first enemy of a nest, while it lives
  void UpdateUnitPos(int unitId, engine::Vec3 newPos);

  void CheckDrop(const Ref<MapDynamicUnit>& unit, const Ref<ChaState>& chaState);
  std::vector<DropInfo> GetDropConfig(int dropId);
  void DropItem(DropInfo dropInfo, const Ref<ChaState>& chaState);

  Ref<LiveList<Ref<MapDynamicUnit>>> dynamicUnits =
      New<LiveList<Ref<MapDynamicUnit>>>();  // shared with the level's layout
  BOOST_DESCRIBE_CLASS(DynamicUnitManager, (SceneSingleton<DynamicUnitManager>),
                       (dynamicUnits, _preloadCount, DropConfig, stepList), (), ())

 private:
  void UpdateUnit(const Ref<MapDynamicUnit>& unit, float deltaTime);
  void BornAt(const Ref<MapDynamicUnit>& unit, int place);

  int _preloadCount = 0;
  std::unordered_map<int, std::vector<DropInfo>> DropConfig;  // drop tables by id
  std::vector<int> stepList;  // directions that waves haven't taken yet in this frame
};

}  // namespace client::Vorn::ShootingGame
