#pragma once
#include "engine/math/math.h"
#include "engine/scene/component.h"

namespace engine {

// A view onto the scene from its object's place, looking forward.
//
// Viewport points run from 0 to 1, screen points in pixels, both from the lower left; their z is
// the distance ahead of the camera, negative behind it.
class Camera : public Component {
 public:
  float fieldOfView = 60;  // vertical, in degrees
  float nearPlane = 0.3f;
  float farPlane = 1000;
  bool orthographic = false;
  float orthographicSize = 5;  // half the height of what it sees
  Rect viewport{0, 0, 1, 1};   // its part of the screen

  // The part of the screen in pixels.
  Rect pixelRect() const;
  float ratio() const;  // width by height

  Mat4 viewMatrix() const;
  Mat4 projectionMatrix() const;

  Vec3 worldToViewport(const Vec3& point) const;
  Vec3 worldToScreen(const Vec3& point) const;
  Vec3 viewportToWorld(const Vec3& point) const;
  Vec3 screenToWorld(const Vec3& point) const;
  // From the near plane on.
  Ray viewportRay(const Vec2& point) const;
  Ray screenRay(const Vec2& point) const;

  BOOST_DESCRIBE_CLASS(Camera, (Component),
                       (fieldOfView, nearPlane, farPlane, orthographic, orthographicSize, viewport),
                       (), ())

 private:
  Vec2 screenToViewport(const Vec2& point) const;
};

}  // namespace engine
