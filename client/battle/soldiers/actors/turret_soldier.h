#pragma once
#include "client/battle/soldiers/actors/soldier.h"

namespace client {

// A vehicle that drives with its army while its upper part turns to the enemy and attacks.
class TurretSoldier : public Soldier {
 public:
  void Enable() override;
  void Disable() override;
  void ClearRef() override;
  void Tick(float deltaTime) override;
  void LoadEndPlayAnim() override;
  void PlayAttack() override;
  void SetToAttack(int64_t targetUid, int targetGroup) override;
  void SetToEndAttack() override;
  void FightLogicTick() override;
  bool SetFrightDir() override;
  // Turns the upper part by a share of the way. True when it has arrived.
  bool SetChildToEndDir(engine::Vec3 dir, float rate);
  BOOST_DESCRIBE_CLASS(TurretSoldier, (Soldier), (), (), ())

 protected:
  TurretSoldier();

 private:
  void TurnBody();

  engine::Vec3 childStartDir_;           // direction in which the upper part points
  AnimType childAnim_ = AnimType::None;  // the upper part's attack, until the model has come
  bool turnToNormal_ = false;            // whether the upper part turns back to the body
};

// A tank, which consists of a body and a turret.
class HalfBodySoldier : public TurretSoldier {
 public:
  HalfBodySoldier();
  BOOST_DESCRIBE_CLASS(HalfBodySoldier, (TurretSoldier), (), (), ())
};

// A vehicle with an upper part that turns.
class EnginSoldier : public TurretSoldier {
 public:
  EnginSoldier();
  BOOST_DESCRIBE_CLASS(EnginSoldier, (TurretSoldier), (), (), ())
};

}  // namespace client
