#pragma once
#include <array>
#include <vector>

#include "client/ui/panels/ui_prefab_manifest.h"
#include "engine/motion/tween.h"

namespace client {

BOOST_DEFINE_ENUM_CLASS(TweenIDType, PanelTween, ComponentTween)

// A tween that moves its target from one state to another, and back. Each play begins in the stated
// state, wherever the target is. Tweens with a group play together with their panel.
class UTween : public engine::Component {
 public:
  virtual void Play();
  virtual void Stop();  // stops the target where it is, without a callback
  // Plays from the end to the beginning, without the delay and with the ease the other way round.
  // An immediate play stops after the first second.
  virtual void backPlay(bool bImmediate);
  virtual void TryImmediateFinish(float process);
  void immediatelyFinish();
  void Restart(bool bImmediate);
  void Pause();

  // Calls back once, when the present play in that direction is over, however it ends: a later
  // play, a stop and the tween's destruction end it, too. While nothing plays, the next play
  // counts.
  void TellEnd(bool forward, const Delegate<void()>& callback);
  // The same, but when the tween's group is played anew, the end of that play counts.
  void TellNextEnd(bool forward, const Delegate<void()>& callback);
  void PlayInGroup(bool forward);
  virtual bool IsPlaying() const;

  // Registers the tween with its present panel and group, which may have changed since it woke, as
  // with a copy that went elsewhere.
  void JoinPanel();

  void ReBindData();  // reads the tween's states again after they were changed
  void ChangeDelay(float changeDelay);
  void ResetUI();

  // Make a paused tween for a sequence.
  Ref<engine::Tween> CreateNewTween();
  Ref<engine::Tween> CreateBackNewTween();

  float GetDuration() const;  // the tween's length with its delay, in seconds
  engine::Ease GetCurDirEase(engine::Ease forwardEase, bool forward) const;
  bool isTweenAlive() const;
  Ref<engine::Transform> TargetTrans() const;

  bool bInitTweener = false;
  bool bAwakePlay = false;
  TweenIDType tweenType = TweenIDType::ComponentTween;
  int TweenGroup = 0;  // the tween's group in its panel; 0 for none
  engine::Ease easeType = engine::Ease::Linear;
  float delay = 0;  // seconds before the tween starts, only when it plays forward
  bool bPlayForward = true;
  Weak<engine::Transform> targetTrans;  // the object that is moved; none for the tween's own
  float duration = 1;
  int loopCount = 0;  // how often the tween plays; -1 for without end
  engine::Repeat loopType = engine::Repeat::Restart;
  Delegate<void()> tweenerFinish;
  Delegate<void()> rewindFinish;
  Delegate<void()> onUpdateBack;  // called at each step of the tween
  Weak<UI::StaticBindComponent::UIPrefabManifest> panelfest;
  int panelId = 0;
  static constexpr engine::Limit limits[] = {{"delay", 0}, {"duration", 0}, {"loopCount", -1}};
  std::string slip() const;
  BOOST_DESCRIBE_CLASS(UTween, (engine::Component),
                       (bInitTweener, bAwakePlay, tweenType, TweenGroup, easeType, delay,
                        bPlayForward, targetTrans, duration, loopCount, loopType, tweenerFinish,
                        rewindFinish, onUpdateBack, panelfest, panelId),
                       (), ())

 protected:
  // Every kind of tween has these: a new engine tween for each direction, or none, and both states.
  virtual Ref<engine::Tween> InitializedTweener() = 0;
  virtual Ref<engine::Tween> InitializedBackTweener() = 0;
  virtual void setFromState() = 0;
  virtual void SetToState() = 0;

  // Notes that a play has ended, with the target there or still on its way. Tells whoever waits,
  // who may begin the next play.
  void EndPlay(bool forward, bool isThere);

  void wake() override;
  void onDestroy() override;

 private:
  Ref<engine::Tween> Create(bool forward);
  void TellEnded();
  void LeavePanel();

  Ref<engine::Tween> tweener_;
  // Callbacks for the end of a play, backward and forward.
  std::array<std::vector<Delegate<void()>>, 2> waiting_, waitingForNext_;
  std::vector<Delegate<void()>> ended_;  // callbacks that are yet to hear of an end
  bool begins_ = false;                  // a play is being made
  bool hasWoken_ = false;
  int groupKey_ = 0;  // the key under which the tween is registered; 0 for none
};

}  // namespace client
