#pragma once
#include "client/core/object.h"

namespace client {

// Leads one kind of world scene from entering to leaving it.
class WorldSceneManagerBase : public Object {
 public:
  virtual void OnExit();
  BOOST_DESCRIBE_CLASS(WorldSceneManagerBase, (Object), (), (), ())
};

}  // namespace client
