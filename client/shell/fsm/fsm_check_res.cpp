#include "client/shell/fsm/fsm_check_res.h"

namespace client::Vorn::Fsm {

FsmCheckRes::FsmCheckRes() : FsmState(EFsmStateType::CheckResUpdate) {
  LUA_CONSTRUCTOR(FsmCheckRes);
}

void FsmCheckRes::Enter() { LUA_METHOD(Enter); }

void FsmCheckRes::Exit() { LUA_METHOD(Exit); }

}  // namespace client::Vorn::Fsm
