#pragma once
#include "client/core/singleton.h"

namespace client {

// Lets a developer's machine run Lua in this client. It listens only while the setting is on.
class RemoteDebug : public Singleton<RemoteDebug> {
 public:
  void StartListen();
  void Stop();

  static inline bool Enabled = false;
  BOOST_DESCRIBE_CLASS(RemoteDebug, (Singleton<RemoteDebug>), (Enabled), (), ())
};

}  // namespace client
