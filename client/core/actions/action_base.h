#pragma once
#include "client/core/actions/action.h"

namespace client::GameAction {

// What all timed actions share. An action works out its present value; its owner is called back on
// every change and once at the end, and applies the value to whatever it moves.
class ActionBase : public Action {
 public:
  void Start() override;
  // Starts it with a wait ahead.
  virtual void DelayStart(float seconds);
  void Tick(float deltaTime) override;
  void Pause() override;
  void Resume() override;
  // Runs it again from time 0. The present value stays.
  void Reset() override;
  void Revert() override;
  // Ends it without the callback.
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
  Delegate<void()> CallBack;  // at the end
  float totalDelay = 0;       // the wait ahead, in seconds
  bool isDelayStart = false;  // that wait is running
  float lastDeltaTime = 0;    // gathered in the wait, then in the action itself
  float Delay = 0;            // how long the action itself takes, in seconds
  int guid = 0;
  Delegate<void()> OnValueChangedHanler;
  bool isRevert = false;
  BOOST_DESCRIBE_CLASS(ActionBase, (Action),
                       (isPause, isDone, CallBack, totalDelay, isDelayStart, lastDeltaTime, Delay,
                        guid, OnValueChangedHanler, isRevert),
                       (), ())

 protected:
  // At each start. Takes the first value.
  virtual void Begin();
  // Moves the time on. False while the action rests or waits.
  bool Advance(float deltaTime);
  // How much of the action's length has passed; beyond 1 when it is over.
  float Progress() const;
};

}  // namespace client::GameAction
