#pragma once
#include "engine/assets/asset.h"

namespace engine {

// A sound.
class AudioClip final : public Asset {
 public:
  BOOST_DESCRIBE_CLASS(AudioClip, (Asset), (), (), ())
};

}  // namespace engine
