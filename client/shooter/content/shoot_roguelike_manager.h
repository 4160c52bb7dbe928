#pragma once
#include "client/core/collections/live_list.h"
#include "client/core/collections/live_map.h"
#include "client/core/scene_singleton.h"
#include "client/shooter/layout/dynamic_unit_manager.h"
#include "client/shooter/script/shoot_item.h"

namespace client::Vorn::ShootingGame {

struct RoguelikeLevel {
  int id = 0;
  int exp = 0;  // that completes it
};
BOOST_DESCRIBE_STRUCT(RoguelikeLevel, (), (id, exp))

// How the hero grows during a level. The rules choose what each step brings.
class ShootRoguelikeManager : public SceneSingleton<ShootRoguelikeManager> {
 public:
  void DoAwake();  // both for the rules to fill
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
  float GetInitalAbsorbItemRange();                       // of all items, as the rules set it
  std::optional<std::vector<DropInfo>> GetSpecialDrop();  // each table once

  Ref<LiveMap<int, int>> damageStatistics = New<LiveMap<int, int>>();  // by what dealt it
  // What the rules still have to answer: 1 a new level, 2 item 11.
  Ref<LiveList<int>> shootMazeEventList = New<LiveList<int>>();
  int _currLevel = 1, _currExp = 0;
  bool _pauseLevel = false;    // a new level waits for the rules
  float _absorbItemRange = 0;  // 0: not asked yet
  std::vector<RoguelikeLevel> _levelConfig;
  std::optional<std::vector<std::vector<DropInfo>>> dropList;
  int currDropIdx = 0;
  BOOST_DESCRIBE_CLASS(ShootRoguelikeManager, (SceneSingleton<ShootRoguelikeManager>),
                       (damageStatistics, shootMazeEventList, _currLevel, _currExp, _pauseLevel,
                        _absorbItemRange, _levelConfig, dropList, currDropIdx),
                       (), ())

 private:
  void Give(int buffId, int stack);  // to the player; 0: as it comes
};

}  // namespace client::Vorn::ShootingGame
