#pragma once
#include "client/battle/soldiers/actors/target_listeners.h"
#include "client/battle/soldiers/bullets/role_anim_effect.h"

namespace client {

class Soldier;

// A whole city fires like a single role. It aims at a soldier of the enemy army, and at the next
// one when he has gone. Only the rules make one, with RoleAnimEffectManager::SpwanCityEffectC; in
// each frame they call PreTick, Tick and AfterTick.
class CityAnimEffect : public RoleAnimEffect, public ITargetDisAble, public ITargetPosChange {
 public:
  CityAnimEffect();

  // Hangs the effect below the city.
  void InitObj(const Ref<engine::Transform>& parent, engine::Vec3 offect);
  // Uids of the city in its fight, and of the enemy army.
  void InitEnmyUid(int64_t uid, int64_t enmyUid);
  void PlayAnim();
  void ChangeMainEnemy(int64_t uid);

  void PreTick();
  void Tick();
  void AfterTick();

  void FindEnmySolider();
  void SetEnumPos();
  engine::Vec3 GetEnmyPos() const override;
  void TargetDisAble() override;
  void TargetPosChange(engine::Vec3 pos) override;

  void Recieve() override;
  void Destroy() override;
  Ref<engine::Transform> Root() const override;
  bool RootIsValid() const override;
  BOOST_DESCRIBE_CLASS(CityAnimEffect, (RoleAnimEffect, ITargetDisAble, ITargetPosChange), (), (),
                       ())

 private:
  void TurnTo(engine::Vec3 direction);
  void LeaveSoldier();

  Weak<engine::Transform> roleAnimParent_;                 // object of the effect, below the city
  Weak<engine::Transform> parent_;                         // the city that fires
  const Ref<TransAgent> parentAgent_ = New<TransAgent>();  // stands like the city, and aims
  int64_t uid_ = 0, enmyUid_ = 0;
  Ref<Soldier> enmyObj_;
  bool hasLostTarget_ = false;  // the city stopped firing as its target had gone
};

}  // namespace client
