// The panel's groups of tweens, and the sequences in which the panel enters and leaves.
#include "client/core/logger.h"
#include "client/core/lua_event_manager.h"
#include "client/ui/panels/tweens/uitween_group_manager.h"
#include "client/ui/panels/tweens/utween.h"
#include "client/ui/panels/ui_prefab_manifest.h"
#include "engine/base/log.h"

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
  for (const Ref<UTween>& tween : tweens) forward ? tween->Play() : tween->backPlay(false);
  bool plays = !tweens.empty() && tweens.front()->IsPlaying();
  plays ? tweens.front()->TellEnd(forward, finishCb) : finishCb();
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
  last ? last->TellEnd(forward, finishCb) : finishCb();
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
  KillSequence(false);
  if (enterTweenGroupList.empty()) {
    finishCb();
    return false;
  }
  if (enter_.sequence) KillSequence(true);
  PlaySequence(true, GenPanelEnterSequence(bImmediate), finishCb);
  return true;
}

bool UIPrefabManifest::PlayExitGroupSequence(bool bImmediate, const Delegate<void()>& finishCb) {
  LUA_METHOD(PlayExitGroupSequence, bImmediate, finishCb);
  KillSequence(true);
  if (existTweenGroupList.empty()) {
    finishCb();
    return true;
  }
  KillSequence(false);
  PlaySequence(false, GenPanelExistSequence(bImmediate), finishCb);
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
    const std::vector<Ref<UTween>> tweens = TweensOf(group);
    if (tweens.empty())
      engine::Log::errorOnce("The panel " + name() + " comes or goes without its group " +
                             std::to_string(group) + ", since no tween has this TweenGroup");
    for (const Ref<UTween>& tween : tweens) {
      Ref<engine::Tween> part = enters ? tween->CreateNewTween() : tween->CreateBackNewTween();
      if (part) together->insert(0, part);
    }
    whole->append(together);
  }
  return whole;
}

void UIPrefabManifest::PlaySequence(bool bEnterTween, const Ref<engine::Sequence>& sequence,
                                    const Delegate<void()>& finishCb) {
  LUA_METHOD(PlaySequence, bEnterTween, sequence, finishCb);
  Playing& playing = bEnterTween ? enter_ : exit_;
  // A callback that starts a sequence whenever one ends may just have done so: that one is dropped.
  engine::kill(std::exchange(playing, {}).sequence);
  if (!sequence) return finishCb();
  playing = {sequence, finishCb};
  sequence->onComplete({this, [&playing] { std::exchange(playing, {}).finished(); }});
}

// Brings the running sequence to its end, of which the rules are told.
void UIPrefabManifest::KillSequence(bool bEnterTween) {
  LUA_METHOD(KillSequence, bEnterTween);
  engine::kill(bEnterTween && enter_.sequence ? enter_.sequence : exit_.sequence, true);
}

}  // namespace client::UI::StaticBindComponent
