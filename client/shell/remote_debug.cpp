#include "client/shell/remote_debug.h"

namespace client {

// There is no listener yet.
void RemoteDebug::StartListen() { LUA_METHOD(StartListen); }

void RemoteDebug::Stop() { LUA_METHOD(Stop); }

}  // namespace client

template class client::Singleton<client::RemoteDebug>;
