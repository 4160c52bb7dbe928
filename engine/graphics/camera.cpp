/*
 * Turns a camera's place, settings and viewport into matrices, and points from world to picture
 * and back. The pixel rectangle gives the ratio, the ratio shapes the projection, and both go with
 * the view into a Lens for the way from the world. viewportToWorld goes the other way, and the
 * rays are built on it. Matrices set by hand take precedence over place and settings. Enabled
 * cameras join the running list that main and all read.
 */
#include "engine/graphics/camera.h"

#include "engine/base/record.h"
#include "engine/device/device.h"
#include "engine/pipeline/command_buffer.h"
#include "engine/pipeline/rendering.h"
#include "engine/scene/running.h"
#include "engine/scene/transform.h"

namespace engine {

REGISTER_TYPE(Camera);

void Camera::onEnable() { Running<Camera>::join(*this); }
void Camera::onDisable() { Running<Camera>::leave(*this); }

Ref<Camera> Camera::main() {
  for (const Ref<Camera>& camera : all()) {
    if (camera->isMain) return camera;
  }
  return none;
}

std::vector<Ref<Camera>> Camera::all() { return Running<Camera>::all(); }

void Camera::copyFrom(const Camera& other) {
  // The mark is among the described fields that the copy overwrites, so it is put back afterwards.
  // The matrices set by hand are not described and are copied separately.
  bool wasMain = isMain;
  Type::mustFind(typeid(Camera)).copy(other, *this, [](const Ref<Object>& same) { return same; });
  isMain = wasMain;
  ownView_ = other.ownView_;
  ownProjection_ = other.ownProjection_;
  transform()->setPosition(other.transform()->position());
  transform()->setRotation(other.transform()->rotation());
}

void Camera::drawNow() { Rendering::drawNow(Ref<Camera>(this)); }

void Camera::attach(const Ref<CommandBuffer>& buffer, DrawEvent event, bool once) {
  attached_.push_back({buffer, event, once});
}

void Camera::detach(const Ref<CommandBuffer>& buffer) {
  std::erase_if(attached_, [&](const Attached& one) { return one.buffer == buffer; });
}

void Camera::detach(const std::string& name) {
  std::erase_if(attached_, [&](const Attached& one) { return one.buffer->name() == name; });
}

Rect Camera::pixelRect() const {
  Vec2i pixels = target ? Vec2i{target->width, target->height} : device().screen;
  auto width = static_cast<float>(pixels.x), height = static_cast<float>(pixels.y);
  // On a target of 200 by 100, a viewport of {0.5, 0, 0.5, 1} gives {100, 0, 100, 100}.
  return {viewport.x * width, viewport.y * height, viewport.width * width,
          viewport.height * height};
}

float Camera::ratio() const {
  Rect pixels = pixelRect();
  return divide(pixels.width, pixels.height, 1);
}

Mat4 Camera::viewMatrix() const {
  return ownView_ ? *ownView_ : view(transform()->position(), transform()->rotation());
}

Mat4 Camera::projectionMatrix() const {
  if (ownProjection_) return *ownProjection_;
  if (!orthographic) return perspective(fieldOfView, ratio(), nearPlane, farPlane);
  // Both are half sizes: a size of 5 at ratio 2 shows 20 units across and 10 upwards.
  float height = orthographicSize, width = height * ratio();
  return engine::orthographic(-width, width, -height, height, nearPlane, farPlane);
}

Vec3 Camera::Lens::toViewport(const Vec3& point) const {
  // The camera's own space looks along -z, so the distance ahead is negative there.
  Vec3 own = transformPoint(view, point);
  Vec4 projected = projection * Vec4{own.x, own.y, own.z, 1};
  // Dividing by w gives -1 to 1 across the picture, and halving and shifting makes that 0 to 1.
  return {divide(projected.x, projected.w) / 2 + 0.5f, divide(projected.y, projected.w) / 2 + 0.5f,
          -own.z};
}

Vec3 Camera::Lens::toScreen(const Vec3& point) const {
  Vec3 part = toViewport(point);
  return {pixels.x + part.x * pixels.width, pixels.y + part.y * pixels.height, part.z};
}

Vec3 Camera::viewportToWorld(const Vec3& point) const {
  Mat4 projection = projectionMatrix();
  Vec3 own{(point.x * 2 - 1) / projection.at(0, 0), (point.y * 2 - 1) / projection.at(1, 1),
           point.z};
  // In perspective the offset grows with the distance: x 1 with a projection entry of 0.5 gives 2
  // at distance 1 and 20 at distance 10.
  if (!orthographic) own = {own.x * point.z, own.y * point.z, point.z};
  return fromOwnSpace({own.x, own.y, -own.z});
}

Vec3 Camera::fromOwnSpace(const Vec3& point) const {
  if (ownView_) return transformPoint(inverse(*ownView_), point);
  return transform()->position() + transform()->rotation() * Vec3{point.x, point.y, -point.z};
}

Vec3 Camera::screenToWorld(const Vec3& point) const {
  Vec2 part = screenToViewport({point.x, point.y});
  return viewportToWorld({part.x, part.y, point.z});
}

Ray Camera::viewportRay(const Vec2& point) const {
  Vec3 start = viewportToWorld({point.x, point.y, nearPlane});
  // An orthographic camera has no single eye, so each ray gets its own point at distance 0, which
  // keeps the rays parallel.
  Vec3 eye = orthographic ? viewportToWorld({point.x, point.y, 0}) : fromOwnSpace({});
  return {start, normalized(viewportToWorld({point.x, point.y, 1}) - eye)};
}

Ray Camera::screenRay(const Vec2& point) const { return viewportRay(screenToViewport(point)); }

Vec2 Camera::screenToViewport(const Vec2& point) const {
  Rect pixels = pixelRect();
  // Undoes the last step of toScreen: pixel 150 in a picture that starts at 100 and is 200 wide
  // gives 0.25.
  return {divide(point.x - pixels.x, pixels.width), divide(point.y - pixels.y, pixels.height)};
}

}  // namespace engine
