#pragma once
#include "client/core/object.h"

namespace client {

// Lets a developer's machine run Lua in this client. It listens only while the setting is on.
class RemoteDebug : public Object {
 public:
  static Ref<RemoteDebug> Instance();

  void StartListen();
  void Stop();

  static inline bool Enabled = false;
  BOOST_DESCRIBE_CLASS(RemoteDebug, (Object), (Enabled), (), ())
};

}  // namespace client
