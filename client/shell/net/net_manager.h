#pragma once
#include "client/core/module_manager.h"

namespace client {

// The connection to the game server.
class NetManager : public ModuleManager<NetManager> {
 public:
  // For the rules to fill.
  void PrintSocketState();
  BOOST_DESCRIBE_CLASS(NetManager, (ModuleManager<NetManager>), (), (), ())
};

}  // namespace client
