#pragma once

namespace engine {

// How many tweens and sequences the game expects at once.
struct TweenCapacity {
  int tweens = 200, sequences = 50;
};
inline TweenCapacity tweenCapacity;

}  // namespace engine
