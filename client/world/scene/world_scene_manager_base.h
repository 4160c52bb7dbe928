#pragma once
#include "client/core/lua/value.h"
#include "client/core/object.h"

namespace client {

// Leads one kind of world scene from entering to leaving it.
class WorldSceneManagerBase : public Object {
 public:
  virtual void OnExit();
  // 1: the blocks in view have their ground.
  virtual void ReceiveMsg(int message, const Args& args);
  BOOST_DESCRIBE_CLASS(WorldSceneManagerBase, (Object), (), (), ())
};

}  // namespace client
