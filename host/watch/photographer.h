#pragma once
#include <cstdint>
#include <string_view>
#include <unordered_map>

#include "engine/math/math.h"

namespace host {

// One thing in a picture. Lengths are parts of the screen's height.
struct Seen {
  std::string_view path;    // the thing's name below those above it, with # for numbers
  std::string_view look;    // mesh, picture or text of the thing
  bool isDrawn = false;     // whether something of the thing could be seen
  bool isOnScreen = false;  // whether the thing lies on the screen
  bool isInReach = true;    // what waits in a pool stands far beyond all that can be seen
  engine::Vec2 spot;        // the thing's place on the screen
  engine::Vec3 place;       // place in the world; for the user interface that on the screen
  float scale = 1;          // length of a unit of `place`
  float size = 0;
  engine::Vec3 forward, up;
  engine::Color color = engine::Color::white;

  bool inView() const { return isDrawn && isOnScreen; }
  bool isCamera() const { return look == cameraLook; }
  static constexpr const char* cameraLook = "camera";
};
using Picture = std::unordered_map<int64_t, Seen>;

// All that the client would draw now. What comes back from a pool counts as another thing; one that was in the former
// picture keeps its path.
Picture photograph(const Picture& former);

}  // namespace host
