#pragma once
#include <string>

#include "client/core/object.h"
#include "engine/math.h"

namespace client {

// Constants that many subsystems share.
class GameDefine {
 public:
  static inline const std::string TERRIAN_LAYER = "TerrianLayer";

  // The city's building grid, in cells, and one side of a cell in world units.
  static constexpr int CITY_BUILD_MAX_LENGTH = 55;
  static constexpr float CITY_PER_GRIDE_LENGTH = 0.0635f;
  // One side of the square in its middle that the player may build on.
  static inline int CITY_BUILD_SET_LENGTH = CITY_BUILD_MAX_LENGTH;
  // From the corner of the city's ground to that of the grid.
  static inline engine::Vec2 CityBuildingOffset{4, 4};

  // In pixels. Worked out once.
  static engine::Vec2 ScreenCenter();
  static inline engine::Vec2 _screenCenter;
  BOOST_DESCRIBE_CLASS(GameDefine, (),
                       (TERRIAN_LAYER, CITY_BUILD_MAX_LENGTH, CITY_PER_GRIDE_LENGTH,
                        CITY_BUILD_SET_LENGTH, CityBuildingOffset, _screenCenter),
                       (), ())
};

}  // namespace client
