#pragma once
#include <vector>

#include "client/battle/armies/build_fight_data.h"
#include "client/core/collections/live_map.h"
#include "client/scene/lactor.h"

namespace client {

class LArm;

// The fight of one army or castle: its main enemy, and who else fights it. An army
// turns to at most three of these others.
class LFight : public LActor {
 public:
  using Enemies = LiveMap<int64_t, bool>;  // uids of enemies, each with whether it is an army
  static constexpr int MostFurther = 3;

  LFight();

  void SetFightData(int64_t uid, bool isArm);
  void SetMainEnmy(int64_t uid, bool isArm);
  int64_t GetMainEnmyUid() const;
  bool GetMainEnmyIsArm() const;
  Ref<Enemies> GetEnemyList() const;

  void StartFight();  // tells the army that its fight has begun
  void EndFight();
  void ChangeMainEnmy(int64_t uid, bool isArm);
  void AddEnmyGroupList(const Ref<Enemies>& enemies);
  void AddEnmyGroupByEnemy(int64_t uid, bool isArm);
  void AddEnmyGroupToArm();
  void DeleteOtherEnemy(int64_t uid, bool tellArmy);

  // Sets how the buildings of an attacked castle fire back.
  void SetBuildData(const std::vector<BuildFightData>& data);
  void Disable() override;

  int64_t Uid = -1;
  bool isArm = false;
  int64_t mainEnemyUid = -1;
  bool mainEnemyIsArm = false;
  std::vector<BuildFightData> buildFightData;
  BOOST_DESCRIBE_CLASS(LFight, (LActor), (Uid, isArm, mainEnemyUid, mainEnemyIsArm, buildFightData),
                       (), ())

 private:
  Ref<LArm> Army() const;

  const Ref<Enemies> enemyList_ = New<Enemies>();
};

}  // namespace client
