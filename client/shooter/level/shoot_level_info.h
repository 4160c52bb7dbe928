#pragma once
#include <limits>
#include <string>
#include <vector>

#include "client/core/collections/live_list.h"

namespace client {

// How a hero comes out of one level of a maze and into the next.
class ShootMazeHeroStatus : public Object {
 public:
  int heroid = 0;
  int hero_lv = 1;
  int hp = 10000;  // ten-thousandths
  int exp = 0;
  BOOST_DESCRIBE_CLASS(ShootMazeHeroStatus, (Object), (heroid, hero_lv, hp, exp), (), ())
};

}  // namespace client

namespace client::Vorn::ShootingGame {

// The level that the rules want.
class ShootLevelInfo : public Object {
 public:
  int id = 0;
  bool auto_ = false;  // it may be fought automatically
  std::string scenePath;
  int maxTime = std::numeric_limits<int>::max();  // seconds
  int power = 0;                                  // at the start; below 0: as it is
  std::string mapInfoConfigPath, mapEventConfigPath, navmeshDataPath, boxcolliderPath;
  std::string secenVoicePath, sceneMusicPath;
  float difficultyParam = 1;  // the enemies' hit points
  float worldPowerHpPer = 0, worldPowerAtkPer = 0;
  std::vector<int> addPropertyIdList;
  std::vector<int> useWeaponsIdList;
  std::vector<int> heroIdList, heroLevelList;  // the main player first
  std::vector<std::vector<int>> heroSkillIdList;
  std::vector<int> heroSkillEvolveLevel, worldBuffList;
  std::vector<int> shootMazeBuffList;
  Ref<LiveList<Ref<ShootMazeHeroStatus>>> shootMazeHeroStatuses;  // none outside a maze
  int shootWinTimes = 0;
  bool enablePhysics = false;
  std::optional<std::vector<int>> propertyIdList;
  int enemyId = 0;  // a buff of all enemies
  std::optional<std::vector<int>> unlockWeaponPropertyIdList;
  BOOST_DESCRIBE_CLASS(ShootLevelInfo, (Object),
                       (id, auto_, scenePath, maxTime, power, mapInfoConfigPath, mapEventConfigPath,
                        navmeshDataPath, boxcolliderPath, secenVoicePath, sceneMusicPath,
                        difficultyParam, worldPowerHpPer, worldPowerAtkPer, addPropertyIdList,
                        useWeaponsIdList, heroIdList, heroLevelList, heroSkillIdList,
                        heroSkillEvolveLevel, worldBuffList, shootMazeBuffList,
                        shootMazeHeroStatuses, shootWinTimes, enablePhysics, propertyIdList,
                        enemyId, unlockWeaponPropertyIdList),
                       (), ())
};

}  // namespace client::Vorn::ShootingGame
