#pragma once
#include "client/battle/soldiers/effects/hub_data_ptr.h"
#include "client/battle/soldiers/effects/p_object.h"
#include "client/presentation/baked/anim_type.h"
#include "client/scene/trans_agent.h"

namespace client::Parallal {

// An emitter's view on its record.
class PHubData : public PObject {
 public:
  explicit PHubData(const Ref<HubDataPtr>& dataptr);

  void Destroy() override;  // lets go of the record

  Ref<HubDataPtr> dataptr;
  BOOST_DESCRIBE_CLASS(PHubData, (PObject), (dataptr), (), ())

 protected:
  void InitData();
};

// Fires the attack effects of one soldier model. So far it only knows what it will need: there are no
// soldiers. Destroyed, it takes calls and does nothing.
class PEffectHub : public PHubData {
 public:
  explicit PEffectHub(const Ref<HubDataPtr>& dataptr);

  void Disable() override;

  // The shooter: its place, its model, the model's scale, and its role.
  void InitSoldier(const Ref<TransAgent>& agent, const Ref<engine::Transform>& model, float scale);
  void InitRoleId(int id);
  void InitArmId(int64_t uid);  // for the rules to fill
  void SetArmScale(float scale);
  void SetAnimSpeed(float playSpeed);
  // The part that shoots faces another way than the shooter, or no longer.
  void SetSoldierDir(engine::Vec3 forward, float angle);
  void CloseSoldierDir();
  void OnEnmyChange(int64_t uid, bool isArm, engine::Vec3 position, int type, float radius);

  // The shooter began a clip of so many seconds, at this offset.
  void ChangeAnim(AnimType type, float length, float offset, float clipSpeed, float playSpeed);

  int enmyType() const;
  int currLayer() const;  // of the models
  void currLayer(int layer);

  int roleId = 0;
  AnimType animType = AnimType::AnimEnd;  // the present clip
  float allTime = 0, currTime = 0;        // its length, and how much of it is over, in seconds
  float speed = 1, animSpeed = 1;         // the clip's own, and how fast it is played
  engine::Vec3 childForward;              // where the part that shoots faces
  BOOST_DESCRIBE_CLASS(PEffectHub, (PHubData),
                       (roleId, animType, allTime, currTime, speed, animSpeed, childForward), (),
                       ())

 private:
  Ref<TransAgent> soldierTrans_;
  Weak<engine::Transform> trans_;
  int enmyType_ = 0, currLayer_ = 0;
};

// Fires those of a building, when its castle is attacked.
class PCityEffectHub : public PEffectHub {
 public:
  explicit PCityEffectHub(const Ref<HubDataPtr>& dataptr);
  BOOST_DESCRIBE_CLASS(PCityEffectHub, (PEffectHub), (), (), ())
};

}  // namespace client::Parallal
