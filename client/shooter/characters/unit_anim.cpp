/*
 * Turns orders such as fire, run or die into animator parameters, and into flags from which one
 * baked clip and one model action are picked. Init looks for the players in the children. The
 * setters write to the animator directly, while a changed flag leads to PlayBakeAnim or
 * PlayActionMgrAnim, where death outranks everything else. Each frame update moves the clock of
 * the baked clip, ends births and turns a finished fall into a lying pose. Reset clears all this
 * for another life.
 */
#include "client/shooter/characters/unit_anim.h"

#include "client/presentation/baked/bake_role_controller.h"
#include "client/presentation/baked/sprite_baker_anim_controller.h"
#include "engine/frame/time.h"
#include "engine/math/random.h"
#include "engine/scene/pace.h"
#include "engine/scene/scene_object.h"

namespace client::Vorn::ShootingGame {

using engine::Animator;

namespace {

// The names by which animators know what a character does.
struct Names {
  const int vertical = Animator::hash("Vertical"), horizontal = Animator::hash("Horizontal"),
            isDead = Animator::hash("IsDead"), move = Animator::hash("Move"),
            fire = Animator::hash("Fire"), fillingBullets = Animator::hash("FillingBullets"),
            firePose = Animator::hash("FirePose"), born = Animator::hash("Born"),
            skill = Animator::hash("Skill"), moveAniSpeed = Animator::hash("MoveAniSpeed"),
            fireSpeed = Animator::hash("FireSpeed"), melee = Animator::hash("Melee"),
            meleeRecover = Animator::hash("MeleeRecover"), charge = Animator::hash("Charge");
};
const Names names;

constexpr float speedStep = 0.0001f;  // smaller changes of a speed aren't told

// Sets a flag, and tells whether it changes. The one that was set last counts most; one that is set
// for the first time always counts as a change.
template <class T>
bool Set(OrderedMap<T, bool>& flags, T which, bool on) {
  bool* flag = flags.find(which);
  if (flag && *flag == on) return false;
  flags[which] = on;
  return true;
}
template <class T>
T Latest(const OrderedMap<T, bool>& flags, T otherwise) {
  for (const auto& [which, on] : flags) {
    // The loop goes on after a match, so the last flag that is on wins. `otherwise` survives only
    // when none is on.
    if (on) otherwise = which;
  }
  return otherwise;
}
template <class T>
bool IsOn(const OrderedMap<T, bool>& flags, T which) {
  const bool* flag = flags.find(which);
  return flag && *flag;
}

// The poses count as well, so a character is still dead once update has replaced the fall by its
// pose.
bool IsDeath(AnimType clip) {
  return clip == AnimType::Death || clip == AnimType::DeathA || clip == AnimType::DeathPose ||
         clip == AnimType::DeathAPose;
}

}  // namespace

UnitAnim::UnitAnim() {
  LUA_CONSTRUCTOR(UnitAnim);
  join(engine::Pass::Update);
}

// May be called again: it looks only for what is still missing, and leaves a baked model that is
// already set up as it is.
void UnitAnim::Init() {
  LUA_METHOD(Init);
  if (!actionMgr) actionMgr = object()->inChildren<ShootPreAniActionMgr>();
  if (!animator) animator = object()->inChildren<Animator>();
  // Whatever controller the animator has now becomes the default, so this must come before another
  // one is put in.
  if (animator) defaultAnimatorController = animator->controller();
  if (bBakeRole) return;
  if (!bakeRoleController) bakeRoleController = object()->inChildren<BakeRoleController>();
  if (!bakerAnimController) bakerAnimController = object()->inChildren<SpriteBakerAnimController>();
  // Both baked parts are needed. With one of them missing, bBakeRole stays false and the next call
  // tries again.
  if (!bakeRoleController || !bakerAnimController) return;
  bBakeRole = true;
  bakeRoleController->Init(0, 0);
  // update compares its clock with these lengths. For DeathA and BornA, a length of 0 also means
  // that the variant is not used.
  attackAnimTime = bakerAnimController->GetPlayTime(AnimType::Attack);
  deathAnimTime = bakerAnimController->GetPlayTime(AnimType::Death);
  deathAAnimTime = bakerAnimController->GetPlayTime(AnimType::DeathA);
  bornAnimTime = bakerAnimController->GetPlayTime(AnimType::Born);
  bornAAnimTime = bakerAnimController->GetPlayTime(AnimType::BornA);
  PlayBakeAnim();  // a character without orders shows something, too
}

void UnitAnim::Reset() {
  LUA_METHOD(Reset);
  ActionMgrState.clear();  // forgets the death, or the character would fall once more
  // Must be empty before the default controller is set, which would otherwise be given the
  // script's switches of the last life.
  scripted_.clear();
  if (animator) animator->setController(none);  // the animator forgets the last life
  SetDefaultAnimatorController();
  // The action flags were just cleared, so this false counts as a change and sends a model that
  // performs actions back to idle.
  SetFire(false);
  SetFirePose(false);
  SetSkill(0);
  SetMoveDirection(false, 0, 0);
  SetMultistageIndex(0, false);
  if (animator) {
    animator->setBool(names.isDead, false);
    animator->setSpeed(1);  // the last life may have ended in a pause
  }
  if (bakeRoleController) {
    bakeRoleController->OnCollect();  // ends a fade
    bakeRoleController->ResetAlpha();
    // SetSkill leaves the flags of a dead baked model alone, so they are cleared here. With None
    // as the present clip, one that was already playing can start anew instead of being passed
    // over as unchanged.
    bakeAnimState.clear();
    currBakeAnimType = AnimType::None;
    PlayBakeAnim();
  }
  currBakeAnimTime = 0;
  if (actionMgr) engine::setPace(actionMgr->object(), 1);
}

// What the character shall show

void UnitAnim::SetFire(bool fire) {
  LUA_METHOD(SetFire, fire);
  // The animator hears only of changes. Without one, the remembered flag stays as it was. The two
  // calls below make their own test for a change.
  if (animator && std::exchange(animatorBoolFire, fire) != fire)
    animator->setBool(names.fire, fire);
  SetBakeAnimBool(static_cast<int>(AnimType::Attack), fire);
  SetActionMgrBool(ShootPreAniType::SkillA, fire);
}

void UnitAnim::SetFirePose(bool firePose) {
  LUA_METHOD(SetFirePose, firePose);
  if (animator && std::exchange(animatorBoolFirePose, firePose) != firePose)
    animator->setBool(names.firePose, firePose);
}

void UnitAnim::SetFillingBullets(bool fillingBullets) {
  LUA_METHOD(SetFillingBullets, fillingBullets);
  if (!animator) return;
  animatorBoolFillingBullet = fillingBullets;
  animator->setBool(names.fillingBullets, fillingBullets);
}

void UnitAnim::SetMoveDirection(bool move, float vertical, float horizontal) {
  LUA_METHOD(SetMoveDirection, move, vertical, horizontal);
  if (animator) {
    // The animator gets a number here, 1 or -1, and the direction besides. A baked model knows
    // only whether it runs.
    animator->setFloat(names.move, move ? 1.0f : -1.0f);
    animator->setFloat(names.vertical, vertical);
    animator->setFloat(names.horizontal, horizontal);
  }
  SetBakeAnimBool(static_cast<int>(AnimType::Run), move);
}

void UnitAnim::SetMoveAnimSpeed(float moveAnimSpeed) {
  LUA_METHOD(SetMoveAnimSpeed, moveAnimSpeed);
  if (animator && std::abs(moveAnimSpeed - this->moveAnimSpeed) > speedStep) {
    animator->setFloat(names.moveAniSpeed, moveAnimSpeed);
  }
  // Only the running clip uses this speed. If another one shows, the stored value is picked up
  // when the run starts.
  bool changes = std::exchange(this->moveAnimSpeed, moveAnimSpeed) != moveAnimSpeed;
  if (changes && bakeRoleController && currBakeAnimType == AnimType::Run) ShowBakeSpeed();
}

void UnitAnim::SetFireAnimSpeed(float fireAnimSpeed) {
  LUA_METHOD(SetFireAnimSpeed, fireAnimSpeed);
  // A change that is too small isn't stored either, so small ones add up: from 1, a step to
  // 1.00006 is dropped, but the next to 1.00012 is told.
  if (!animator || std::abs(fireAnimSpeed - this->fireAnimSpeed) <= speedStep) return;
  this->fireAnimSpeed = fireAnimSpeed;
  animator->setFloat(names.fireSpeed, fireAnimSpeed);
}

void UnitAnim::SetSkill(int skillIdx) {
  LUA_METHOD(SetSkill, skillIdx);
  if (animator) animator->setInt(names.skill, skillIdx);
  auto clip = static_cast<AnimType>(skillIdx);
  // The skill's number serves as the number of its clip, too. It is kept even if the character is
  // dead and nothing is played now.
  performed_ = IsDeath(clip) ? AnimType::Idle : clip;
  if (!bakeRoleController || !CurrBakeAnimNotDead()) return;
  // Without the flags for walking and shooting, the skill's clip shows at once. The next
  // SetMoveDirection with `move` brings the run back, since a flag that isn't in the map counts as
  // a change.
  bakeAnimState.clear();
  PlayBakeAnim();
}

void UnitAnim::SetMultistageIndex(int index, bool meleeRecover) {
  LUA_METHOD(SetMultistageIndex, index, meleeRecover);
  if (!animator) return;
  // Recovering excludes a stage: index 2 is sent as 2 while striking, but as 0 together with the
  // recover flag.
  animator->setInt(names.melee, meleeRecover ? 0 : index);
  animator->setBool(names.meleeRecover, meleeRecover);
}

void UnitAnim::SetCharge(bool charge) {
  LUA_METHOD(SetCharge, charge);
  if (animator) animator->setBool(names.charge, charge);
}

void UnitAnim::SetIsDead(bool dead, bool burning) {
  LUA_METHOD(SetIsDead, dead, burning);
  if (animator) animator->setBool(names.isDead, dead);
  // The choice is made anew at each call, so a death must be lifted with the same `burning`. If
  // DeathA was set, a false without `burning` turns off Death and leaves DeathA on.
  AnimType death = burning && deathAAnimTime > 0 ? AnimType::DeathA : AnimType::Death;
  SetBakeAnimBool(static_cast<int>(death), dead);
  SetActionMgrBool(ShootPreAniType::death, dead);
}

void UnitAnim::SetBorn() {
  LUA_METHOD(SetBorn);
  if (animator) animator->setTrigger(names.born);
  bool other = bornAAnimTime > 0 && engine::Random::value() < 0.5f;
  // Nobody has to take this flag back: update does so when the clip is over.
  SetBakeAnimBool(static_cast<int>(other ? AnimType::BornA : AnimType::Born), true);
}

// Animators and their controllers

void UnitAnim::SetRuntimeAnimatorController(const Ref<engine::AnimatorController>& controller) {
  LUA_METHOD(SetRuntimeAnimatorController, controller);
  if (!animator) return;
  // A new controller knows nothing yet, so it is told all that lasts.
  bool isDead = animator->getBool(names.isDead);
  // Must be read before the controller changes, as they are kept nowhere else in this form.
  int skill = animator->getInt(names.skill);
  animator->setController(controller);
  for (const auto& [name, on] : scripted_) animator->setBool(name, on);
  animator->setBool(names.isDead, isDead);
  animator->setInt(names.skill, skill);
  animator->setFloat(names.moveAniSpeed, moveAnimSpeed);
  animator->setFloat(names.fireSpeed, fireAnimSpeed);
  // Pretends that both were on, so that the two calls below really reach the new controller. With
  // a remembered false they would send nothing. SetFire also ends the attack of the other kinds of
  // model.
  animatorBoolFire = animatorBoolFirePose = true;
  SetFire(false);
  SetFirePose(false);
  SetFillingBullets(animatorBoolFillingBullet);
}
void UnitAnim::SetDefaultAnimatorController() {
  LUA_METHOD(SetDefaultAnimatorController);
  SetRuntimeAnimatorController(defaultAnimatorController);
}
void UnitAnim::SetAnimatorBool(const std::string& animName, bool b) {
  LUA_METHOD(SetAnimatorBool, animName, b);
  if (!animator) return;
  int name = Animator::hash(animName);
  // Kept so that the next controller can be told. Triggers are not kept, and so don't fire again
  // after a change.
  scripted_[name] = b;
  animator->setBool(name, b);
}
void UnitAnim::SetAnimatorTrigger(const std::string& animName) {
  LUA_METHOD(SetAnimatorTrigger, animName);
  if (animator) animator->setTrigger(Animator::hash(animName));
}
// An animator that is given before Init is kept there, and its controller becomes the default.
void UnitAnim::SetAnimator(const Ref<Animator>& animator) {
  LUA_METHOD(SetAnimator, animator);
  this->animator = animator;
}

// Baked models and models that perform actions

void UnitAnim::SetBakeAnimBool(int animName, bool b) {
  LUA_METHOD(SetBakeAnimBool, animName, b);
  // Without a baked model the flag isn't even stored, so earlier orders are not made up for once
  // the model is there.
  if (bakeRoleController && Set(bakeAnimState, static_cast<AnimType>(animName), b)) PlayBakeAnim();
}
void UnitAnim::SetActionMgrBool(ShootPreAniType anim, bool b) {
  LUA_METHOD(SetActionMgrBool, anim, b);
  if (actionMgr && Set(ActionMgrState, anim, b)) PlayActionMgrAnim();
}

void UnitAnim::PlayBakeAnim() {
  LUA_METHOD(PlayBakeAnim);
  AnimType wanted = Latest(bakeAnimState, performed_);
  // The strongest comes last, as each one that is on replaces those before it: with Run, Born and
  // Death on, Death is played.
  for (AnimType first : {AnimType::BornA, AnimType::Born, AnimType::DeathA, AnimType::Death}) {
    if (IsOn(bakeAnimState, first)) wanted = first;
  }
  // The death flag stays on while the pose shows. Without this test, any later change, such as the
  // end of shooting, would make the corpse fall again.
  bool isCorpse =
      (currBakeAnimType == AnimType::DeathPose && IsOn(bakeAnimState, AnimType::Death)) ||
      (currBakeAnimType == AnimType::DeathAPose && IsOn(bakeAnimState, AnimType::DeathA));
  if (wanted == currBakeAnimType || isCorpse) return;
  bool isShown = !bakerAnimController || bakerAnimController->IsAnimAvailable(wanted);
  // Keeps the wanted clip even if Idle has to stand in for it, so that its time still runs and it
  // isn't started again. It must be set before ShowBakeSpeed, which reads it. A new clip also ends
  // the hold of a pause.
  currBakeAnimType = wanted;
  currBakeAnimTime = 0;
  isHeld_ = false;
  ShowBakeSpeed();
  bakeRoleController->PlayAnim(isShown ? wanted : AnimType::Idle, 0, AnimLayer::Layer0, true);
}

// Speed of the baked animation, whose shader knows no pause. A character that is falling does so to
// the end.
float UnitAnim::BakePace() const {
  LUA_METHOD(BakePace);
  return CurrBakeAnimNotDead() ? engine::paceOf(object()) : 1;
}
void UnitAnim::ShowBakeSpeed() {
  LUA_METHOD(ShowBakeSpeed);
  // Remembered so that update notices when the pace changes.
  pace_ = BakePace();
  float speed = currBakeAnimType == AnimType::Run ? moveAnimSpeed : 1;
  // A run at speed 1.5 and pace 0.5 is shown at 0.75, any other clip at 0.5.
  bakeRoleController->SetSoldierSpeed(isHeld_ ? 0 : speed * pace_);
}

void UnitAnim::PlayActionMgrAnim() {
  LUA_METHOD(PlayActionMgrAnim);
  bool isDead = IsOn(ActionMgrState, ShootPreAniType::death);
  currActionMgrAnimType =
      isDead ? ShootPreAniType::death : Latest(ActionMgrState, ShootPreAniType::idle);
  int index = static_cast<int>(currActionMgrAnimType);
  // Death is performed once, with no return to idle. Everything else repeats until another flag
  // changes.
  isDead ? actionMgr->PlaySkillIndex(index, {}, false) : actionMgr->KeepPlaying(index);
}

void UnitAnim::update() {
  LUA_METHOD(update);
  if (!bakeRoleController) return;
  if (BakePace() != pace_) ShowBakeSpeed();
  if (isHeld_) return;
  float step = engine::Time::delta() * pace_;
  currBakeAnimTime += step;
  auto pose = [this](AnimType type) {
    // A model without the pose keeps its present clip, but the type changes all the same, so
    // PlayBakeAnim still knows the corpse.
    if (!bakerAnimController || bakerAnimController->IsAnimAvailable(type))
      bakeRoleController->PlayAnim(type, 0, AnimLayer::Layer0, true);
    currBakeAnimType = type;
  };
  auto isOver = [&](AnimType type, float length) {
    // Over one step early, before the clip can run past its end: with a length of 1 and steps of
    // 0.25, this holds from 0.75 on.
    return currBakeAnimType == type && currBakeAnimTime >= length - step;
  };
  if (isOver(AnimType::Death, deathAnimTime)) pose(AnimType::DeathPose);
  if (isOver(AnimType::DeathA, deathAAnimTime)) pose(AnimType::DeathAPose);
  // Turning the flag off makes PlayBakeAnim choose again, so what was ordered during the birth
  // shows now.
  if (isOver(AnimType::Born, bornAnimTime))
    SetBakeAnimBool(static_cast<int>(AnimType::Born), false);
  if (isOver(AnimType::BornA, bornAAnimTime))
    SetBakeAnimBool(static_cast<int>(AnimType::BornA), false);
}

bool UnitAnim::CheckAttackAnimNotEnd() const {
  LUA_METHOD(CheckAttackAnimNotEnd);
  // True only during the first run of the clip, as the clock isn't set back while the attack goes
  // on. Other kinds of model always get false.
  return bBakeRole && currBakeAnimType == AnimType::Attack && currBakeAnimTime < attackAnimTime;
}
bool UnitAnim::CurrBakeAnimNotDead() const {
  LUA_METHOD(CurrBakeAnimNotDead);
  return !IsDeath(currBakeAnimType);
}
bool UnitAnim::GetIsBakeRole() const {
  LUA_METHOD(GetIsBakeRole);
  return bBakeRole;
}

// Colours of baked models, and pauses

void UnitAnim::SetSelectEffect(bool select) {
  LUA_METHOD(SetSelectEffect, select);
  if (bBakeRole && bakeRoleController) bakeRoleController->SetSelectEffect(select);
}
void UnitAnim::SetBulletTimeEffect(bool select) {
  LUA_METHOD(SetBulletTimeEffect, select);
  if (bBakeRole && bakeRoleController) bakeRoleController->SetBulletTimeEffect(select);
}
void UnitAnim::ToSetToTransparent(float duration, const Delegate<void()>& action) {
  LUA_METHOD(ToSetToTransparent, duration, action);
  // Without a baked model nothing fades and `action` isn't called here, so nothing vital may wait
  // for it.
  if (bBakeRole && bakeRoleController)
    bakeRoleController->ToSetToTransparent(1, 0, duration, action, {});
}

// Each kind of model is asked about death in its own way, so that a fall goes on to its end.
void UnitAnim::Pause() {
  LUA_METHOD(Pause);
  if (bakeRoleController && CurrBakeAnimNotDead()) {
    isHeld_ = true;
    ShowBakeSpeed();
  }
  if (animator && !animator->getBool(names.isDead)) animator->setSpeed(0);
  if (actionMgr && !IsOn(ActionMgrState, ShootPreAniType::death))
    engine::setPace(actionMgr->object(), 0);
}
void UnitAnim::Resume() {
  LUA_METHOD(Resume);
  // Must come first, since ShowBakeSpeed would otherwise show a speed of 0 again.
  isHeld_ = false;
  if (bakeRoleController) ShowBakeSpeed();
  if (animator) animator->setSpeed(1);
  if (actionMgr) engine::setPace(actionMgr->object(), 1);
}

REGISTER_TYPE(UnitAnim);

}  // namespace client::Vorn::ShootingGame
