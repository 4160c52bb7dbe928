#include "client/shell/sdk/tap_sdk_manager.h"

namespace client {

void TapSDKManager::TrackEvent(const std::string& eventName) {
  LUA_STATIC(TapSDKManager, TrackEvent, eventName);
}

}  // namespace client
