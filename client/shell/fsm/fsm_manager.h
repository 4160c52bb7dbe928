#pragma once
#include <string>
#include <vector>

#include "client/core/module_manager.h"
#include "client/shell/fsm/fsm_state.h"

namespace client::Vorn::Fsm {

// Leads the client from its start to playing: holds the states and drives the current
// one. Once the rules run, they change the states.
class FsmManager : public ModuleManager<FsmManager> {
 public:
  void AddState(const Ref<FsmState>& state);
  // Makes a state the current one, though it is entered only by Start.
  void SetDefaultState(int runStateType);

  void Start() override;
  void ChangeState(EFsmStateType stateType);
  void ChangeState(int stateType);
  void SendMesg(const std::string& msg);
  int RunStateType() const;

  void Tick(float deltaTime) override;
  void Update() override;
  void End() override;
  void DebugGUI() override;

  // For the host: called with each state's type when the state is about to be entered.
  static inline DelegateList<void(int stateType)> Entering;
  BOOST_DESCRIBE_CLASS(FsmManager, (ModuleManager<FsmManager>), (), (), ())

 private:
  Ref<FsmState> Find(int stateType) const;
  void EnterCurrent();

  std::vector<Ref<FsmState>> states_;
  Ref<FsmState> runState_, next_;  // the present state, and the next one while that is left
};

}  // namespace client::Vorn::Fsm
