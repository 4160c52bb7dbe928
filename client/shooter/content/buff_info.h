#pragma once
#include <string>
#include <vector>

#include "client/core/object.h"

namespace client::Vorn::ShootingGame {

// Who gets a passive buff. Any other value is the id of a character's configuration.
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
  int id = 0;  // buffs with the same id / 100 are a family
  int targetType = 0;
  int buffType = 0;    // kind of the buff: 1 attributes, 2 shield, 5 finds no targets, 9 stunned
  float duration = 0;  // seconds that the buff lasts; 0: it has no end
  int maxStack = 1;
  float tickTime = 0;       // seconds between two effects of the buff
  bool firestTick = false;  // whether a buff without `tickTime` acts in every frame
  std::vector<int> effectId;
  std::string audioPath;
  std::vector<double> args;

  std::string slip() const;
};
BOOST_DESCRIBE_STRUCT(BuffInfo, (),
                      (id, targetType, buffType, effectId, audioPath, duration, maxStack, tickTime,
                       firestTick, args))

}  // namespace client::Vorn::ShootingGame
