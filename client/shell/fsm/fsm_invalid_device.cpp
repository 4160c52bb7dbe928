#include "client/shell/fsm/fsm_invalid_device.h"

#include "client/shell/fsm/builtin_screen.h"
#include "client/shell/sdk/tap_sdk_manager.h"

namespace client::Vorn::Fsm {

FsmInvalidDevice::FsmInvalidDevice() : FsmState(EFsmStateType::InvalidDevice) {
  LUA_CONSTRUCTOR(FsmInvalidDevice);
}

void FsmInvalidDevice::Enter() {
  LUA_METHOD(Enter);
  ShowBuiltinScreen("UI/UITip");
  TapSDKManager::TrackEvent(TapSDKManager::EVENT_KEY_START_DEVICE_NOT_PASS);
}

void FsmInvalidDevice::Execute() { LUA_METHOD(Execute); }

void FsmInvalidDevice::Exit() { LUA_METHOD(Exit); }

}  // namespace client::Vorn::Fsm
