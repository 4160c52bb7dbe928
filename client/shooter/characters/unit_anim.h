#pragma once
#include "client/core/collections/ordered_map.h"
#include "client/presentation/baked/anim_type.h"
#include "client/shooter/characters/shoot_pre_ani_action_mgr.h"
#include "engine/motion/animator.h"

namespace client {
class BakeRoleController;
class SpriteBakerAnimController;
}  // namespace client

namespace client::Vorn::ShootingGame {

// Animates a character, whichever kind of model it has: one with an animator, a baked one, or one
// that performs actions. The last two show only the most important of the things that they are
// told.
class UnitAnim : public engine::Component {
 public:
  UnitAnim();

  void Init();  // called when the model is there
  void Reset();

  void SetFire(bool fire);
  void SetFirePose(bool firePose);
  void SetFillingBullets(bool fillingBullets);
  void SetMoveDirection(bool move, float vertical, float horizontal);
  void SetMoveAnimSpeed(float moveAnimSpeed);
  void SetFireAnimSpeed(float fireAnimSpeed);
  void SetSkill(int skillIdx);
  void SetMultistageIndex(int index, bool meleeRecover);
  void SetCharge(bool charge);
  void SetIsDead(bool dead, bool burning);
  void SetBorn();

  void SetRuntimeAnimatorController(const Ref<engine::AnimatorController>& controller);
  void SetDefaultAnimatorController();
  void SetAnimatorBool(const std::string& animName, bool b);
  void SetAnimatorTrigger(const std::string& animName);
  void SetBakeAnimBool(int animName, bool b);
  void SetActionMgrBool(ShootPreAniType anim, bool b);
  void SetAnimator(const Ref<engine::Animator>& animator);

  bool CheckAttackAnimNotEnd() const;
  bool CurrBakeAnimNotDead() const;
  bool GetIsBakeRole() const;
  void SetSelectEffect(bool select);
  void SetBulletTimeEffect(bool select);
  void ToSetToTransparent(float duration, const Delegate<void()>& action);
  void Pause();
  void Resume();

  Weak<engine::Animator> animator;
  Weak<BakeRoleController> bakeRoleController;
  Weak<SpriteBakerAnimController> bakerAnimController;
  Weak<ShootPreAniActionMgr> actionMgr;
  AnimType currBakeAnimType = AnimType::None;
  float currBakeAnimTime = 0;
  float fireAnimSpeed = 0, moveAnimSpeed = 0;
  ShootPreAniType currActionMgrAnimType = ShootPreAniType::idle;
  BOOST_DESCRIBE_CLASS(UnitAnim, (engine::Component),
                       (animator, bakeRoleController, bakerAnimController, actionMgr,
                        currBakeAnimType, currBakeAnimTime, fireAnimSpeed, moveAnimSpeed,
                        currActionMgrAnimType, bakeAnimState, ActionMgrState, deathAnimTime,
                        deathAAnimTime, attackAnimTime, bornAnimTime, bornAAnimTime,
                        defaultAnimatorController, animatorBoolFire, animatorBoolFirePose,
                        animatorBoolFillingBullet, bBakeRole),
                       (), ())

 protected:
  void update() override;

 private:
  void PlayBakeAnim();
  float BakePace() const;
  void ShowBakeSpeed();
  void PlayActionMgrAnim();

  OrderedMap<AnimType, bool> bakeAnimState;
  OrderedMap<ShootPreAniType, bool> ActionMgrState;
  float deathAnimTime = 0, deathAAnimTime = 0, attackAnimTime = 0, bornAnimTime = 0,
        bornAAnimTime = 0;
  Ref<engine::AnimatorController> defaultAnimatorController;
  bool animatorBoolFire = false, animatorBoolFirePose = false, animatorBoolFillingBullet = false;
  bool bBakeRole = false;
  OrderedMap<int, bool> scripted_;  // animations that the level's script has switched
  // The baked clip of the present skill. It shows whenever the character neither walks nor shoots.
  // Only who dies falls, whatever number a skill has for its clip.
  AnimType performed_ = AnimType::Idle;
  bool isHeld_ = false;  // a pause holds the baked animation
  float pace_ = 1;       // speed of the baked animation
};

}  // namespace client::Vorn::ShootingGame
