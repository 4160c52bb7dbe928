#include "client/shell/remote_debug.h"

#include "client/core/singletons.h"

namespace client {

Ref<RemoteDebug> RemoteDebug::Instance() {
  LUA_STATIC_GET(RemoteDebug, Instance);
  return Singletons::Only<RemoteDebug>();
}

// There is no listener yet.
void RemoteDebug::StartListen() { LUA_METHOD(StartListen); }

void RemoteDebug::Stop() { LUA_METHOD(Stop); }

}  // namespace client
