#pragma once
#include "client/core/manager_base.h"

namespace client {

// The server's clock as the rules know it. Without rules the game's own clock answers.
class GameTimeManager : public ManagerBase<GameTimeManager> {
 public:
  using GetServerTimeDelegate = Delegate<double()>;
  using GetFormatUtcServerTimeDelegate = Delegate<std::string(std::string format)>;
  using GetNetWorkDelay = Delegate<double()>;

  // Binds the functions of the rules' table "NetSystem".
  void Init();
  void Destroy() override;

  double GetServerTime();  // the server's time in milliseconds
  std::string GetFormatUtcServerTime(const std::string& format);
  double GetCurNetWorkDelay();  // the network's delay in milliseconds
  BOOST_DESCRIBE_CLASS(GameTimeManager, (ManagerBase<GameTimeManager>), (), (), ())

 private:
  GetServerTimeDelegate getServerTimeHandler_;
  GetFormatUtcServerTimeDelegate getFormatUtcServerTimeHandler_;
  GetNetWorkDelay getNetWorkDelayHandler_;
};

}  // namespace client
