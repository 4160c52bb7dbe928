#pragma once
#include <boost/describe.hpp>
#include <string>

#include "engine/math/math.h"

namespace client {

// The ground rectangle that a scene camera sees, in world x and z. A value: every
// holder owns a copy.
struct ViewPort {
  engine::Vec2 Center, Size;
  // The ground under the centre of the screen. A tilted camera sees more beyond it than before it.
  engine::Vec2 ViewPortCenter{};
  // The distance along the view to the farthest ground that is seen.
  float FarPlaneDistance = 0;

  engine::Vec2 Min() const { return Center - Size * 0.5f; }
  engine::Vec2 Max() const { return Center + Size * 0.5f; }
  engine::Rect RectInfo() const;

  // Whether a place lies in the rectangle, edges included. Of a 3D position x and z count.
  bool Contain(engine::Vec3 pos) const;
  bool Contain(engine::Vec2 pos) const;
  bool IsOverlaps(const engine::Rect& rect) const {  // touching is not enough
    engine::Vec2 min = Min(), max = Max();
    return rect.x + rect.width > min.x && rect.x < max.x && rect.y + rect.height > min.y &&
           rect.y < max.y;
  }
  bool IsSurround(const ViewPort& other) const;
  bool Equals(const ViewPort& other) const;  // whether both are the same rectangle
  std::string ToString() const;              // such as "(12.0, 34.5) (100.0, 80.0)"
};
BOOST_DESCRIBE_STRUCT(ViewPort, (), (Center, Size, ViewPortCenter, FarPlaneDistance))

// A change of the camera's view that is still to be told.
struct UpdateViewData {
  engine::Vec2 Center, Size;
  float Height = 0;        // the camera's height
  bool IsChecked = false;  // whether the change was told
};
BOOST_DESCRIBE_STRUCT(UpdateViewData, (), (Center, Size, Height, IsChecked))

}  // namespace client
