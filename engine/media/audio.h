#pragma once
#include "engine/assets/asset.h"
#include "engine/scene/component.h"

namespace engine {

// A sound as the engine knows it: only its length, since nothing is played here.
class AudioClip final : public Asset {
 public:
  float length = 1;  // length of the sound in seconds
  static constexpr Limit limits[] = {{"length", aboveZero}};
  BOOST_DESCRIBE_CLASS(AudioClip, (Asset), (length), (), ())
};

// The player's ear in the scene: hears at its object's place, while it is enabled.
class AudioListener final : public Component {
 public:
  BOOST_DESCRIBE_CLASS(AudioListener, (Component), (), (), ())
};

}  // namespace engine
