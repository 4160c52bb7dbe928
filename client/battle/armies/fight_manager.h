#pragma once
#include <unordered_map>

#include "client/core/module_manager.h"
#include "engine/math/math.h"

namespace client {

// Who fights whom. So far there are no fights: it answers what soldiers ask about their enemy.
class FightManager : public ModuleManager<FightManager> {
 public:
  // Whether this enemy of a unit is an army, not a castle.
  bool GetEnemyIsArm(int64_t uid, int64_t enemyUid) const;
  engine::Vec3 GetUidPos(int64_t uid, bool isArm) const;
  engine::Vec3 GetFrightDir(int64_t uid) const;  // from a unit to its main enemy, on the ground
  // The same on the screen, from the enemy to the unit; up and false without a fight.
  bool GetFrightSceneDir(int64_t uid, Out<engine::Vec2> dir) const;
  float GetCityAttackDis(int64_t uid);  // how far from a castle attackers stand
  BOOST_DESCRIBE_CLASS(FightManager, (ModuleManager<FightManager>), (), (), ())

 private:
  std::unordered_map<int64_t, float> cityFightSize_;  // by castle, asked once
};

}  // namespace client
