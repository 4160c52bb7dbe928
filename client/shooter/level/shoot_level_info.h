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
  int hp = 10000;  // life in ten-thousandths of all hit points
  int exp = 0;
  BOOST_DESCRIBE_CLASS(ShootMazeHeroStatus, (Object), (heroid, hero_lv, hp, exp), (), ())
};

}  // namespace client

namespace client::Vorn::ShootingGame {

// What the rules tell of a level that they want to begin.
class ShootLevelInfo : public Object {
 public:
  int id = 0;
  bool auto_ = false;  // the level may be fought automatically
  std::string scenePath;
  int maxTime = std::numeric_limits<int>::max();  // seconds until the level is lost
  int power = 0;  // power points at the start; below 0: the usual ones
  std::string mapInfoConfigPath, mapEventConfigPath, navmeshDataPath, boxcolliderPath;
  std::string secenVoicePath, sceneMusicPath;
  float difficultyParam = 1;  // factor of the enemies' hit points
  float worldPowerHpPer = 0, worldPowerAtkPer = 0;
  std::vector<int> addPropertyIdList;
  std::vector<int> useWeaponsIdList;
  std::vector<int> heroIdList, heroLevelList;  // the main player is the first
  std::vector<std::vector<int>> heroSkillIdList;
  std::vector<int> heroSkillEvolveLevel, worldBuffList;
  std::vector<int> shootMazeBuffList;
  // How the heroes of a maze are; none outside a maze.
  Ref<LiveList<Ref<ShootMazeHeroStatus>>> shootMazeHeroStatuses;
  int shootWinTimes = 0;
  bool enablePhysics = false;
  std::optional<std::vector<int>> propertyIdList;
  int enemyId = 0;  // id of a buff that all enemies get
  std::optional<std::vector<int>> unlockWeaponPropertyIdList;
  static constexpr engine::Limit limits[] = {{"maxTime", engine::aboveZero},
                                             {"difficultyParam", engine::aboveZero}};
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
