#pragma once
#include "client/presentation/baked/anim_type.h"
#include "client/presentation/baked/imodel_recovery.h"
#include "client/presentation/baked/play_interfaces.h"
#include "client/scene/trans_agent.h"
#include "engine/motion/tween.h"

namespace client {

namespace Parallal {
class PEffectHub;
}
class SpriteBakerAnimController;

// The role that a baked model plays: a soldier, a worker, an animal. Turns commands
// such as "attack" into clips of the player on its first child, and fires the effects
// that belong to them. Without a player commands do nothing. A dead role takes no
// commands but those that name a clip themselves.
class BakeRoleController : public engine::Component,
                           public Vorn::Anim::IPlayAttack,
                           public Vorn::Anim::IPlayAttackUp,
                           public Vorn::Anim::IPlayAttackFollow,
                           public Vorn::Anim::IPlayFollowAttackUp,
                           public Vorn::Anim::IPlayDeath,
                           public Vorn::Anim::IPlayToSetToTransparent,
                           public Vorn::Anim::IPlayIdle,
                           public Vorn::Anim::IPlayRun,
                           public Vorn::Anim::IPlayResetAlpha,
                           public Vorn::Anim::IPlayRunEnd,
                           public Vorn::Anim::IPlayRunStart,
                           public Vorn::Anim::IPlayAlert,
                           public Vorn::Anim::IPlayIdleB,
                           public Vorn::Anim::IPlayIdleC,
                           public Vorn::Anim::IPlayHit,
                           public IModelRecovery,
                           public Vorn::Anim::IPlayWalk {
 public:
  // Lets a role take the model. `renderQueue` is added to the queues of the model's
  // materials; -1 leaves them alone.
  bool Init(int roleId, int renderQueue);
  void InitRoleAnim(const Ref<TransAgent>& trans);  // the role's place, from which effects start
  void RoleAnimEffectUid(int64_t uid);
  void SetModelUid(int uid);
  int GetModelUID() const override;
  void SetMySelf(bool isMyself);
  bool IsMySelf() const;
  float scale() const;  // the model's scale

  // Where the role's effects fly, and how they look.
  void SetEnmyPos(int64_t uid, bool isArm, engine::Vec3 position, int target, float offect);
  void SetLayer(int layer);
  void SetSoldierScale(float armScale);
  void SetSoldierSpeed(float speed);

  // Commands to the role. `isOffect` lets the clip start anywhere, if the role's clips may.
  void Idle(bool isOffect, bool playEffect) override;
  void IdleA(bool isOffect, bool playEffect);
  void IdleB() override;
  void IdleC() override;
  void Alert() override;
  void Hit() override;
  void Run() override;
  void PlayRunStart() override;
  void PlayRunEnd() override;
  void Walk(bool playEffect);
  void SlowWalk() override;
  void Attack() override;
  void AttackFollow() override;
  void PlayAttackUp() override;
  void PlayFollowAttackUp() override;
  void NewGuidePlayAnim(AnimType type);
  void PlayAnim(AnimType type, int offset, AnimLayer layer, bool playEffect);
  AnimType GetCurrAnimType() const;
  bool IsAnimAvailable(AnimType type) const;
  float GetPlayTime(AnimType type) const;
  void Tick(float deltaTime);  // called in each frame by whoever owns the role
  void SetRoleAnimEndLock();   // the enemy is lost, and flying effects go on to where he was

  // Splits the model into two parts, or joins them. While it is split, commands mean its body.
  void SetUpAndDownPart(bool isUpAndDown);
  bool ChildToAttack(AnimType type);
  void SetChildForward(float angle);                        // turns the child part, in degrees
  void SetChildForward(engine::Vec3 forward, float angle);  // turns the child part's effects
  void CloseChilForward();

  // How the model fades. The callbacks come once, if at all.
  void Death(const Delegate<void()>& callback) override;
  void ToSetToTransparent(float start, float end, float time, const Delegate<void()>& back,
                          const Delegate<void()>& unload) override;
  void RepareAlpha();
  void SetAlpha(float alpha);
  void ResetAlpha() override;

  // How the model looks.
  void SetSelectEffect(bool isSelect);
  void SetBulletTimeEffect(bool isBulletTime);
  void SetCustomBakeShadow(bool isUse);

  // Ends of the model's use: the role lets go of it, it goes back to its pool, or both.
  void Disable();
  void OnCollect();
  void AutoRecovery() override;
  void TryClearEffect();
  void SpriteBakerAnimReset();
  BOOST_DESCRIBE_CLASS(BakeRoleController,
                       (engine::Component, IModelRecovery, Vorn::Anim::IPlayAttack,
                        Vorn::Anim::IPlayAttackUp, Vorn::Anim::IPlayAttackFollow,
                        Vorn::Anim::IPlayFollowAttackUp, Vorn::Anim::IPlayDeath,
                        Vorn::Anim::IPlayToSetToTransparent, Vorn::Anim::IPlayIdle,
                        Vorn::Anim::IPlayRun, Vorn::Anim::IPlayResetAlpha, Vorn::Anim::IPlayRunEnd,
                        Vorn::Anim::IPlayRunStart, Vorn::Anim::IPlayAlert, Vorn::Anim::IPlayIdleB,
                        Vorn::Anim::IPlayIdleC, Vorn::Anim::IPlayHit, Vorn::Anim::IPlayWalk),
                       (), (), ())

 protected:
  void onDisable() override;
  void onDestroy() override;

 private:
  void InitEffectHub(const Ref<TransAgent>& trans);
  void DeleteEffectHub();
  void ReSetSpeed();
  int GetAnimRandomOffset(AnimType type, int rate) const;
  bool IsDead() const;
  AnimLayer CurPart() const;
  void PlayRoleClip(AnimType type, bool isOffect, bool playEffect);
  void PlayClip(AnimType type, bool isOffect, AnimLayer layer, bool playEffect);
  void PlayRoleAnimEffect(AnimType type, int offset, float speed);
  Ref<engine::Tween> FadeTo(float start, float end, float time);
  void EndFade();

  int roleID_ = 0;
  int modelUID_ = 0;
  bool isMyself_ = false;
  Ref<SpriteBakerAnimController> player_;
  float scale_ = 1;
  bool isRandomAnim_ = false;  // whether clips may start anywhere
  bool isUpandDownPart_ = false;

  AnimType currPlayType_ = AnimType::None;  // the clip asked for last, on any part
  AnimType currChildPlayType_ = AnimType::None;
  float currAnimSpeed_ = 1;
  float armScale_ = 1;

  // These fields are read and written in each frame of a fight, so they stand together.
  // Roles with several idle clips choose again when one is over, at `timeChangeAnim_`;
  // -1 means not now.
  float currTime_ = 0, timeChangeAnim_ = -1;
  Ref<Parallal::PEffectHub> effectHub_;
  bool isPosValid_ = false;  // whether the enemy is known
  bool enmyIsArm_ = false;
  int64_t enmyUid_ = 0;
  engine::Vec3 enmyPos_;
  int target_ = 0;  // the enemy's kind
  float offect_ = 0;

  float alpha_ = 1;  // the alpha during a fade
  Ref<engine::Tween> diedTweener_, transparentTweener_;
  Delegate<void()> diedCallback_, transparentCallback_, unloadAction_;
};

}  // namespace client
