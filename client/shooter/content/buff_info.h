#pragma once
#include <string>
#include <vector>

#include "client/core/object.h"

namespace client::Vorn::ShootingGame {

// Who gets a passive buff; any other value is the id of a character's configuration.
enum class EBuffTargetType {
  Self = 2,
  MainPlayer,
  Our,
  OurTower,
  MainPlayerAndTeam,
  Teammate,
  AllEnemy
};
BOOST_DESCRIBE_ENUM(EBuffTargetType, Self, MainPlayer, Our, OurTower, MainPlayerAndTeam, Teammate,
                    AllEnemy)

// What the rules tell of a buff.
struct BuffInfo {
  int id = 0;  // buffs of one hundred are a family
  int targetType = 0;
  int buffType = 0;    // 1 attributes, 2 shield, 5 no targets, 9 stunned
  float duration = 0;  // seconds; 0 for no end
  int maxStack = 1;
  float tickTime = 0;       // seconds
  bool firestTick = false;  // without a tick time: every frame
  std::vector<int> effectId;
  std::string audioPath;
  std::vector<double> args;
};
BOOST_DESCRIBE_STRUCT(BuffInfo, (),
                      (id, targetType, buffType, effectId, audioPath, duration, maxStack, tickTime,
                       firestTick, args))

}  // namespace client::Vorn::ShootingGame
