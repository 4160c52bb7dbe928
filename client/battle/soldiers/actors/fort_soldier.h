#pragma once
#include "client/battle/soldiers/actors/soldier.h"

namespace client {

// A camp that fights. Unlike other soldiers it never turns to its enemy.
class FortSoldier : public Soldier {
 public:
  FortSoldier();

  void UpdateDir(engine::Vec3 dir) override;
  void FightLogicTick() override;
  BOOST_DESCRIBE_CLASS(FortSoldier, (Soldier), (), (), ())
};

// A soldier whose kind has no class of its own. He looks for no enemy and attacks at once.
class EffectSoldier : public Soldier {
 public:
  EffectSoldier();
  BOOST_DESCRIBE_CLASS(EffectSoldier, (Soldier), (), (), ())
};

}  // namespace client
