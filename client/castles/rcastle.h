#pragma once
#include "client/scene/ractor.h"

namespace client {

// Shows a castle.
class RCastle : public RActor {
 public:
  RCastle();
  BOOST_DESCRIBE_CLASS(RCastle, (RActor), (), (), ())
};

}  // namespace client
