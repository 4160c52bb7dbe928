#pragma once
#include "client/shooter/content/skill_info.h"
#include "client/shooter/content/strikes.h"
#include "engine/math/math.h"

namespace client::Vorn::ShootingGame {

class DamageInfo;

// A skill of a character, from waiting for its cooldown through its run to its end. Each kind of
// skill is a class of its own. An object runs once; a fresh one takes its place with the full
// cooldown.
//
// The code of a kind reads from top to bottom as what happens when:
//
//   void SkillRadickActive::DoUpdate(float deltaTime) {
//     if (!CasterLives() || !Approach()) return;
//     Advance(deltaTime);
//     if (At(0)) Perform(1);
//     if (At(0.5f)) ...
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
  void CompleteAim();  // finds a target if only a place or nothing was aimed at
  void LetGo();        // lets the caster do something else
  int Consume() const;
  bool CheckNoConsume() const;  // by chance the skill costs no power
  bool MoveToReleasePos();      // walks to the goal; true when the caster is near enough

  Ref<SkillInfo> info = New<SkillInfo>();
  int skillClassType = 0;
  float timeElapsed = 0;  // seconds since the skill began
  float CD = 0;           // seconds until the skill can be used again
  bool isRunning = false, isFinish = false;
  bool leadsHome = false;  // takes the caster back to where the skill began
  float initialCD = 0;
  ChaLife caster, lockSkillTarget;
  engine::Vec3 releasePos;
  engine::Quat releaseRotate;
  Takings taken;
  BOOST_DESCRIBE_CLASS(BaseSkillObj, (Object),
                       (info, skillClassType, timeElapsed, CD, isRunning, isFinish, leadsHome,
                        initialCD, caster, lockSkillTarget, releasePos, releaseRotate),
                       (), ())

 protected:
  void PlayVoice() const;
  // Plays an animation of the caster, who is busy with this skill, and with no other one, until the
  // skill ends.
  void Perform(int animation);
  void PerformAtGoal(int animation);  // performs while the caster faces the goal
  void CompleteDirection();           // aims at the goal if no direction was aimed at
  engine::Vec3 Goal() const;          // place of the aim or the target, or of the caster
  // Turns the caster to a direction. It looks there until the skill ends, whomever it has attacked,
  // and wherever it runs meanwhile.
  void Face(engine::Vec3 way);
  void KeepBusy();
  // Lets a helper of the caster play an animation.
  void Perform(const Ref<ChaState>& performer, int animation);
  void Stop(const Ref<ChaState>& performer);  // does nothing if another skill has begun
  void Finish();                              // ends the skill, so the caster may do something else
  bool CasterLives();                         // without its caster the skill ends
  bool Approach();  // walks into reach, before the skill's time begins; true from then on
  bool IsStuck();   // the caster has stood still on its way for a second

  // Lets the skill's time go on. `At` is true once for each moment, in the frame that reaches it;
  // the moment 0, and all before it, come in the first frame.
  void Advance(float deltaTime);
  bool At(float moment) const {
    LUA_METHOD(At, moment);
    return before_ < std::max(moment, 0.0f) && moment <= timeElapsed;
  }
  float Within(float begin, float end) const;  // seconds of this frame between two moments
  void Restart();  // begins the time anew for the next phase, in the next frame
  // Takes an effect that announces what the skill does at this moment. The effect goes at once when
  // the skill ends before.
  void Announce(float moment, const Ref<EffectEntity>& effect);

  // The side that the caster fights, or fought when it was last there, since some skills outlast
  // their caster.
  Side Foes() const;
  // The hit that the skill deals by its configuration, as strong as the caster is, or was when it
  // was last there. `NobodysBlow` has no attacker, so it wakes none of the caster's buffs and
  // skills.
  Strike Blow() const;
  virtual Strike NobodysBlow() const;

 private:
  bool begun_ = false;
  mutable Side foes_;
  Ref<PropertyInfo> strength_;
  float before_ = -1;       // time of the skill in the last frame
  engine::Vec3 lastPlace_;  // place where the caster was last seen walking
  float stood_ = 0;         // seconds that the caster has been standing there
};

}  // namespace client::Vorn::ShootingGame
