/*
 * Turns touches into the aiming and use of one skill at a time. A drag or a tap on a button begins
 * an aim, which slows the world and shows a preview. Tick then finds the finger and follows it,
 * LateUpdate works the aim out anew, and lifting the finger either uses the skill or cancels it.
 * Both endings go through CancelSkill, which resets the slot, finger and target that the preview
 * code shares. The skill slots must be filled before EnterLevel, since it loads the models for
 * them.
 */
#include "client/shooter/content/shoot_skill_release_manager.h"

#include <algorithm>

#include "client/core/lua_event_key.h"
#include "client/core/lua_event_manager.h"
#include "client/core/manager_bodies.h"
#include "client/scene/uinput.h"
#include "client/shooter/characters/cha_state.h"
#include "client/shooter/content/shoot_power_manager.h"
#include "client/shooter/content/shoot_skill_manager.h"
#include "client/shooter/content/ushoot_skill_drag.h"
#include "client/shooter/level/game_define.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/script/map_event_funs.h"
#include "client/shooter/script/map_event_manager.h"
#include "client/shooter/show/shoot_camera_manager.h"
#include "engine/frame/input.h"
#include "engine/frame/time.h"
#include "engine/graphics/scene_look.h"
#include "engine/graphics/shader_values.h"
#include "engine/ui/ui.h"

namespace client::Vorn::ShootingGame {

using engine::Quat;
using engine::Touch;
using engine::TouchPhase;
using engine::Vec3;

namespace {

// The first finger that has just landed on the controls, or beside them.
std::optional<Touch> Landed(bool isOnControls) {
  for (const Touch& touch : engine::Input::touches()) {
    // The landing frame alone counts, so a finger that is already down can't take over an aim.
    bool lands = touch.phase == TouchPhase::Began;
    if (lands && static_cast<bool>(engine::Pointers::under(touch.fingerId)) == isOnControls)
      return touch;
  }
  return std::nullopt;
}

}  // namespace

void ShootSkillReleaseManager::EnterLevel() {
  LUA_METHOD(EnterLevel);
  auto level = ShootGameManager::Instance();
  mapPlace_ = level->GetCurMapPos();
  mapAngle_ = level->GetCurMapRotaAngle();
  PreLoadResByType();
}
void ShootSkillReleaseManager::QuitLevel() {
  LUA_METHOD(QuitLevel);
  DestroySkill();
}
void ShootSkillReleaseManager::Destroy() {
  LUA_METHOD(Destroy);
  DestroySkill();
}

void ShootSkillReleaseManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  UInput::Instance()->Tick(deltaTime);
  if (auto touch = Landed(true)) {
    TellRules(LuaEventKey::OnBeginClickUI, {touch->position});
  }
  if (!skill_) return;
  Ref<ChaState> user = skill_->caster;
  if (!user || user->IsDead) return CancelSkill();
  // After a tap finger_ is -1, and the next finger that lands beside the controls takes over the
  // aim. A tower's preview stays hidden until then, so it is shown again once finger_ is set.
  if (auto touch = Landed(false); touch && finger_ < 0) {
    finger_ = touch->fingerId;
    SetSkillEffectVisible(skill_->info->releaseType, true);
  }
  if (finger_ >= 0) Follow(finger_);
}
// Camera and hero have moved since the last frame, so the aim is worked out anew.
void ShootSkillReleaseManager::LateUpdate(float deltaTime) {
  LUA_METHOD(LateUpdate, deltaTime);
  Aim();
}

void ShootSkillReleaseManager::Follow(int finger) {
  LUA_METHOD(Follow, finger);
  const std::vector<Touch>& touches = engine::Input::touches();
  auto found = std::ranges::find(touches, finger, &Touch::fingerId);
  // A finger that has vanished from the list without an Ended phase counts as cancelled, not as
  // lifted.
  if (found == touches.end() || found->phase == TouchPhase::Canceled) return CancelSkill();
  fingerPlace_ = found->position;
  bool isLifted = found->phase == TouchPhase::Ended,
       shows = !button_ || !button_->Covers(fingerPlace_);
  if (std::exchange(isShown_, shows) != shows)
    SetSkillEffectVisible(skill_->info->releaseType, shows);
  if (!isLifted) return;
  // LateUpdate hasn't run yet for the finger's last position, so the aim is brought up to date
  // before its place and validity are used.
  Aim();
  shows ? ReleaseSkill() : CancelSkill();
}
void ShootSkillReleaseManager::Aim() {
  LUA_METHOD(Aim);
  if (!skill_ || !skill_->caster) return;
  OnSkillDrag(finger_ < 0 ? Vec3()
                          : ShootCameraManager::Instance()->GetCameraWorldPos(fingerPlace_));
}

// Beginning and ending an aim

void ShootSkillReleaseManager::StartReleaseSkillById(const Ref<UShootSkillDrag>& skillDrag,
                                                     int skillIndex, int touchId) {
  LUA_METHOD(StartReleaseSkillById, skillDrag, skillIndex, touchId);
  // A second call for the slot that a finger already aims changes nothing. After a tap, with
  // finger_ still at -1, a drag from the same button starts the aim over.
  if (banRelease || (skill_ && slot_ == skillIndex && finger_ >= 0)) return;
  Begin(skillDrag, skillIndex, touchId);
}
void ShootSkillReleaseManager::StartClickReleaseSkillById(const Ref<UShootSkillDrag>& skillDrag,
                                                          int skillIndex) {
  LUA_METHOD(StartClickReleaseSkillById, skillDrag, skillIndex);
  if (!banRelease) Begin(skillDrag, skillIndex, -1);
}
void ShootSkillReleaseManager::Begin(const Ref<UShootSkillDrag>& button, int slot, int finger) {
  LUA_METHOD(Begin, button, slot, finger);
  if (skill_) CancelSkill();
  if (skill_ || banRelease) return;  // rules that heard of the end may forbid the next skill
  Ref<BaseSkillObj> skill = ShootSkillManager::Instance()->GetActiveSkillDataByIndex(slot);
  int type = skill ? skill->info->releaseType : 0;
  if (type < static_cast<int>(SkillReleaseType::PutTower) ||
      type > static_cast<int>(SkillReleaseType::Click))
    return;
  // The state is complete before the preview is made, which reads the skill, slot, finger and
  // isShown_. The aim counts as invalid until it has been worked out.
  skill_ = skill;
  button_ = button;
  slot_ = slot;
  finger_ = finger;
  isShown_ = true;
  isValid_ = false;
  if (Ref<ChaState> user = skill->caster) user->ChangeTimeEffect(true);
  CreateSkillReleasePreview();
  EnterBulletTime();
}

bool ShootSkillReleaseManager::CheckCanRelease() const {
  LUA_METHOD(CheckCanRelease);
  if (!skill_) return false;
  // The skill behind the button counts, since the one that is aimed may have been used meanwhile.
  Ref<BaseSkillObj> skill = ShootSkillManager::Instance()->GetActiveSkillDataByIndex(slot_);
  return skill && skill->MeetConditions();
}
bool ShootSkillReleaseManager::CheckSkillIsDragingByIndex(int skillIndex) const {
  LUA_METHOD(CheckSkillIsDragingByIndex, skillIndex);
  return skill_ && slot_ == skillIndex;
}

void ShootSkillReleaseManager::ReleaseSkill() {
  LUA_METHOD(ReleaseSkill);
  Ref<BaseSkillObj> skill = skill_;
  if (!skill) return;
  auto type = static_cast<SkillReleaseType>(skill->info->releaseType);
  if (type == SkillReleaseType::PutTower && !isValid_) ShowTips();
  // What the use needs is copied before CancelSkill, which resets the slot, the target and
  // isShown_. Cancelling comes before playing, so that bullet time has ended and the button is
  // released when the skill starts.
  bool isUsed = CheckCanRelease() && isShown_ && isValid_;
  Ref<ChaState> target = pressActor;
  int slot = slot_;
  Vec3 place = place_;
  CancelSkill();
  if (!isUsed || (type == SkillReleaseType::Select && !target)) return;

  auto skills = ShootSkillManager::Instance();
  if (type == SkillReleaseType::Select) {
    skills->PlayActiveSkill(slot, target, {}, Quat::identity);
  } else if (type == SkillReleaseType::Direction) {
    Vec3 way = place - skill->caster->transform->position();
    skills->PlayActiveSkill(slot, none, place, engine::lookRotation(way));
  } else {
    skills->PlayActiveSkill(slot, none, place, Quat::identity);
  }
  // A skill that costs 3 changes the power by -3, and one that needs no power changes it by 0.
  ShootPowerManager::Instance()->ChangePowerPoint(skill->CheckNoConsume() ? 0 : -skill->Consume());
  MapEventManager::Instance()->ActiveTrigger(EMapEventTriggerType::ReleaseSkill);
}

void ShootSkillReleaseManager::CancelSkill() {
  LUA_METHOD(CancelSkill);
  // Hiding needs the skill's type, so it comes before the reset. Without a skill the reset still
  // runs and ends bullet time.
  if (skill_) SetSkillEffectVisible(skill_->info->releaseType, false);
  ResetReleaseSkillValue();
}
void ShootSkillReleaseManager::ResetReleaseSkillValue() {
  LUA_METHOD(ResetReleaseSkillValue);
  Ref<ChaState> user = skill_ ? Ref<ChaState>(skill_->caster) : none;
  if (user) user->ChangeTimeEffect(false);
  Pick(none);
  skill_ = none;
  isShown_ = false;
  slot_ = 0;
  finger_ = -1;
  // The button is taken out of button_ before it is told, and skill_ is already empty, so a call
  // back into CancelSkill doesn't tell it a second time.
  if (Ref<UShootSkillDrag> button = std::exchange(button_, none)) button->OnCancelSkill();
  ExitBulletTime();
}
void ShootSkillReleaseManager::ControlReleaseSkill(bool release) {
  LUA_METHOD(ControlReleaseSkill, release);
  // True forbids aiming. The ban is set before the cancel, so a button or rule that reacts to the
  // cancel can't begin another aim.
  banRelease = release;
  if (release && skill_) CancelSkill();
}
void ShootSkillReleaseManager::ShowTips() {
  LUA_METHOD(ShowTips);
  TellRules("showHintTip", {"shoot_tower_red"});
}

bool ShootSkillReleaseManager::IsTouchOverUI() const {
  LUA_METHOD(IsTouchOverUI);
  return std::ranges::any_of(engine::Input::touches(), [](const Touch& touch) {
    return static_cast<bool>(engine::Pointers::under(touch.fingerId));
  });
}

// Bullet time, while the player aims

void ShootSkillReleaseManager::EnterBulletTime() {
  LUA_METHOD(EnterBulletTime);
  // A second call must stop here, or fogColor_ would be overwritten with the black that the first
  // call set.
  if (std::exchange(bulletTime_, true)) return;
  engine::Time::setScale(GameDefine::SHOOT_TIMESCALE);
  fogColor_ = std::exchange(engine::sceneLook().fogColor, engine::Color::black);
  engine::shaderGlobals().set("_GlobalDarkness", GameDefine::GLOBAL_DARKNESS);
  MapEventFuns::SetShootBulletTime(true);
}
void ShootSkillReleaseManager::ExitBulletTime() {
  LUA_METHOD(ExitBulletTime);
  if (!std::exchange(bulletTime_, false)) return;
  bool isSlow = engine::Time::scale() == GameDefine::SHOOT_TIMESCALE;
  // A menu that has paused the game since then keeps it paused.
  if (isSlow) engine::Time::setScale(1);
  engine::sceneLook().fogColor = fogColor_;
  engine::shaderGlobals().set("_GlobalDarkness", 0.0f);
  MapEventFuns::SetShootBulletTime(false);
}

}  // namespace client::Vorn::ShootingGame

// Explicit instantiations put the member bodies of both base templates for this class into this
// object file. They stand outside the inner namespace because the templates belong to client.
template class client::ManagerBase<client::Vorn::ShootingGame::ShootSkillReleaseManager>;
template class client::ModuleManager<client::Vorn::ShootingGame::ShootSkillReleaseManager>;
