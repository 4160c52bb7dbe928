/*
 * Gathers the renderers that matter to a camera and works out which of them can throw a shadow
 * into its view. findRenderers() needs the camera and both matrices set, and must run before
 * casters() or hasCasters(), which search the list it fills. Those two share CasterTest, which
 * measures against a sphere such as the one from shadowReach().
 */
#include "engine/pipeline/frame_data.h"

#include <algorithm>

#include "engine/scene/running.h"
#include "engine/scene/scene_object.h"

namespace engine {
namespace {

// Finds renderers that cast a light's shadow into a sphere.
class CasterTest {
 public:
  CasterTest(const Light& light, const CasterFilter& filter)
      : reach_(filter.reach),
        directional_(light.kind == Light::Kind::Directional),
        forward_(light.transform()->forward()),
        layers_(light.renderingLayers),
        byLayers_(filter.byRenderingLayers) {}

  bool operator()(const FrameData::Placed& one) const {
    const Renderer& renderer = *one.renderer;
    if (renderer.gone() || !renderer.castsShadows) return false;
    return (!byLayers_ || renderer.renderingLayers & layers_) && reaches(one.box);
  }

 private:
  // Treats the box as a sphere around its centre. For a directional light, a caster may be any
  // distance towards the light, but not beyond the sphere or too far aside. With a reach of 10 and
  // extents (0, 3, 4), the sum is 15: under light from straight above, a caster 100 above the
  // centre passes and one 20 below fails.
  bool reaches(const Box& box) const {
    float together = length(box.extents) + reach_.radius;
    Vec3 way = box.center - reach_.center;
    if (!directional_) return dot(way, way) <= together * together;
    // How far the caster is behind the sphere, seen from the light.
    float along = dot(way, forward_);
    Vec3 beside = way - forward_ * along;
    return along <= together && dot(beside, beside) <= together * together;
  }

  Sphere reach_;
  bool directional_;
  Vec3 forward_;
  int layers_;
  bool byLayers_;
};

}  // namespace

// Appends without clearing, so a second call would list everything twice.
void FrameData::findRenderers() {
  Mesh::KeepBounds fast;
  Frustum planes = frustum(projection * view);
  const int layers = camera->layers;
  std::vector<Renderer*> running = Running<Renderer>::forThisFrame();
  renderers.reserve(running.size());
  for (const Renderer* renderer : running) {
    if (renderer->sharedMaterials.empty()) continue;
    if (!(1 << renderer->holder().layer() & layers)) continue;
    const Box box = renderer->worldBox();
    // Asked before the box is copied, since the processor can't copy at once what it just wrote.
    const bool isSeen = overlaps(planes, box);
    // Unseen renderers are kept with their flag, since casters() needs those whose shadows reach
    // into the view.
    renderers.emplace_back(renderer, box, isSeen);
  }
}

std::vector<const Renderer*> FrameData::casters(const CasterFilter& filter) const {
  std::vector<const Renderer*> found;
  // Throws for an index outside the list, so a mainLight of -1 must be ruled out by the caller.
  // The same holds for hasCasters().
  Ref<Light> light = lights.at(filter.light);
  if (!light) return found;
  CasterTest casts(*light, filter);
  for (const Placed& one : renderers) {
    if (casts(one)) found.push_back(one.renderer);
  }
  return found;
}

bool FrameData::hasCasters(int light) const {
  Ref<Light> source = lights.at(light);
  return source && std::ranges::any_of(renderers, CasterTest(*source, {light, shadowReach()}));
}

Sphere FrameData::shadowReach() const {
  Mat4 back = inverse(projection * view);
  float depth = camera->farPlane - camera->nearPlane;
  // The share of the way from near to far plane at which shadows end: planes at 1 and 101 with a
  // distance of 51 give 0.5. A distance beyond the far plane is held at 1.
  float part = clamp01(divide(shadows.distance - camera->nearPlane, depth));
  std::array<Vec3, 8> corners;
  Sphere reach;
  for (int i = 0; i < 4; ++i) {
    float x = i % 2 == 0 ? -1.f : 1.f, y = i < 2 ? -1.f : 1.f;
    Vec3 near = transformPoint(back, {x, y, -1}), far = transformPoint(back, {x, y, 1});
    corners[i] = near;
    corners[i + 4] = lerp(near, far, part);
  }
  // The mean of the corners is the centre and the farthest corner sets the radius, so all eight
  // are enclosed, though not always by the smallest possible sphere.
  for (const Vec3& corner : corners) reach.center += corner / 8;
  for (const Vec3& corner : corners) {
    reach.radius = std::max(reach.radius, distance(corner, reach.center));
  }
  return reach;
}

}  // namespace engine
