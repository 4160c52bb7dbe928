#include "engine/pipeline/frame_data.h"

#include "engine/scene/scene_object.h"

namespace engine {
namespace {

// Whether the shadow of what lies in the box reaches the sphere.
bool shades(const Box& box, const Sphere& reach, const Light& light) {
  float together = length(box.extents) + reach.radius;
  Vec3 way = box.center - reach.center;
  if (light.kind != Light::Kind::Directional) return dot(way, way) <= together * together;
  Vec3 forward = light.transform()->forward();
  float along = dot(way, forward);  // negative on the light's side
  Vec3 beside = way - forward * along;
  return along <= together && dot(beside, beside) <= together * together;
}

}  // namespace

std::vector<Ref<Renderer>> FrameData::casters(const CasterFilter& filter) const {
  Ref<Light> light = lights.at(filter.light);
  std::vector<Ref<Renderer>> found;
  if (!light) return found;
  Mesh::KeepBounds fast;
  for (Ref<Renderer>& renderer : Renderer::all()) {
    if (!renderer->castsShadows || renderer->sharedMaterials.empty()) continue;
    if (filter.byRenderingLayers && !(renderer->renderingLayers & light->renderingLayers)) continue;
    if (!(1 << renderer->object()->layer() & camera->layers)) continue;
    if (shades(renderer->worldBox(), filter.reach, *light)) found.push_back(std::move(renderer));
  }
  return found;
}

std::optional<Box> FrameData::casterBounds(int light) const {
  std::optional<Box> bounds;
  for (const Ref<Renderer>& renderer : casters({light, shadowReach()})) {
    Box box = renderer->worldBox();
    if (bounds) {
      bounds->grow(box);
    } else {
      bounds = box;
    }
  }
  return bounds;
}

Sphere FrameData::shadowReach() const {
  Mat4 back = inverse(projection * view);
  float depth = camera->farPlane - camera->nearPlane;
  float part = clamp01(divide(shadows.distance - camera->nearPlane, depth));
  std::array<Vec3, 8> corners;
  Sphere reach;
  for (int i = 0; i < 4; ++i) {
    float x = i % 2 == 0 ? -1.f : 1.f, y = i < 2 ? -1.f : 1.f;
    Vec3 near = transformPoint(back, {x, y, -1}), far = transformPoint(back, {x, y, 1});
    corners[i] = near;
    corners[i + 4] = lerp(near, far, part);
  }
  for (const Vec3& corner : corners) reach.center += corner / 8;
  for (const Vec3& corner : corners) {
    reach.radius = std::max(reach.radius, distance(corner, reach.center));
  }
  return reach;
}

}  // namespace engine
