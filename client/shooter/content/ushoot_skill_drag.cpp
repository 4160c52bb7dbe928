#include "client/shooter/content/ushoot_skill_drag.h"

#include "client/scene/camera_manager.h"
#include "client/shooter/content/shoot_power_manager.h"
#include "client/shooter/content/shoot_skill_manager.h"
#include "client/shooter/content/shoot_skill_release_manager.h"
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
bool UShootSkillDrag::CheckCanRelease() const {
  LUA_METHOD(CheckCanRelease);
  return skill_ && skill_->MeetConditions();
}
void UShootSkillDrag::OnCancelSkill() {
  LUA_METHOD(OnCancelSkill);
  clicks_ = false;
}
bool UShootSkillDrag::IsInside(const PointerEvent& event) const {
  LUA_METHOD(IsInside, event);
  return engine::containsScreenPoint(transform(), event.position,
                                     CameraManager::Instance()->GetUICamera());
}

// Long presses

void UShootSkillDrag::AddLongPressListener(const Delegate<void(bool held)>& call) {
  LUA_METHOD(AddLongPressListener, call);
  ++longPressListenEventCount;
  onLongPress.add(call);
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
  if (longPressListenEventCount == 0) return;
  isInside_ = IsInside(event);
  pressedAt_ = engine::Time::realNow();
  isPressed_ = true;
  isAnnounced_ = false;
}
void UShootSkillDrag::update() {
  LUA_METHOD(update);
  if (slot_ < 0 || !isPressed_ || isAnnounced_ || drags_ || clicks_ || !isInside_) return;
  if (engine::Time::realNow() - pressedAt_ < longPressTime) return;
  isAnnounced_ = true;
  onLongPress(true);
}
void UShootSkillDrag::OnPointerUp(PointerEvent& event) {
  LUA_METHOD(OnPointerUp, event);
  isPressed_ = false;
  EndLongPress();
}
void UShootSkillDrag::EndLongPress() {
  LUA_METHOD(EndLongPress);
  if (isAnnounced_) onLongPress(false);
}

// Aims

void UShootSkillDrag::OnBeginDrag(PointerEvent& event) {
  LUA_METHOD(OnBeginDrag, event);
  drags_ = false;
  isInside_ = IsInside(event);
}
void UShootSkillDrag::OnDrag(PointerEvent& event) {
  LUA_METHOD(OnDrag, event);
  isInside_ = IsInside(event);
  if (drags_ || slot_ < 0) return;
  skill_ = ShootSkillManager::Instance()->GetActiveSkillDataByIndex(slot_);
  if (isInside_ || !CheckCanRelease()) return;
  if (skill_->info->releaseType == static_cast<int>(SkillReleaseType::Click)) return;
  ShootSkillReleaseManager::Instance()->StartReleaseSkillById(Ref<UShootSkillDrag>(this), slot_,
                                                              event.pointer);
  drags_ = ShootSkillReleaseManager::Instance()->CheckSkillIsDragingByIndex(slot_);
  if (drags_) EndLongPress();
}
void UShootSkillDrag::OnEndDrag(PointerEvent& event) {
  LUA_METHOD(OnEndDrag, event);
  drags_ = isInside_ = false;
}

void UShootSkillDrag::OnPointerClick(PointerEvent& event) {
  LUA_METHOD(OnPointerClick, event);
  if (slot_ < 0 || isAnnounced_) return;
  auto skills = ShootSkillManager::Instance();
  skill_ = skills->GetActiveSkillDataByIndex(slot_);
  if (!skill_) return;
  Ref<ShootSkillReleaseManager> aims = ShootSkillReleaseManager::Instance();
  if (skill_->info->releaseType == static_cast<int>(SkillReleaseType::Click)) {
    if (!CheckCanRelease()) return;
    Ref<BaseSkillObj> used = skill_;
    skills->PlayActiveSkill(slot_, none, {}, engine::Quat::identity);
    ShootPowerManager::Instance()->ChangePowerPoint(used->CheckNoConsume() ? 0 : -used->Consume());
  } else if (drags_) {
    return;
  } else if (std::exchange(clicks_, false)) {
    aims->CancelSkill();
  } else if (CheckCanRelease()) {
    aims->StartClickReleaseSkillById(Ref<UShootSkillDrag>(this), slot_);
    clicks_ = aims->CheckSkillIsDragingByIndex(slot_);
  }
}

REGISTER_TYPE(UShootSkillDrag);

}  // namespace client::Vorn::ShootingGame
