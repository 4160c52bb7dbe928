#include "client/shell/fsm/fsm_update_res.h"

namespace client::Vorn::Fsm {

FsmUpdateRes::FsmUpdateRes() : FsmState(EFsmStateType::UpdateRes) { LUA_CONSTRUCTOR(FsmUpdateRes); }

void FsmUpdateRes::Enter() { LUA_METHOD(Enter); }

void FsmUpdateRes::Exit() { LUA_METHOD(Exit); }

}  // namespace client::Vorn::Fsm
