#pragma once
#include <vector>

#include "client/core/collections/index_obj.h"
#include "client/core/pools/life_of.h"
#include "client/presentation/baked/anim_type.h"
#include "client/scene/dynamic_actor.h"

namespace client {

class BulletItem;
class RoleAction;
class RoleEffectBase;
class RoleEffectShowItem;

// What an emitter's effects need to know of it.
struct EffectData {
  engine::Quat soldierRot;
  engine::Mat4 soldierMat;
  float enmyRadius = 0, angle = 0, initScale = 0;
  int isReDir = 0;  // 1 while the effects face another way than the shooter
};
BOOST_DESCRIBE_STRUCT(EffectData, (),
                      (soldierRot, soldierMat, enmyRadius, angle, initScale, isReDir))

// Fires the attack effects of one role as objects of their own, anew in each cycle of its animation. Told to
// stop, it stays until its last bullet has gone. For single roles: soldiers have Parallal::PEffectHub.
class RoleAnimEffect : public DynamicActor, public com::VORN::FastGeneric::IIndexObj {
 public:
  RoleAnimEffect();

  // The shooter
  void InitTrans(const Ref<TransAgent>& agent, float scale);
  void InitRoleId(int id);
  void InitArmId(int64_t uid);
  int64_t GetArmId() const;
  Ref<TransAgent> GetSoldierTrans() const;
  void SetSoldierDir(engine::Vec3 direction, float angle);  // the effects face another way
  void CloseSoldierDir();
  bool IsSoldierReDir() const;
  engine::Quat GetSoldierDir();
  void SetArmScale(float scale);
  void SetRoleAnimSpeed(float playSpeed);
  float GetEffectScale() const;
  float GetInitScale() const;
  void CollectEffectData(EffectData& data);

  // The enemy. A zero position changes nothing.
  void SetEnmyPos(engine::Vec3 position, int type, float radius);
  virtual engine::Vec3 GetEnmyPos() const;  // zero without one
  int GetTargetType() const;
  float GetEnmyPosOffect() const;  // how far from its centre bullets stop

  // The shooter began an animation with a cycle of so many seconds, at this offset. Nothing once the manager
  // has let go of the emitter: nobody would move its bullets.
  void ChangeAnim(AnimType type, float length, float offset, float itemSpeed, float playSpeed);
  void Tick(float deltaTime) override;
  // A hit effect; none when there are too many.
  Ref<RoleEffectShowItem> AddEndEffect(const std::string& path, engine::Vec3 place, float time,
                                       engine::Vec3 degrees, float scale);

  // Ends
  void TryClearEffect();                 // what may go at once
  void TryForceClearEffect(bool isAll);  // all, if asked for or if the role dies
  void SetRoleAnimEndLock();             // the enemy is lost: bullets finish alone
  virtual void Recieve();                // it stops
  void RecieveAll();                     // with its bullets
  void Disable() override;
  void Destroy() override;

  int16_t index() const override;
  void index(int16_t slot) override;

  int roleID = 0;
  AnimType anim = AnimType::AnimEnd;
  float allTime = 0, currTime = 0;  // of the cycle, in seconds
  float speed = 0;                  // stretches the times of all effects
  float animSpeed = 0;              // of its clock
  float angle = 0;                  // degrees by which starts are turned about the world's up
  int currLayer = 0;                // of the models
  BOOST_DESCRIBE_CLASS(RoleAnimEffect, (DynamicActor, com::VORN::FastGeneric::IIndexObj),
                       (roleID, anim, allTime, currTime, speed, animSpeed, angle, currLayer), (),
                       ())

 private:
  void StartNewEffect(float start, bool isFirstCycle);
  void TickItem(float seconds);

  int16_t index_ = -1;
  int64_t armId_ = -1;
  Ref<TransAgent> soldier_;
  engine::Quat soldierRot_ = engine::Quat::identity;  // the latest answer
  bool useChildForward_ = false;
  engine::Vec3 forward_;
  float initScale_ = 0, effectScale_ = 0;
  engine::Vec3 enmyPos_;
  float enmyRadius_ = 0;
  int enmyType_ = 0;
  Ref<RoleAction> currRoleAction_;
  std::vector<LifeOf<RoleEffectBase>> itemList_;  // in the order of their start
  bool isWaitToDisAble_ = false;
};

}  // namespace client
