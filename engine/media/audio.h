#pragma once
#include "engine/assets/asset.h"
#include "engine/scene/component.h"

namespace engine {

// A sound.
class AudioClip final : public Asset {
 public:
  float length = 1;  // seconds
  BOOST_DESCRIBE_CLASS(AudioClip, (Asset), (length), (), ())
};

// Hears for the player, at its object's place, while it is enabled.
class AudioListener final : public Component {
 public:
  BOOST_DESCRIBE_CLASS(AudioListener, (Component), (), (), ())
};

}  // namespace engine
