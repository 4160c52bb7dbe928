#pragma once
#include "engine/assets/asset.h"

namespace engine {

// How a tree of objects moves.
class AnimationClip final : public Asset {
 public:
  BOOST_DESCRIBE_CLASS(AnimationClip, (Asset), (), (), ())
};

}  // namespace engine
