#pragma once
#include "client/scene/lactor.h"

namespace client {

// An army on the world map, as the rules lead it. Nobody makes any yet.
class LArm : public LActor {
 public:
  LArm();

  // A drag has begun on the user interface and goes on here. Nothing yet.
  virtual void JumpTouchBegin();

  bool IsMyself = false;  // the player's own
  BOOST_DESCRIBE_CLASS(LArm, (LActor), (IsMyself), (), ())
};

}  // namespace client
