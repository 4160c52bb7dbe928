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
  float fieldOfView = 60;  // the angle from bottom to top, in degrees
  float nearPlane = 0.3f;
  float farPlane = 1000;
  bool orthographic = false;
  float orthographicSize = 5;  // half the height of what an orthographic camera sees
  Rect viewport{0, 0, 1, 1};   // the part of the screen, or of the target, that the camera fills

  int layers = -1;  // layers of the objects that the camera shows
  float depth = 0;  // cameras with a lower depth draw first
  enum class Clear { Sky = 1, Color, Depth, Nothing };
  BOOST_DESCRIBE_NESTED_ENUM(Clear, Sky, Color, Depth, Nothing)
  Clear clear = Clear::Sky;
  Color background;
  bool isMain = false;
  Ref<RenderTexture> target;  // the camera draws there instead of on the screen

  // The main camera, which is the first active one that is marked as such, and all active
  // cameras, by id.
  static Ref<Camera> main();
  static std::vector<Ref<Camera>> all();

  // Takes over settings and place of another camera, but neither its main mark nor what is
  // attached to it.
  void copyFrom(const Camera& other);

  // Attaches steps that the camera carries out among its own: in every frame until they are
  // detached, or only in the next one.
  void attach(const Ref<CommandBuffer>& buffer, DrawEvent event = DrawEvent::AfterAll,
              bool once = false);
  void detach(const Ref<CommandBuffer>& buffer);
  void detach(const std::string& name);
  // Called when the camera's picture is finished; copies of the picture are taken with the buffer.
  CallbackList<void(const Ref<CommandBuffer>& buffer, const DrawTarget& picture)> onPicture;
  // Draws at once, even if the camera doesn't run. The cameras on its stack don't draw.
  void drawNow();

  // The part of the screen, or of the target, that the camera fills, in pixels.
  Rect pixelRect() const;
  float ratio() const;  // the picture's width by its height

  Mat4 viewMatrix() const;
  Mat4 projectionMatrix() const;
  // Replace the matrices that follow from place and settings, until nothing is given.
  void setViewMatrix(const std::optional<Mat4>& view) { ownView_ = view; }
  void setProjectionMatrix(const std::optional<Mat4>& projection) { ownProjection_ = projection; }

  // What turns points of the world into those of the picture, as the camera stands now. Whoever has many points keeps
  // it meanwhile.
  struct Lens {
    Mat4 view, projection;
    Rect pixels;

    Vec3 toViewport(const Vec3& point) const;
    Vec3 toScreen(const Vec3& point) const;
  };
  Lens lens() const { return {viewMatrix(), projectionMatrix(), pixelRect()}; }

  Vec3 worldToViewport(const Vec3& point) const { return lens().toViewport(point); }
  Vec3 worldToScreen(const Vec3& point) const { return lens().toScreen(point); }
  Vec3 viewportToWorld(const Vec3& point) const;
  Vec3 screenToWorld(const Vec3& point) const;
  // The ray from the near plane on through a point of the picture.
  Ray viewportRay(const Vec2& point) const;
  Ray screenRay(const Vec2& point) const;

  static constexpr Limit limits[] = {
      {"fieldOfView", aboveZero, 180}, {"farPlane", aboveZero}, {"orthographicSize", aboveZero}};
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
