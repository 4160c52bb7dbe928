#pragma once
#include <boost/describe/enum.hpp>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/callback.h"
#include "engine/graphics/render_texture.h"
#include "engine/math/math.h"
#include "engine/pipeline/draw_event.h"
#include "engine/scene/component.h"

namespace engine {

class CommandBuffer;
class DrawTarget;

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

  // Settings and place of another one, but for the main mark and what is attached.
  void copyFrom(const Camera& other);

  // Steps that it carries out among its own: in every frame until they are detached, or in the next one
  // alone.
  void attach(const Ref<CommandBuffer>& buffer, DrawEvent event = DrawEvent::AfterAll,
              bool once = false);
  void detach(const Ref<CommandBuffer>& buffer);
  void detach(const std::string& name);
  // Called when its picture is finished; copies of it are taken with the buffer.
  CallbackList<void(const Ref<CommandBuffer>& buffer, const DrawTarget& picture)> onPicture;
  // Draws at once, also when it doesn't run. Its stack stays out.
  void drawNow();

  // The part of the screen in pixels.
  Rect pixelRect() const;
  float ratio() const;  // width by height

  Mat4 viewMatrix() const;
  Mat4 projectionMatrix() const;
  // By hand, until nothing is given.
  void setViewMatrix(const std::optional<Mat4>& view) { ownView_ = view; }
  void setProjectionMatrix(const std::optional<Mat4>& projection) { ownProjection_ = projection; }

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
  friend class CameraDrawing;
  struct Attached {
    Ref<CommandBuffer> buffer;
    DrawEvent event;
    bool once;
  };

  Vec2 screenToViewport(const Vec2& point) const;
  Vec3 fromOwnSpace(const Vec3& point) const;

  std::optional<Mat4> ownView_, ownProjection_;
  std::vector<Attached> attached_;
};

}  // namespace engine
