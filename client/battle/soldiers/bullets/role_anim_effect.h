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

// What attack effects need to know of the emitter that fires them.
struct EffectData {
  engine::Quat soldierRot;
  engine::Mat4 soldierMat;
  float enmyRadius = 0, angle = 0, initScale = 0;
  int isReDir = 0;  // whether effects face another way than the shooter
};
BOOST_DESCRIBE_STRUCT(EffectData, (),
                      (soldierRot, soldierMat, enmyRadius, angle, initScale, isReDir))

// Fires the attack effects of one role as objects of their own, anew in each cycle of
// its animation. An emitter that was told to stop stays until its last bullet has gone.
// It is for single roles: soldiers have Parallal::PEffectHub.
class RoleAnimEffect : public DynamicActor, public com::VORN::FastGeneric::IIndexObj {
 public:
  RoleAnimEffect();

  // The role that shoots.
  void InitTrans(const Ref<TransAgent>& agent, float scale);
  void InitRoleId(int id);
  void InitArmId(int64_t uid);
  int64_t GetArmId() const;
  Ref<TransAgent> GetSoldierTrans() const;
  void SetSoldierDir(engine::Vec3 direction, float angle);  // makes the effects face another way
  void CloseSoldierDir();
  bool IsSoldierReDir() const;
  engine::Quat GetSoldierDir();
  void SetArmScale(float scale);
  void SetRoleAnimSpeed(float playSpeed);
  float GetEffectScale() const;
  float GetInitScale() const;
  void CollectEffectData(EffectData& data);

  // The role's enemy. A zero position changes nothing.
  void SetEnmyPos(engine::Vec3 position, int type, float radius);
  virtual engine::Vec3 GetEnmyPos() const;  // where the enemy is; zero without an enemy
  int GetTargetType() const;
  float GetEnmyPosOffect() const;  // how far from the enemy's centre bullets stop

  // The shooter has begun an animation, whose cycle takes `length` seconds, at this offset. Does
  // nothing once the manager has let go of the emitter, since nobody would move its bullets.
  void ChangeAnim(AnimType type, float length, float offset, float itemSpeed, float playSpeed);
  void Tick(float deltaTime) override;
  // Shows a hit effect. None when there are too many.
  Ref<RoleEffectShowItem> AddEndEffect(const std::string& path, engine::Vec3 place, float time,
                                       engine::Vec3 degrees, float scale);

  // How the emitter's effects end.
  void TryClearEffect();                 // ends the effects that may go at once
  void TryForceClearEffect(bool isAll);  // ends all effects if asked to, or if the role dies
  void SetRoleAnimEndLock();             // the enemy is lost, and flying bullets finish alone
  virtual void Recieve();                // the emitter stops
  void RecieveAll();                     // the emitter stops, and its bullets go
  void Disable() override;
  void Destroy() override;

  int16_t index() const override;
  void index(int16_t slot) override;

  int roleID = 0;
  AnimType anim = AnimType::AnimEnd;
  float allTime = 0, currTime = 0;  // seconds of the animation's cycle
  float speed = 0;                  // factor for the times of all effects
  float animSpeed = 0;              // how fast the emitter's clock goes
  float angle = 0;    // degrees by which starting points are turned about the world's up
  int currLayer = 0;  // the layer of the effects' models
  BOOST_DESCRIBE_CLASS(RoleAnimEffect, (DynamicActor, com::VORN::FastGeneric::IIndexObj),
                       (roleID, anim, allTime, currTime, speed, animSpeed, angle, currLayer), (),
                       ())

 private:
  void StartNewEffect(float start, bool isFirstCycle);
  void TickItem(float seconds);

  int16_t index_ = -1;
  int64_t armId_ = -1;
  Ref<TransAgent> soldier_;
  engine::Quat soldierRot_ = engine::Quat::identity;  // the latest answer of GetSoldierDir
  bool useChildForward_ = false;
  engine::Vec3 forward_;
  float initScale_ = 0, effectScale_ = 0;
  engine::Vec3 enmyPos_;
  float enmyRadius_ = 0;
  int enmyType_ = 0;
  Ref<RoleAction> currRoleAction_;
  std::vector<LifeOf<RoleEffectBase>> itemList_;  // effects in the order of their start
  bool isWaitToDisAble_ = false;
};

}  // namespace client
