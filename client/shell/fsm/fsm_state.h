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
  // Called twice a frame while the state is current.
  virtual void Execute();
  virtual void Exit() = 0;
  virtual void ReceiveMsg(const std::string& msg);
  virtual void DebugGUI();

  const int Type;  // an EFsmStateType
  BOOST_DESCRIBE_CLASS(FsmState, (Object), (Type), (), ())

 protected:
  // Starts the rules again, which are gone after an update. The login does that in any
  // case; a state that may follow an update in the login's place begins with this.
  void BringRulesBack();
};

}  // namespace client::Vorn::Fsm
