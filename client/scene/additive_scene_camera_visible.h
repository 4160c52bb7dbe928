#pragma once
#include "client/core/event_manager.h"

namespace client {

// Whether the camera of an additive scene shows.
class AdditiveSceneCameraVisible : public IMessage {
 public:
  bool visible = false;
  BOOST_DESCRIBE_CLASS(AdditiveSceneCameraVisible, (IMessage), (visible), (), ())
};

}  // namespace client
