#pragma once
#include <string>

#include "client/core/object.h"

namespace client::Vorn::Fsm {

BOOST_DEFINE_ENUM_CLASS(EFsmStateType, Start, CGVideo, Login, CheckResUpdate, UpdateRes, Game,
                        InvalidDevice)

// One stretch of the client's life between its start and playing.
class FsmState : public Object {
 public:
  explicit FsmState(EFsmStateType type);

  virtual void Enter() = 0;
  // Twice a frame while the state is current.
  virtual void Execute();
  virtual void Exit() = 0;
  virtual void ReceiveMsg(const std::string& msg);
  virtual void DebugGUI();

  const int Type;  // an EFsmStateType
  BOOST_DESCRIBE_CLASS(FsmState, (Object), (Type), (), ())

 protected:
  // Leaving the update takes the rules away. The login starts them in any case; a state that may follow
  // in its place begins with this.
  void BringRulesBack();
};

}  // namespace client::Vorn::Fsm
