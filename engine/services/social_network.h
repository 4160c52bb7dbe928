#pragma once
#include "engine/base/object.h"

namespace engine {

// The service that lets players sign in with their account of a social network.
class SocialNetwork : public Object {
 public:
  virtual void start() = 0;
};

}  // namespace engine
