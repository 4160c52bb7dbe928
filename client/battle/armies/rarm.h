#pragma once
#include "client/scene/ractor.h"

namespace client {

// Shows an army. So far only what others ask of it: it has no soldiers yet.
class RArm : public RActor {
 public:
  BOOST_DESCRIBE_CLASS(RArm, (RActor), (), (), ())
};

}  // namespace client
