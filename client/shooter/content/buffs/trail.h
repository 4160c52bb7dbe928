#pragma once
#include <vector>

#include "engine/math/math.h"

namespace client::Vorn::ShootingGame {

// Fires on the ground behind somebody who walks.
struct Trail {
  struct Fire {
    engine::Vec3 place;
    float left;  // seconds until the fire is out
  };

  // Lets the fires follow somebody: each time that he has gone this way, a new fire begins and
  // burns for so many seconds.
  void Follow(engine::Vec3 place, float way, float burns, float deltaTime) {
    if (float gap = distance(place, last); gap > way) {
      last = gap < 2 * way ? lerp(last, place, way / gap) : place;
      fires.push_back({last, burns});
    }
    for (Fire& fire : fires) fire.left -= deltaTime;
    std::erase_if(fires, [](const Fire& fire) { return fire.left <= 0; });
  }

  std::vector<Fire> fires;
  engine::Vec3 last;  // place where the latest fire began
};

}  // namespace client::Vorn::ShootingGame
