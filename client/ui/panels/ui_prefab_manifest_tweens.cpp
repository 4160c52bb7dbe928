// The panel's groups of tweens, and the sequences in which the panel enters and leaves.
#include "client/core/logger.h"
#include "client/core/lua_event_manager.h"
#include "client/ui/panels/tweens/uitween_group_manager.h"
#include "client/ui/panels/tweens/utween.h"
#include "client/ui/panels/ui_prefab_manifest.h"
#include "engine/base/log.h"
#include "engine/base/meanwhile.h"

namespace client::UI::StaticBindComponent {
std::vector<Ref<UTween>> UIPrefabManifest::TweensOf(int group) const {
  LUA_METHOD(TweensOf, group);
  Ref<engine::SceneObject> panel = object();
  if (!panel) return {};  // the panel is just being destroyed
  for (const Ref<UTween>& tween : panel->allInChildren<UTween>(true)) tween->JoinPanel();
  std::vector<Ref<UTween>> tweens = UITweenGroupManager::Instance()->FindTweensByGroupId(
      UITweenGroupManager::KeyOf(group, PanelId));
  for (const Ref<UTween>& tween : tweens) {
    if (tween) tween->JoinPanel();  // the tween may live in another panel now
  }
  std::erase_if(tweens, [&](const Ref<UTween>& tween) {
    return !tween || tween->panelfest.lock().get() != this || !tween->TargetTrans();
  });
  return tweens;
}

void UIPrefabManifest::PlayUITweenByGroup(int group, const Delegate<void()>& finishCb,
                                          bool forward) {
  LUA_METHOD(PlayUITweenByGroup, group, finishCb, forward);
  if (PanelId == 0) {
    Logger::LogError("panel id  == 0" + name());
    TellRulesInTexts(LuaEventKey::TweenFinish, {std::to_string(PanelId), std::to_string(group)});
    return finishCb();
  }
  const std::vector<Ref<UTween>> tweens = TweensOf(group);
  for (const Ref<UTween>& tween : tweens) {
    if (tween) tween->PlayInGroup(forward);
  }
  Ref<UTween> first = tweens.empty() ? none : tweens.front();
  // Whoever has heard of the end of former plays may have sent the group back, or closed the panel.
  const bool plays = first && first->IsPlaying() && first->bPlayForward == forward;
  plays ? first->TellEnd(forward, finishCb) : finishCb();
}

void UIPrefabManifest::ImmediateFinishTweenByGroup(int group, bool forward) {
  LUA_METHOD(ImmediateFinishTweenByGroup, group, forward);
  for (const Ref<UTween>& tween : TweensOf(group)) tween->TryImmediateFinish(forward ? 1 : 0);
}

void UIPrefabManifest::SetUITweenGroupCallBack(int group, const Delegate<void()>& finishCb,
                                               bool forward) {
  LUA_METHOD(SetUITweenGroupCallBack, group, finishCb, forward);
  Ref<UTween> last;
  for (const Ref<UTween>& tween : TweensOf(group)) {
    if (tween->GetDuration() > 0) last = tween;
  }
  last ? last->TellNextEnd(forward, finishCb) : finishCb();
}

float UIPrefabManifest::GetGroupMaxDuration(int groupId, Out<Ref<UTween>> maxTween) const {
  LUA_METHOD(GetGroupMaxDuration, groupId, maxTween);
  maxTween = none;
  float longest = -1;
  for (const Ref<UTween>& tween : TweensOf(groupId)) {
    if (tween->GetDuration() <= longest) continue;
    longest = tween->GetDuration();
    maxTween = tween;
  }
  return longest;
}

bool UIPrefabManifest::PlayEnterGroupSequence(bool bImmediate, const Delegate<void()>& finishCb) {
  LUA_METHOD(PlayEnterGroupSequence, bImmediate, finishCb);
  const bool moves = !enterTweenGroupList.empty();
  PlaySequence(true, bImmediate, finishCb);
  return moves;
}

bool UIPrefabManifest::PlayExitGroupSequence(bool bImmediate, const Delegate<void()>& finishCb) {
  LUA_METHOD(PlayExitGroupSequence, bImmediate, finishCb);
  PlaySequence(false, bImmediate, finishCb);
  return true;
}

Ref<engine::Sequence> UIPrefabManifest::GenPanelEnterSequence(bool bImmediate) {
  LUA_METHOD(GenPanelEnterSequence, bImmediate);
  return GenSequence(enterTweenGroupList, bImmediate, true);
}
Ref<engine::Sequence> UIPrefabManifest::GenPanelExistSequence(bool bImmediate) {
  LUA_METHOD(GenPanelExistSequence, bImmediate);
  return GenSequence(existTweenGroupList, bImmediate, false);
}

// The tweens of the groups as one sequence; none when all are over already.
Ref<engine::Sequence> UIPrefabManifest::GenSequence(const std::vector<int>& groups, bool bImmediate,
                                                    bool enters) {
  LUA_METHOD(GenSequence, groups, bImmediate, enters);
  if (bImmediate) {
    for (int group : groups) ImmediateFinishTweenByGroup(group, true);
    return none;
  }
  Ref<engine::Sequence> whole = engine::sequence();
  whole->owner(Ref(this));
  for (int group : groups) {
    Ref<engine::Sequence> together = engine::sequence();
    for (const Ref<UTween>& tween : TweensOf(group)) {
      Ref<engine::Tween> part = enters ? tween->CreateNewTween() : tween->CreateBackNewTween();
      if (part) together->insert(0, part);
    }
    whole->append(together);
  }
  return whole;
}

// Ends the running sequence and begins the next one. Only then those who wait for the former end
// hear of it, since they may answer by yet another. Who waits for one that is cut short by such an
// answer hears of it when the other one ends, or two who always answer would never let go.
void UIPrefabManifest::PlaySequence(bool enters, bool bImmediate,
                                    const Delegate<void()>& finishCb) {
  LUA_METHOD(PlaySequence, enters, bImmediate, finishCb);
  const std::vector<int> groups = enters ? enterTweenGroupList : existTweenGroupList;
  std::vector<Delegate<void()>> ended = std::exchange(waiting_, {});
  KillSequence();
  // Who waits for the end of a group's own play may answer by another sequence.
  for (int group : bImmediate ? std::vector<int>() : groups) {
    for (const Ref<UTween>& tween : TweensOf(group)) {
      if (tween) tween->Stop();
    }
  }
  engine::kill(sequence_);  // a callback of a tween may just have begun another one
  std::ranges::move(std::exchange(waiting_, {}), std::back_inserter(ended));
  sequence_ = groups.empty() ? none
              : enters       ? GenPanelEnterSequence(bImmediate)
                             : GenPanelExistSequence(bImmediate);
  if (sequence_) {
    sequence_->onComplete({this, [this] { TellEnd(std::exchange(waiting_, {})); }});
    if (tellsEnd_) waiting_ = std::exchange(ended, {});
  }
  (sequence_ ? waiting_ : ended).push_back(finishCb);
  TellEnd(ended);
}

void UIPrefabManifest::TellEnd(const std::vector<Delegate<void()>>& waiting) {
  LUA_METHOD(TellEnd, waiting);
  engine::Meanwhile telling(tellsEnd_, true);
  for (const auto& told : waiting) engine::guarded("end of a sequence", told);
}

// Brings the running sequence to its end, of which the rules are told.
void UIPrefabManifest::KillSequence() {
  LUA_METHOD(KillSequence);
  engine::kill(sequence_, true);
}

}  // namespace client::UI::StaticBindComponent
