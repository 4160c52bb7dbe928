#include "engine/graphics/renderer.h"

#include <algorithm>

#include "engine/base/record.h"
#include "engine/frame/time.h"
#include "engine/motion/emitter.h"
#include "engine/scene/pace.h"
#include "engine/scene/running.h"

namespace engine {

REGISTER_TYPE(MeshRenderer);
REGISTER_TYPE(SkinnedRenderer);
REGISTER_TYPE(ParticleRenderer);
REGISTER_TYPE(LineRenderer);
REGISTER_TYPE(TrailRenderer);

namespace {

Box placed(const Ref<Mesh>& mesh, const Transform& place) {
  return transformed(place.localToWorld(), mesh ? mesh->bounds() : Box{});
}

}  // namespace

void Renderer::onEnable() { Running<Renderer>::join(*this); }
void Renderer::onDisable() { Running<Renderer>::leave(*this); }
std::vector<Ref<Renderer>> Renderer::all() { return Running<Renderer>::all(); }

Ref<Material> Renderer::sharedMaterial() const {
  return sharedMaterials.empty() ? none : sharedMaterials.front();
}

void Renderer::setSharedMaterial(const Ref<Material>& material) {
  if (sharedMaterials.empty()) sharedMaterials.emplace_back();
  sharedMaterials.front() = material;
}

Ref<Material> Renderer::material() {
  return sharedMaterials.empty() ? none : own(sharedMaterials.front());
}

std::vector<Ref<Material>> Renderer::materials() {
  for (Ref<Material>& material : sharedMaterials) own(material);
  return sharedMaterials;
}

Ref<Material> Renderer::own(Ref<Material>& material) {
  auto isMaterial = [&](const Weak<Material>& copy) { return copy == material; };
  if (!material || std::ranges::any_of(own_, isMaterial)) return material;
  std::erase_if(own_, [](const Weak<Material>& copy) { return !copy; });
  material = New<Material>(material);
  own_.push_back(material);
  return material;
}

Box MeshRenderer::worldBox() const { return placed(mesh, place()); }
Box SkinnedRenderer::worldBox() const { return placed(mesh, place()); }

Box ParticleRenderer::worldBox() const {
  auto emitter = holder().get<Emitter>();
  return emitter ? emitter->worldBox() : Box{transform()->position(), {}};
}

Box LineRenderer::worldBox() const {
  Box box{points.empty() ? Vec3{} : points.front(), {}};
  for (const Vec3& point : points) box.grow(point);
  box.extents += Vec3::one * (width / 2);
  return transformed(transform()->localToWorld(), box);
}

void TrailRenderer::lateUpdate() {
  // Points don't grow older while the object is paused.
  float still = Time::delta() - deltaOf(*this);
  for (Point& point : trail_) point.time += still;
  std::erase_if(trail_, [this](const Point& point) { return Time::now() - point.time > seconds; });
  Vec3 place = transform()->position();
  if (trail_.empty() || trail_.back().place != place) trail_.push_back({place, Time::now()});
}

Box TrailRenderer::worldBox() const {
  Box box{transform()->position(), {}};
  for (const Point& point : trail_) box.grow(point.place);
  return box;
}

}  // namespace engine
