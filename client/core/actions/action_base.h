#pragma once
#include "client/core/actions/action.h"

namespace client::GameAction {

// What all timed actions share. An action works out its present value; its owner is called back on
// every change and once at the end, and applies the value to whatever it moves.
class ActionBase : public Action {
 public:
  void Start() override;
  // Starts the action with a wait ahead.
  virtual void DelayStart(float seconds);
  void Tick(float deltaTime) override;
  void Pause() override;
  void Resume() override;
  // Runs the action again from time 0. Its present value stays.
  void Reset() override;
  void Revert() override;
  // Ends the action without the callback.
  void Stop() override;
  void Destroy() override;

  virtual bool IsDone();
  bool CanTick();
  // A fresh action with the same settings, or none.
  virtual Ref<ActionBase> Copy();
  virtual bool CheckDelaying();
  void OnActionDone();

  bool isPause = true;
  bool isDone = true;
  Delegate<void()> CallBack;  // called at the action's end
  float totalDelay = 0;       // the wait ahead of the action, in seconds
  bool isDelayStart = false;  // the wait ahead is running
  float lastDeltaTime = 0;    // seconds passed in the wait, then in the action
  float Delay = 0;            // the length of the action itself, in seconds
  int guid = 0;
  Delegate<void()> OnValueChangedHanler;
  bool isRevert = false;
  BOOST_DESCRIBE_CLASS(ActionBase, (Action),
                       (isPause, isDone, CallBack, totalDelay, isDelayStart, lastDeltaTime, Delay,
                        guid, OnValueChangedHanler, isRevert),
                       (), ())

 protected:
  // Takes the action's first value, at each start.
  virtual void Begin();
  // Moves the action's time on. False while the action rests or waits.
  bool Advance(float deltaTime);
  // The share of the action's length that has passed; beyond 1 when it is over.
  float Progress() const;
};

}  // namespace client::GameAction
