#pragma once
#include <boost/describe/class.hpp>

#include "engine/pipeline/command_buffer.h"

namespace client::Vorn::Rendering {

// What shaders must know to read the main light's shadow map.
struct ShadowReceiverParams {
  engine::Vec4 _ShadowmapSize;  // 1 / width, 1 / height, width, height of the shadow map
  engine::Vec4 _ShadowParams;   // strength of the shadow, 1 for soft edges
  // A soft edge is the mean of four samples of the shadow map, at these distances from the point.
  bool SupportsBoxFilterForShadows = false;
  engine::Vec4 _ShadowOffset0, _ShadowOffset1, _ShadowOffset2, _ShadowOffset3;

  void Push(engine::CommandBuffer& buffer, bool soft) const;
  BOOST_DESCRIBE_CLASS(ShadowReceiverParams, (),
                       (_ShadowmapSize, _ShadowParams, SupportsBoxFilterForShadows, _ShadowOffset0,
                        _ShadowOffset1, _ShadowOffset2, _ShadowOffset3),
                       (), ())
};

}  // namespace client::Vorn::Rendering
