#pragma once
#include "client/core/collections/live_list.h"
#include "client/core/collections/live_map.h"
#include "client/core/scene_singleton.h"
#include "client/shooter/layout/dynamic_unit_manager.h"
#include "client/shooter/script/shoot_item.h"

namespace client::Vorn::ShootingGame {

struct RoguelikeLevel {
  int id = 0;
  int exp = 0;  // experience that completes the level
};
BOOST_DESCRIBE_STRUCT(RoguelikeLevel, (), (id, exp))

// How the hero grows during a run: experience, levels, buffs. The rules choose what each level
// brings.
class ShootRoguelikeManager : public SceneSingleton<ShootRoguelikeManager> {
 public:
  void DoAwake();  // this method and the next one do nothing until the rules replace them
  void DoUpdate();
  int CurrLevel() const;
  int CurrExp() const;
  float CurrExpProgress();
  std::optional<RoguelikeLevel> GetLevelInfo(int level);
  void SendInfoToLua();
  void SetLevelExp(int level, int exp);
  void AddExp(int addExp);
  void LevelUp();
  void MazeGetItem(const Ref<ShootItem>& item);
  void GetBloodPackage();
  void AddBuff(int buffId);
  void AddBuff(int buffId, int stack);
  void AddDamageStatistics(int id, int damage);
  Ref<LiveMap<int, int>> GetDamageStatistics() const;
  float GetInitalAbsorbItemRange();  // how near items must be to be picked up, as the rules say
  std::optional<std::vector<DropInfo>> GetSpecialDrop();  // answers each table of drops once

  Ref<LiveMap<int, int>> damageStatistics = New<LiveMap<int, int>>();  // damage by what dealt it
  // What the rules still have to answer: 1 the hero has completed a level, 2 he has found a chest.
  Ref<LiveList<int>> shootMazeEventList = New<LiveList<int>>();
  int _currLevel = 1, _currExp = 0;
  bool _pauseLevel = false;    // a completed level waits for the rules
  float _absorbItemRange = 0;  // radius in which items are picked up; 0 until the rules were asked
  std::vector<RoguelikeLevel> _levelConfig;
  std::optional<std::vector<std::vector<DropInfo>>> dropList;
  int currDropIdx = 0;
  BOOST_DESCRIBE_CLASS(ShootRoguelikeManager, (SceneSingleton<ShootRoguelikeManager>),
                       (damageStatistics, shootMazeEventList, _currLevel, _currExp, _pauseLevel,
                        _absorbItemRange, _levelConfig, dropList, currDropIdx),
                       (), ())

 private:
  void Give(int buffId, int stack);  // gives the player a buff; a `stack` of 0 is the usual one
};

}  // namespace client::Vorn::ShootingGame
