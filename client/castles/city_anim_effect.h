#pragma once
#include "client/battle/soldiers/actors/target_listeners.h"
#include "client/battle/soldiers/bullets/role_anim_effect.h"

namespace client {

class Soldier;

// A whole city fires like a single role. It aims at a soldier of the enemy army, and at the next one when he
// has gone. Only the rules make one, with RoleAnimEffectManager::SpwanCityEffectC; in each frame they call
// PreTick, Tick and AfterTick.
class CityAnimEffect : public RoleAnimEffect, public ITargetDisAble, public ITargetPosChange {
 public:
  CityAnimEffect();

  void InitObj(const Ref<engine::Transform>& parent, engine::Vec3 offect);  // below the city
  void InitEnmyUid(int64_t uid, int64_t enmyUid);  // the city's in its fight, and the army's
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

  Weak<engine::Transform> roleAnimParent_;                 // below the city
  Weak<engine::Transform> parent_;                         // the city
  const Ref<TransAgent> parentAgent_ = New<TransAgent>();  // stands like the city, and aims
  int64_t uid_ = 0, enmyUid_ = 0;
  Ref<Soldier> enmyObj_;
  bool hasLostTarget_ = false;  // it stopped firing for that
};

}  // namespace client
