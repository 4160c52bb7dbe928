#pragma once
#include <vector>

#include "client/battle/soldiers/effects/hub_data_ptr.h"
#include "client/battle/soldiers/effects/p_object.h"
#include "client/presentation/baked/anim_type.h"
#include "client/scene/trans_agent.h"

namespace client {

class AttachObj;
class BulletItem;
class RoleAction;

namespace Parallal {

class PEffect;

// An emitter's view on its record.
class PHubData : public PObject {
 public:
  explicit PHubData(const Ref<HubDataPtr>& dataptr);

  void Destroy() override;  // lets go of the record
  // The record has moved to another slot, or another record takes its place.
  virtual void OnIndexChange(const Ref<HubDataPtr>& newPtr);

  Ref<HubDataPtr> dataptr;
  BOOST_DESCRIBE_CLASS(PHubData, (PObject), (dataptr), (), ())

 protected:
  void InitData();
  void SetDataPtr(const Ref<HubDataPtr>& newPtr);
  // Goes on with a copy of the record, so that effects that were let go keep reading
  // the old one as it is now.
  void UseNewDataBlock();
};

// Fires the attack effects of one soldier's model. In each cycle of a clip it fires those
// that the role has for it; lasting ones show for as long as the clips ask for them.
// Effects that it lets go finish alone. A destroyed emitter takes calls and does nothing.
class PEffectHub : public PHubData {
 public:
  explicit PEffectHub(const Ref<HubDataPtr>& dataptr);

  void Enable() override;
  void Disable() override;  // lets go of all effects
  void Destroy() override;
  void Tick(float deltaTime) override;
  void OnIndexChange(const Ref<HubDataPtr>& newPtr) override;

  // The shooter: its place, its model, the model's scale, and its role.
  void InitSoldier(const Ref<TransAgent>& agent, const Ref<engine::Transform>& model, float scale);
  void InitTrans(const Ref<TransAgent>& agent, float scale);
  void InitRoleId(int id);
  void InitArmId(int64_t uid);  // does nothing until the rules replace it
  void SetArmScale(float scale);
  void SetAnimSpeed(float playSpeed);
  Ref<TransAgent> GetSoldierTrans() const;
  // Tells that the part that shoots faces another way than the shooter, or no longer does.
  void SetSoldierDir(engine::Vec3 forward, float angle);
  void CloseSoldierDir();

  // The target of the emitter's effects.
  void OnEnmyChange(int64_t uid, bool isArm, engine::Vec3 position, int type, float radius);
  virtual engine::Vec3 GetEnmyPos() const;
  float GetEnmyRadius() const;
  int enmyType() const;  // the target's kind, by which hit effects are chosen

  // The shooter has begun a clip, which takes `length` seconds, at this offset; or he
  // plays none any more.
  void ChangeAnim(AnimType type, float length, float offset, float clipSpeed, float playSpeed);
  void CloseAnim();

  // The effects that this emitter has fired.
  void Attach(const Ref<PEffect>& eft);
  void Detach(const Ref<PEffect>& eft);
  void DetachAllCommon();  // lets go of all but the lasting ones
  void LoseTarget();       // flying effects go on to where the target was
  // Shows a hit effect on what was hit. With `isLaster` it stays until somebody ends
  // it. None when there is no room.
  Ref<PEffect> AddEndEffect(const Ref<AttachObj>& attachObj, engine::Vec3 position, bool isLaster);
  float scaleTime() const;  // seconds by which the effects' clocks went on in this frame
  int currLayer() const;    // the layer of the effects' models
  void currLayer(int layer);

  int roleId = 0;
  AnimType animType = AnimType::AnimEnd;  // the clip that the shooter plays
  float allTime = 0, currTime = 0;  // the clip's length, and how much of it is over, in seconds
  float speed = 1, animSpeed = 1;   // the clip's own speed, and how fast it is played
  engine::Vec3 childForward;        // direction in which the part that shoots faces
  BOOST_DESCRIBE_CLASS(PEffectHub, (PHubData),
                       (roleId, animType, allTime, currTime, speed, animSpeed, childForward), (),
                       ())

 private:
  using Effects = std::vector<Ref<PEffect>>;

  void FollowSoldier();
  bool TargetIsZero() const;
  void StartNewEffect(float start, bool isLowPass);
  void StartEffect(const Ref<BulletItem>& confItem, float start);
  void TrySwapLastEffect(float start);
  void StopWithoutLastEffect(float start);
  void PlayNewLastEffect(float start);
  bool IsExistLastEffect(const Ref<BulletItem>& item) const;  // whether this lasting effect shows
  // Whether the present clip has this lasting effect.
  bool IsExistCurrActConf(const Ref<BulletItem>& item) const;
  void DetachAllLast();
  void DetachAll();
  void LetGo(Effects effects);

  Ref<TransAgent> soldierTrans_;
  Weak<engine::Transform> trans_;
  int enmyType_ = 0, currLayer_ = 0;
  float scaleTime_ = 0;
  bool lacksTarget_ = false;        // endless effects wait for the next target
  Ref<RoleAction> currRoleAction_;  // effects of the present clip, if the role has any
  Effects relatedList_, lastList_;  // common and lasting effects
};

}  // namespace Parallal
}  // namespace client
