#pragma once
#include <boost/describe/enum.hpp>

namespace client {

// The kinds of soldiers, and so what a place in a formation is for.
enum class SoldierType {
  Infantry = 1,
  Aircraft = 2,
  Armor = 3,
  Truck = 4,
  MonsterCamp = 6,
  Hero = 7,
  BigBattleInfantry = 9,
  BigBattleAircraft = 10,
  BigBattleArmor = 11,
  BigBattleTruck = 12,
  Fly = 14,
  Zombie = 15
};
BOOST_DESCRIBE_ENUM(SoldierType, Infantry, Aircraft, Armor, Truck, MonsterCamp, Hero,
                    BigBattleInfantry, BigBattleAircraft, BigBattleArmor, BigBattleTruck, Fly,
                    Zombie)

}  // namespace client
