#pragma once
#include "client/core/collections/live_list.h"
#include "client/core/collections/live_map.h"
#include "client/core/scene_singleton.h"
#include "client/shooter/core/dynamic_unit_manager.h"
#include "client/shooter/events/shoot_item.h"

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
  BOOST_DESCRIBE_CLASS(ShootRoguelikeManager, (SceneSingleton<ShootRoguelikeManager>),
                       (damageStatistics, shootMazeEventList), (), ())

 private:
  void Give(int buffId, int stack);  // to the player; 0: as it comes

  int currLevel_ = 1, currExp_ = 0;
  float absorbItemRange_ = 0;  // 0: not asked yet
  bool pauseLevel_ = false;    // a new level waits for the rules
  std::vector<RoguelikeLevel> levelConfig_;
  std::optional<std::vector<std::vector<DropInfo>>> dropList_;
  size_t currDropIdx_ = 0;
};

}  // namespace client::Vorn::ShootingGame
