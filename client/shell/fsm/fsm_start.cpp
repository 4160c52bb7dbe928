/*
 * Decides in Execute where the client goes first: to the login if DeviceVerify::Demand returns
 * true, otherwise to InvalidDevice. Enter and Exit do no work of their own.
 */
#include "client/shell/fsm/fsm_start.h"

#include "client/shell/device/device_verify.h"
#include "client/shell/fsm/fsm_manager.h"

namespace client::Vorn::Fsm {

FsmStart::FsmStart() : FsmState(EFsmStateType::Start) { LUA_CONSTRUCTOR(FsmStart); }

void FsmStart::Enter() { LUA_METHOD(Enter); }

void FsmStart::Execute() {
  LUA_METHOD(Execute);
  FsmManager::Instance()->ChangeState(DeviceVerify::Demand() ? EFsmStateType::Login
                                                             : EFsmStateType::InvalidDevice);
}

void FsmStart::Exit() { LUA_METHOD(Exit); }

}  // namespace client::Vorn::Fsm
