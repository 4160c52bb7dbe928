#include "client/shell/fsm/fsm_state.h"

namespace client::Vorn::Fsm {

FsmState::FsmState(EFsmStateType type) : Type(static_cast<int>(type)) {
  LUA_CONSTRUCTOR(FsmState, type);
}

void FsmState::Execute() { LUA_METHOD(Execute); }

void FsmState::ReceiveMsg(const std::string& msg) { LUA_METHOD(ReceiveMsg, msg); }

void FsmState::DebugGUI() { LUA_METHOD(DebugGUI); }

}  // namespace client::Vorn::Fsm
