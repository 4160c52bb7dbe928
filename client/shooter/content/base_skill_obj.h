#pragma once
#include "client/shooter/content/skill_info.h"
#include "client/shooter/core/cha_life.h"
#include "engine/math/math.h"

namespace client::Vorn::ShootingGame {

class DamageInfo;

// A skill of a character: from its slot, from its cooldown, through its run to its end. Each kind is a class of its
// own. An object runs once; a fresh one takes its place with the full cooldown.
class BaseSkillObj : public Object {
 public:
  virtual void DoStart();
  virtual void DoUpdate(float deltaTime);
  virtual void OnHitBefore(const Ref<DamageInfo>& damageInfo);
  virtual void OnBeHurtBefore(const Ref<DamageInfo>& damageInfo);
  virtual void DoDestroy();
  virtual bool MeetConditions();

  void Init(const Ref<ChaState>& chaState, const Ref<SkillInfo>& info, int skillClassType,
            bool initial);
  void Init(const Ref<ChaState>& chaState, const Ref<SkillInfo>& info);
  void CopyData(const Ref<BaseSkillObj>& skillObj);
  void SetReleaseData(const Ref<ChaState>& lockSkillTarget, engine::Vec3 releasePos,
                      engine::Quat releaseRotate);
  int Consume() const;
  bool CheckNoConsume() const;  // by chance
  bool MoveToReleasePos();      // it is there

  Ref<SkillInfo> info = New<SkillInfo>();
  int skillClassType = 0;
  float timeElapsed = 0;  // seconds
  float CD = 0;           // seconds left
  bool isRunning = false, isFinish = false;
  float initialCD = 0;
  ChaLife caster, lockSkillTarget;
  engine::Vec3 releasePos;
  engine::Quat releaseRotate;
  BOOST_DESCRIBE_CLASS(BaseSkillObj, (Object),
                       (info, skillClassType, timeElapsed, CD, isRunning, isFinish, initialCD,
                        caster, lockSkillTarget, releasePos, releaseRotate),
                       (), ())

 protected:
  void PlayVoice();
};

}  // namespace client::Vorn::ShootingGame
