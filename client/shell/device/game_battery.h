#pragma once
#include "client/core/event_manager.h"

namespace client {

// Reasons for saving power. They are flags, as several may hold at once.
enum class LowBatteryReason { None = 0, LongTimeIdle = 1, LowBattery = 16, UserSet = 256 };
BOOST_DESCRIBE_ENUM(LowBatteryReason, None, LongTimeIdle, LowBattery, UserSet)

// Saves power when nobody has touched the screen for five minutes, or when the player
// asks for it. What that means is up to the rules: their "QualityConfig" lowers the
// settings and brings them back.
class GameBattery : public ManagerBase<GameBattery> {
 public:
  void Init();
  // Begins and ends the watch for touches. Both are called by the rules.
  void Start();
  void Stop();
  void Tick(float deltaTime) override;
  // Ends power saving and the watch.
  void Destroy() override;

  void EnterLowBatteryMode(LowBatteryReason reason);
  void EnterUserSetLowBatteryMode();
  void ExitLowBatteryMode();
  // Has the rules bring the settings back.
  void ClearBatteryModeSetting();

  bool IsInLowBatteryMode() const;
  bool IsInUserSetLowBatteryMode() const;
  bool IsInLongTimeIdleLowBatteryMode() const;
  BOOST_DESCRIBE_CLASS(GameBattery, (ManagerBase<GameBattery>), (), (), ())

 private:
  void WaitAnew();
  void OnAppResume(const Ref<IMessage>& message);
  void CheckIdle();
  void Ask(const Delegate<void()>& rules);
  bool Has(LowBatteryReason reason) const;

  bool isStart_ = false;
  double idleTimeDeadLine_ = 0;  // real time at which the player counts as idle
  int curLowBatteryReason_ = 0;  // flags of LowBatteryReason
  // Another quality level ends power saving, but not the one that the rules choose for it.
  bool isAsking_ = false;

  Delegate<void()> enterIdleLowBatteryModeHandler_;
  Delegate<void()> exitLowBatteryModeHandler_;
  Delegate<void()> enterUseLowBatteryModeHandler_;
};

}  // namespace client
