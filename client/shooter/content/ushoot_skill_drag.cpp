/*
 * Tells apart what a finger does on a skill's button: a tap, a drag off the button or a long hold.
 * OnPointerDown() starts a press and update() watches how long it lasts, while OnDrag() may turn
 * it into an aim. EndPress() closes it from whichever handler comes first. The skill is looked up
 * afresh by FindSkill() before it is judged or used, and the aim itself is left to
 * ShootSkillReleaseManager.
 */
#include "client/shooter/content/ushoot_skill_drag.h"

#include "client/core/lua/guarded_listener.h"
#include "client/scene/camera_manager.h"
#include "client/shooter/content/shoot_power_manager.h"
#include "client/shooter/content/shoot_skill_manager.h"
#include "client/shooter/content/shoot_skill_release_manager.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/level/utils.h"
#include "engine/base/record.h"
#include "engine/frame/time.h"
#include "engine/ui/ui.h"

namespace client::Vorn::ShootingGame {

using engine::PointerEvent;

UShootSkillDrag::UShootSkillDrag() {
  LUA_CONSTRUCTOR(UShootSkillDrag);
  join(engine::Pass::Update);
}

void UShootSkillDrag::SetSkillData(int skillIndex) {
  LUA_METHOD(SetSkillData, skillIndex);
  slot_ = skillIndex;
}
bool UShootSkillDrag::CheckCanRelease() {
  LUA_METHOD(CheckCanRelease);
  FindSkill();  // each use puts another skill behind the button
  return skill_ && !ShootSkillReleaseManager::Instance()->banRelease && skill_->MeetConditions();
}
// Does nothing; it is there for rules that want to hear of a cancelled skill.
void UShootSkillDrag::OnCancelSkill() { LUA_METHOD(OnCancelSkill); }

bool UShootSkillDrag::IsAiming() const {
  LUA_METHOD(IsAiming);
  // An unset slot_ is -1 and must not reach the manager, so a button without a skill counts as not
  // aiming.
  return slot_ >= 0 && ShootSkillReleaseManager::Instance()->CheckSkillIsDragingByIndex(slot_);
}
bool UShootSkillDrag::Covers(engine::Vec2 place) const {
  LUA_METHOD(Covers, place);
  return engine::containsScreenPoint(transform(), place, CameraManager::Instance()->GetUICamera());
}

// Long presses of the button

void UShootSkillDrag::AddLongPressListener(const Delegate<void(bool held)>& call) {
  LUA_METHOD(AddLongPressListener, call);
  // update() announces nothing while this count is 0, so without listeners a long hold still ends
  // as an ordinary click.
  ++longPressListenEventCount;
  onLongPress.add(lua::guardedListener(call));
}
void UShootSkillDrag::RemoveLongPressListener(const Delegate<void(bool held)>& call) {
  LUA_METHOD(RemoveLongPressListener, call);
  longPressListenEventCount = std::max(0, longPressListenEventCount - 1);
  onLongPress.remove(call);
}
void UShootSkillDrag::SetLongPressTime(float loopTime) {
  LUA_METHOD(SetLongPressTime, loopTime);
  longPressTime = loopTime;
}

void UShootSkillDrag::OnPointerDown(PointerEvent& event) {
  LUA_METHOD(OnPointerDown, event);
  finger_ = event.position;
  pressedAt_ = engine::Time::realNow();
  isPressed_ = true;
  // Reset here and not in EndPress(), because OnPointerClick() still has to know after the release
  // that the press was a long one.
  isAnnounced_ = false;
}
void UShootSkillDrag::update() {
  LUA_METHOD(update);
  // With longPressTime at 0.5 and a press at 10.0 s, the first frame at 10.5 s or later makes the
  // press long.
  bool isLong = isPressed_ && !isAnnounced_ && longPressListenEventCount > 0 &&
                engine::Time::realNow() - pressedAt_ >= longPressTime;
  // A failed check leaves isAnnounced_ false, so a finger that slides off and back can still be
  // announced in a later frame.
  if (!isLong || slot_ < 0 || IsAiming() || !Covers(finger_)) return;
  isAnnounced_ = true;
  onLongPress(true);
}
void UShootSkillDrag::OnPointerUp(PointerEvent& event) {
  LUA_METHOD(OnPointerUp, event);
  EndPress();
}
void UShootSkillDrag::EndPress() {
  LUA_METHOD(EndPress);
  // Clearing the flag while reading it lets OnPointerUp() and OnEndDrag() both call this, yet
  // listeners hear of the end once.
  if (std::exchange(isPressed_, false) && isAnnounced_) onLongPress(false);
}

// Finding and aiming the button's skill

// Finds the skill behind the button. The panel may outlive the level for a moment, and then there
// is none.
void UShootSkillDrag::FindSkill() {
  LUA_METHOD(FindSkill);
  auto skills = ShootSkillManager::InstanceIfAlive();
  skill_ = skills ? skills->GetActiveSkillDataByIndex(slot_) : none;
}

void UShootSkillDrag::OnBeginDrag(PointerEvent& event) {
  LUA_METHOD(OnBeginDrag, event);
  finger_ = event.position;
}
void UShootSkillDrag::OnEndDrag(PointerEvent& event) {
  LUA_METHOD(OnEndDrag, event);
  EndPress();
}
void UShootSkillDrag::OnDrag(PointerEvent& event) {
  LUA_METHOD(OnDrag, event);
  finger_ = event.position;
  if (!isPressed_ || slot_ < 0 || Covers(finger_)) return;
  // This also refreshes skill_ and proves that it is there, which the next line relies on.
  if (!CheckCanRelease()) return;
  if (Is(skill_->info->releaseType, SkillReleaseType::Click)) return;
  // This finger does nothing else any more, even when the rules end the aim at once.
  EndPress();
  // A click by the same finger would find IsAiming() true in OnPointerClick() and cancel the aim.
  event.eligibleForClick = false;
  ShootSkillReleaseManager::Instance()->StartReleaseSkillById(Ref<UShootSkillDrag>(this), slot_,
                                                              event.pointer);
}

void UShootSkillDrag::OnPointerClick(PointerEvent& event) {
  LUA_METHOD(OnPointerClick, event);
  if (slot_ < 0 || isAnnounced_) return;
  FindSkill();
  if (!skill_) return;
  Ref<ShootSkillReleaseManager> aims = ShootSkillReleaseManager::Instance();
  if (Is(skill_->info->releaseType, SkillReleaseType::Click)) {
    // Rules that forbid aims leave this skill to the player, unless the level stands still.
    const bool isForbidden = aims->banRelease && !ShootGameManager::Instance()->Runs();
    if (isForbidden || !skill_->MeetConditions()) return;
    // The price must be that of the skill just played, even if skill_ changes during the play.
    Ref<BaseSkillObj> used = skill_;
    ShootSkillManager::Instance()->PlayActiveSkill(slot_, none, {}, engine::Quat::identity);
    ShootPowerManager::Instance()->ChangePowerPoint(used->CheckNoConsume() ? 0 : -used->Consume());
  } else if (IsAiming()) {
    aims->CancelSkill();
  } else if (CheckCanRelease()) {
    aims->StartClickReleaseSkillById(Ref<UShootSkillDrag>(this), slot_);
  }
}

REGISTER_TYPE(UShootSkillDrag);

}  // namespace client::Vorn::ShootingGame
