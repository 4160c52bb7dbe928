#pragma once
#include "client/core/manager_base.h"

namespace client {

// Saves power while nobody plays. Nothing enters a low-battery mode yet, so there is none to leave.
class GameBattery : public ManagerBase<GameBattery> {
 public:
  void Init();
  void ExitLowBatteryMode();
  void Destroy() override;
  BOOST_DESCRIBE_CLASS(GameBattery, (ManagerBase<GameBattery>), (), (), ())
};

}  // namespace client
