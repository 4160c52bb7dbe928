/*
 * Holds the client's states and moves between them. A change looks up the wanted state by its
 * type, lets the present one exit, then makes the new one current and enters it. Frame calls,
 * messages and the debug view go to the current state. States have to be added before
 * SetDefaultState or ChangeState can find them, and Start needs a default.
 */
#include "client/shell/fsm/fsm_manager.h"

#include <stdexcept>

#include "client/core/logger.h"
#include "client/core/manager_bodies.h"
#include "engine/base/log.h"

namespace client::Vorn::Fsm {

void FsmManager::AddState(const Ref<FsmState>& state) {
  LUA_METHOD(AddState, state);
  if (!state) throw std::invalid_argument("FsmManager.AddState: no state");
  if (std::find(states_.begin(), states_.end(), state) == states_.end()) states_.push_back(state);
}

void FsmManager::SetDefaultState(int runStateType) {
  LUA_METHOD(SetDefaultState, runStateType);
  runState_ = Find(runStateType);
}

void FsmManager::Start() {
  LUA_METHOD(Start);
  if (!runState_) return Logger::LogError("Fsm system must set run state");
  EnterCurrent();
}

void FsmManager::ChangeState(EFsmStateType stateType) {
  LUA_METHOD(ChangeState, stateType);
  ChangeState(static_cast<int>(stateType));
}

void FsmManager::ChangeState(int stateType) {
  LUA_METHOD_N(2, ChangeState, stateType);
  Ref<FsmState> next = Find(stateType);
  if (!next) return Logger::LogError("Can not found state {0}", {stateType});
  // A set next_ means that an Exit is still running further up the call stack. A change asked for
  // there just replaces the target: if Login is left for Game and its Exit asks for UpdateRes,
  // UpdateRes is entered and Game is not.
  const bool isLeaving = static_cast<bool>(std::exchange(next_, next));
  if (isLeaving) return;  // the state that is being left leads elsewhere
  // A failing Exit must not break off the change, or next_ would stay set and later changes would
  // return early.
  if (Ref<FsmState> last = runState_) engine::guarded("left state", [&] { last->Exit(); });
  // next_ is cleared before entering, so that an Enter may itself ask for a full change.
  runState_ = std::exchange(next_, none);
  EnterCurrent();
}

void FsmManager::SendMesg(const std::string& msg) {
  LUA_METHOD(SendMesg, msg);
  if (Ref<FsmState> state = runState_) state->ReceiveMsg(msg);
}

int FsmManager::RunStateType() const { LUA_GET(RunStateType, runState_ ? runState_->Type : 0); }

void FsmManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  Update();
}

void FsmManager::Update() {
  LUA_METHOD(Update);
  if (Ref<FsmState> state = runState_) state->Execute();
}

void FsmManager::End() {
  LUA_METHOD(End);
  // Keeps the state alive for its Exit, which comes after the base's End.
  Ref<FsmState> last = runState_;
  ModuleManager::End();
  if (last) last->Exit();
}

void FsmManager::DebugGUI() {
  LUA_METHOD(DebugGUI);
  if (Ref<FsmState> state = runState_) state->DebugGUI();
}

Ref<FsmState> FsmManager::Find(int stateType) const {
  LUA_METHOD(Find, stateType);
  for (const Ref<FsmState>& state : states_) {
    if (state->Type == stateType) return state;
  }
  return none;
}

void FsmManager::EnterCurrent() {
  LUA_METHOD(EnterCurrent);
  Ref<FsmState> state = runState_;  // kept, as entering may already lead on to the next state
  Entering(state->Type);
  state->Enter();
}

}  // namespace client::Vorn::Fsm

template class client::ManagerBase<client::Vorn::Fsm::FsmManager>;
template class client::ModuleManager<client::Vorn::Fsm::FsmManager>;
