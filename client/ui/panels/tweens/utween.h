#pragma once
#include <array>
#include <vector>

#include "client/ui/panels/ui_prefab_manifest.h"
#include "engine/motion/tween.h"

namespace client {

BOOST_DEFINE_ENUM_CLASS(TweenIDType, PanelTween, ComponentTween)

// Moves its target from one state to another, and back. Each play begins in the stated state, wherever
// the target is. Those with a group play together with their panel.
class UTween : public engine::Component {
 public:
  virtual void Play();
  virtual void Stop();  // where it is, without a callback
  // From the end to the beginning, at once and with the ease the other way round. Positions in time are
  // seconds: an immediate one stops after the first.
  virtual void backPlay(bool bImmediate);
  virtual void TryImmediateFinish(float process);
  void immediatelyFinish();
  void Restart(bool bImmediate);
  void Pause();

  // Calls back once, when the present play in that direction is over, however it ends: a later one, a stop
  // and its destruction end it, too. While nothing plays, the next one counts.
  void TellEnd(bool forward, const Delegate<void()>& callback);
  virtual bool IsPlaying() const;

  // Its panel and group may have changed since it woke, as with a copy that went elsewhere.
  void JoinPanel();

  void ReBindData();  // after its states were changed
  void ChangeDelay(float changeDelay);
  void ResetUI();

  // Paused, for sequences.
  Ref<engine::Tween> CreateNewTween();
  Ref<engine::Tween> CreateBackNewTween();

  float GetDuration() const;  // with its delay
  engine::Ease GetCurDirEase(engine::Ease forwardEase, bool forward) const;
  bool isTweenAlive() const;
  Ref<engine::Transform> TargetTrans() const;

  bool bInitTweener = false;
  bool bAwakePlay = false;
  TweenIDType tweenType = TweenIDType::ComponentTween;
  int TweenGroup = 0;  // 0: none
  engine::Ease easeType = engine::Ease::Linear;
  float delay = 0;  // seconds, forward only
  bool bPlayForward = true;
  Weak<engine::Transform> targetTrans;  // else its own
  float duration = 1;
  int loopCount = 0;  // -1: without end
  engine::Repeat loopType = engine::Repeat::Restart;
  Delegate<void()> tweenerFinish;
  Delegate<void()> rewindFinish;
  Delegate<void()> onUpdateBack;  // at each step
  Weak<UI::StaticBindComponent::UIPrefabManifest> panelfest;
  int panelId = 0;
  BOOST_DESCRIBE_CLASS(UTween, (engine::Component),
                       (bInitTweener, bAwakePlay, tweenType, TweenGroup, easeType, delay,
                        bPlayForward, targetTrans, duration, loopCount, loopType, tweenerFinish,
                        rewindFinish, onUpdateBack, panelfest, panelId),
                       (), ())

 protected:
  // The kinds: a new tween, or none, and both states.
  virtual Ref<engine::Tween> InitializedTweener() = 0;
  virtual Ref<engine::Tween> InitializedBackTweener() = 0;
  virtual void setFromState() = 0;
  virtual void SetToState() = 0;

  // A play is over, there or on its way. Tells whoever waits, who may begin the next one.
  void EndPlay(bool forward, bool isThere);

  void wake() override;
  void onDestroy() override;

 private:
  Ref<engine::Tween> Create(bool forward);
  void LeavePanel();

  Ref<engine::Tween> tweener_;
  std::array<std::vector<Delegate<void()>>, 2> waiting_;  // for its end, backward and forward
  bool hasWoken_ = false;
  int groupKey_ = 0;  // under which it is registered; 0: nowhere
};

}  // namespace client
