#pragma once
#include "client/core/module_manager.h"

namespace client {

enum class ENetworkState { None = 3, Connecting = 4, Connected = 5, ConnectTimeOut = 6 };
BOOST_DESCRIBE_ENUM(ENetworkState, None, Connecting, Connected, ConnectTimeOut)

// The connection to the game server.
class NetManager : public ModuleManager<NetManager> {
 public:
  ENetworkState State() const;
  // For the rules to fill.
  void PrintSocketState();
  BOOST_DESCRIBE_CLASS(NetManager, (ModuleManager<NetManager>), (), (), ())
};

}  // namespace client
