#include "client/ui/widgets/utoggle.h"

#include "client/core/lua/guarded_listener.h"
#include "client/presentation/sound/audio_manager.h"
#include "client/ui/panels/tweens/utween.h"
#include "client/ui/widgets/press_scale.h"
#include "client/ui/widgets/utoggle_group.h"

namespace client::Vorn::UI {

using client::UI::StaticBindComponent::UIPrefabManifest;
using engine::PointerEvent;

// The toggle's state (utoggle_look.cpp shows it)

bool UToggle::isOn() const { LUA_GET(isOn, m_IsOn); }
void UToggle::isOn(bool value) {
  LUA_SET(isOn, value);
  Set(value);
}

void UToggle::Set(bool value) {
  LUA_METHOD(Set, value);
  Set(value, true, false, true);
}

void UToggle::silentSet(bool value, bool rePlay) {
  LUA_METHOD(silentSet, value, rePlay);
  Set(value, false, rePlay, false);
}

void UToggle::ForceSet(bool value) {
  LUA_METHOD(ForceSet, value);
  Set(value, true, true, true);
}

void UToggle::Set(bool value, bool sendCallback, bool rePlay, bool bPlayTween) {
  LUA_METHOD_N(2, Set, value, sendCallback, rePlay, bPlayTween);
  if (value == m_IsOn && !rePlay) {
    if (value) FollowGroup(false);  // it is chosen again
    return;
  }
  FindGroup();
  bool before = std::exchange(m_IsOn, value);
  bool tellsGroup = FollowGroup(sendCallback);
  if (m_IsOn == before && !rePlay) return;
  bool on = m_IsOn;
  ShowState();
  if (tellsGroup) {
    Ref<UToggle> self(this);
    on ? m_Group->NotifyToggleOn(self) : m_Group->NotifyToggleOff(self);
  }
  // A listener of the group may close the screen, or switch the toggle back, which has then shown
  // and told everything.
  if (gone() || m_IsOn != on) return;
  PlayEffect(toggleTransition == ToggleTransition::None);
  if (sendCallback) changes_.tell(onValueChanged, on);
  if (gone() || m_IsOn != on) return;
  FindTweens();
  PlayTweens(bPlayTween);
  PlayPanelTweens(bPlayTween);
  if (tweenPlayLoopState & 4) tweenPlayLoopState &= on ? ~2 : ~1;
}

// Finds the group of a toggle that has never been on the screen, and so doesn't know its group yet.
void UToggle::FindGroup() {
  LUA_METHOD(FindGroup);
  if (m_Group || running()) return;
  Ref<engine::Transform> row = transform()->parent();
  if (Ref<UToggleGroup> group = row ? row->object()->get<UToggleGroup>() : none) {
    group->FillBeforeItWakes();
  }
}

bool UToggle::FollowGroup(bool sendCallback) {
  LUA_METHOD(FollowGroup, sendCallback);
  Ref<UToggleGroup> group = m_Group;
  if (!group) return false;
  bool needsOne = !group->AnyTogglesOn() && !group->allowSwitchOff();
  Ref<UToggle> self(this);
  const bool isAway = !group->Has(self);
  if (m_IsOn) group->ChosenAway(isAway ? self : none);
  // The group doesn't know this toggle, or isn't to hear of it.
  if (!sendCallback || isAway) return false;
  if (m_IsOn || needsOne) return m_IsOn = true;
  return group->allowMultipleSelection || group->allowSwitchOff();
}

// The toggle's group

Ref<UToggleGroup> UToggle::group() const { LUA_GET(group, m_Group); }
void UToggle::group(const Ref<UToggleGroup>& value) {
  LUA_SET(group, value);
  SetToggleGroup(value, true);
  PlayEffect(true);
}

void UToggle::SetToggleGroup(const Ref<UToggleGroup>& newGroup, bool setMemberValue) {
  LUA_METHOD(SetToggleGroup, newGroup, setMemberValue);
  Ref<UToggle> self(this);
  if (m_Group) m_Group->UnregisterToggle(self);
  if (setMemberValue) m_Group = newGroup;
  if (!m_Group || !running()) return;
  m_Group->RegisterToggle(self);
  const bool isLatest = m_Group->ChosenAway() == self;
  bool hasOther = m_IsOn && !m_Group->allowMultipleSelection && m_Group->ActiveToggles().size() > 1;
  // While this toggle was elsewhere, another one was chosen, or this one after all others.
  if (hasOther) isLatest ? m_Group->NotifyToggleOn(self) : Set(false, true, false, false);
}

// Listeners of the toggle

void UToggle::AddListener(const Delegate<void(bool on)>& action) {
  LUA_METHOD(AddListener, action);
  onValueChanged.add(lua::guardedListener(action));
}
void UToggle::RemoveListener(const Delegate<void(bool on)>& action) {
  LUA_METHOD(RemoveListener, action);
  onValueChanged.remove(action);
}
void UToggle::RemoveAllListeners() {
  LUA_METHOD(RemoveAllListeners);
  onValueChanged.clear();
}

// Fingers on the toggle

void UToggle::onPointerDown(PointerEvent& event) {
  LUA_METHOD(onPointerDown, event);
  Selectable::onPointerDown(event);
  PressScale(*this, tweenScaleTarget, 0.95f, tweenTime);
}

void UToggle::onPointerUp(PointerEvent& event) {
  LUA_METHOD(onPointerUp, event);
  Selectable::onPointerUp(event);
  PressScale(*this, tweenScaleTarget, 1, tweenTime);
}

void UToggle::onPointerClick(PointerEvent& event) {
  LUA_METHOD(onPointerClick, event);
  if (event.button != 0) return;
  if (event.time - lastClickTime_ < GameDefine::ToggleClickCD) return;
  lastClickTime_ = event.time;
  if (running() && answers()) {
    const bool wasOn = m_IsOn;
    isOn(!wasOn);
    if (wasOn && m_IsOn) FollowGroup(false);  // its row keeps it on: it is chosen again
  }
  if (muteToggleSound) return;
  const std::string& own = m_IsOn ? clickClipPath : clickOffClipPath;
  AudioManager::Instance()->PlayUISound(own.empty() ? GameDefine::Toggle_ClickClipPath : own);
}

void UToggle::onSubmit(PointerEvent& event) {
  LUA_METHOD(onSubmit, event);
  if (running() && answers()) isOn(!m_IsOn);
}

// A toggle's waking, and its going on and off the screen

void UToggle::wake() {
  LUA_METHOD(wake);
  Selectable::wake();
  FindTweens();
  // A hand-written toggle that is on needs no other colours and objects in its file than one that
  // is off. By now all of them are read.
  if (m_IsOn) ShowState();
}

// Finds the toggle's tweens at each change: the rules may switch it before it wakes, and give it
// other tweens later.
void UToggle::FindTweens() {
  LUA_METHOD(FindTweens);
  tweenControls_.clear();
  for (const Ref<engine::SceneObject> animated : tweenAnimation) {
    if (!animated) continue;
    for (const Ref<UTween>& tween : animated->all<UTween>()) tweenControls_.push_back(tween);
  }
  if (activeTweenGroup != 0 || hideTweenGroup != 0) {
    rootManifest_ = object()->inParents<UIPrefabManifest>(true);
  }
}

void UToggle::onEnable() {
  LUA_METHOD(onEnable);
  Selectable::onEnable();
  SetToggleGroup(m_Group, false);
  PlayEffect(true);
}

void UToggle::start() {
  LUA_METHOD(start);
  PlayEffect(true);
}

void UToggle::onDisable() {
  LUA_METHOD(onDisable);
  if (m_Group) m_Group->UnregisterToggle(Ref<UToggle>(this));
  Selectable::onDisable();
}

void UToggle::onDestroy() {
  LUA_METHOD(onDestroy);
  RemoveAllListeners();
  for (const Ref<UTween> tween : tweenControls_) {
    if (tween) tween->Stop();
  }
}

REGISTER_TYPE(UToggle);

}  // namespace client::Vorn::UI
