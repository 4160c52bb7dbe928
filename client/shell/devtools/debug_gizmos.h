#pragma once
#include "client/core/object.h"
#include "engine/scene/component.h"

namespace client {

// Which debug drawings a developer wants to see.
class DebugGizmos : public engine::Component {
 public:
  bool IsCameraGizmos = true;
  bool IsFogGizmos = false;
  bool IsAOICache = false;
  bool IsDebugAudioSource = false;
  BOOST_DESCRIBE_CLASS(DebugGizmos, (engine::Component),
                       (IsCameraGizmos, IsFogGizmos, IsAOICache, IsDebugAudioSource), (), ())
};

}  // namespace client
