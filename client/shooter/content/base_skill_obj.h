#pragma once
#include "client/shooter/content/skill_info.h"
#include "client/shooter/content/strikes.h"
#include "engine/math/math.h"

namespace client::Vorn::ShootingGame {

class DamageInfo;

// A skill of a character: from its slot, from its cooldown, through its run to its end. Each kind is a class of its
// own. An object runs once; a fresh one takes its place with the full cooldown.
//
// A kind reads from top to bottom as what happens when:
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
  void CompleteAim();  // at somebody, when only a place or nothing was aimed at
  void LetGo();        // its caster, which may go on with something else
  int Consume() const;
  bool CheckNoConsume() const;  // by chance
  bool MoveToReleasePos();      // it is there, or has no goal

  Ref<SkillInfo> info = New<SkillInfo>();
  int skillClassType = 0;
  float timeElapsed = 0;  // seconds
  float CD = 0;           // seconds left
  bool isRunning = false, isFinish = false;
  float initialCD = 0;
  ChaLife caster, lockSkillTarget;
  engine::Vec3 releasePos;
  engine::Quat releaseRotate;
  Takings taken;
  BOOST_DESCRIBE_CLASS(BaseSkillObj, (Object),
                       (info, skillClassType, timeElapsed, CD, isRunning, isFinish, initialCD,
                        caster, lockSkillTarget, releasePos, releaseRotate),
                       (), ())

 protected:
  void PlayVoice() const;
  // The caster is busy with this skill, and with no other one, until it is let go.
  void Perform(int animation);
  void PerformAtGoal(int animation);  // and faces it
  void CompleteDirection();           // to the goal, when none was aimed at
  engine::Vec3 Goal() const;          // where it goes: a place, or to a target, else it stays here
  // It looks there until it is let go, whomever it has attacked, and wherever it runs meanwhile.
  void Face(engine::Vec3 way);
  void KeepBusy();
  void Perform(const Ref<ChaState>& performer, int animation);  // who helps the caster
  void Stop(const Ref<ChaState>& performer);  // unless it does something else by now
  void Finish();                              // and the caster may go on
  bool CasterLives();                         // else the skill ends
  bool Approach();  // walks into reach before the time begins; true from then on
  bool IsStuck();   // on its way, for a second of such frames

  // Its time. Each moment is met once, in the frame that reaches it, and the moment 0 in the first one.
  void Advance(float deltaTime);
  bool At(float moment) const {
    LUA_METHOD(At, moment);
    return before_ < moment && moment <= timeElapsed;
  }
  float Within(float begin, float end) const;  // seconds of this frame that lie between both
  void Restart();  // for the next phase, whose moment 0 is the next frame's
  // An effect that shows what comes at that moment. It goes at once when the skill ends before.
  void Announce(float moment, const Ref<EffectEntity>& effect);

  // Whom its caster fights, or fought when it was last there: some skills outlast it.
  Side Foes() const;
  // What it hits with, by its configuration, as strong as its caster is, or was when it was last there. Nobody's
  // hits wake none of the caster's buffs and skills.
  Strike Blow() const;
  virtual Strike NobodysBlow() const;

 private:
  bool begun_ = false;
  mutable Side foes_;
  Ref<PropertyInfo> strength_;
  float before_ = -1;       // the time of the last frame
  engine::Vec3 lastPlace_;  // on the way,
  float stood_ = 0;         // and for how long it has been there
};

}  // namespace client::Vorn::ShootingGame
