#pragma once
#include <boost/describe/enum.hpp>
#include <string>
#include <vector>

#include "engine/graphics/command_buffer.h"
#include "engine/graphics/graphics.h"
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
  Rect viewport{0, 0, 1, 1};   // its part of the screen, or of its target

  int layers = -1;  // of the objects that it shows
  float depth = 0;  // lower ones draw first
  enum class Clear { Sky = 1, Color, Depth, Nothing };
  BOOST_DESCRIBE_NESTED_ENUM(Clear, Sky, Color, Depth, Nothing)
  Clear clear = Clear::Sky;
  Color background;
  bool isMain = false;
  Ref<RenderTexture> target;  // it draws there instead of on the screen

  // The first active one that is marked as main, and all active ones, by id.
  static Ref<Camera> main();
  static std::vector<Ref<Camera>> all();

  // Steps that it carries out after all that it draws: in every frame until they are detached, or in
  // the next one alone.
  void attach(const Ref<CommandBuffer>& buffer, bool once = false);
  void detach(const std::string& name);
  // For the drawing.
  std::vector<std::string> carryOutBuffers();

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
                       (fieldOfView, nearPlane, farPlane, orthographic, orthographicSize, viewport,
                        layers, depth, clear, background, isMain, target),
                       (), ())

 protected:
  void onEnable() override;
  void onDisable() override;

 private:
  struct Attached {
    Ref<CommandBuffer> buffer;
    bool once;
  };

  Vec2 screenToViewport(const Vec2& point) const;

  std::vector<Attached> attached_;
};

}  // namespace engine
