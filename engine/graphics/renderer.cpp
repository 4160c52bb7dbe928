/*
 * Supports renderers with materials of their own, boxes in the world and a late complaint about
 * missing parts. Reading notes a renderer that lacks something; its start takes the note out and
 * watches until the renderer is complete or a camera has it in view. Boxes come from a mesh, an
 * emitter, line points or a trail, and the check for cameras uses them.
 */
#include "engine/graphics/renderer.h"

#include <algorithm>
#include <unordered_map>

#include "engine/assets/late_references.h"
#include "engine/base/log.h"
#include "engine/base/record.h"
#include "engine/base/unread_members.h"
#include "engine/frame/loop.h"
#include "engine/frame/routine.h"
#include "engine/frame/time.h"
#include "engine/graphics/camera.h"
#include "engine/motion/emitter.h"
#include "engine/scene/pace.h"
#include "engine/scene/running.h"
#include "engine/scene/scene_object.h"

namespace engine {

REGISTER_TYPE(MeshRenderer);
REGISTER_TYPE(SkinnedRenderer);
REGISTER_TYPE(ParticleRenderer);
REGISTER_TYPE(LineRenderer);
REGISTER_TYPE(TrailRenderer);

namespace {

// Without a mesh the box has no size and lies at the object's place.
Box placed(const Ref<Mesh>& mesh, const Transform& place) {
  return transformed(place.localToWorld(), mesh ? mesh->bounds() : Box{});
}

// The files of hand-written renderers that still lack something, by the renderer's id.
std::unordered_map<int, std::string>& unfinished() {
  static auto& all = Loop::untilEnd<std::unordered_map<int, std::string>>();
  return all;
}

bool isInView(const Renderer& renderer) {
  return std::ranges::any_of(Camera::all(), [&](const Ref<Camera>& camera) {
    // The shift comes before the &, so layer 3 tests bit 8 of the camera's layers.
    const bool showsLayer = 1 << renderer.holder().layer() & camera->layers;
    // The view matrix is part of the product, so the planes are in world space and can meet
    // worldBox directly.
    const Frustum planes = frustum(camera->projectionMatrix() * camera->viewMatrix());
    return showsLayer && overlaps(planes, renderer.worldBox());
  });
}

}  // namespace

// One without mesh and materials is nothing but a place for what the game shows.
void Renderer::afterRead() {
  const std::string file = watchedSource(), lacks = lack();
  // A missing mesh is told before missing materials, so the empty list has to be tested as well.
  const bool isPlace = lacks == "mesh" && sharedMaterials.empty();
  if (!file.empty() && !lacks.empty() && !isPlace) unfinished()[id()] = file;
}

void Renderer::start() {
  if (unfinished().empty()) return;
  // Taking the entry out lets the map run empty again, after which start returns at its first
  // line.
  const auto found = unfinished().extract(id());
  if (!found) return;
  auto look = [this, file = found.mapped()]() -> Routine {
    do {
      // The wait comes before the first look, so the game has at least a second to fill in what is
      // missing.
      co_await seconds(1);
    } while (!lack().empty() && !isInView(*this));
    // The loop also ends when the renderer has become complete, so lack is asked again.
    if (!lack().empty() && !awaitsAssets(*this))
      Log::errorOnce(file + ": nothing is drawn, since it has no " + lack());
  };
  engine::start(*this, look);
}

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

// Works on the slot in sharedMaterials itself, so the copy takes the place of the shared material.
// A slot that holds a copy from own_ is left alone, which makes later calls return the same one.
// Two slots with one shared material get two separate copies.
Ref<Material> Renderer::own(Ref<Material>& material) {
  auto isMaterial = [&](const Weak<Material>& copy) { return copy == material; };
  if (!material || std::ranges::any_of(own_, isMaterial)) return material;
  // Copies that have ended are dropped here, so the list doesn't grow with each material that is
  // replaced.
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
  // Starting at the first point keeps the object's origin out of the box, unless the line passes
  // there.
  Box box{points.empty() ? Vec3{} : points.front(), {}};
  for (const Vec3& point : points) box.grow(point);
  // Half the width goes to each side. This happens before the transform, so the object's scale
  // widens the band, too.
  box.extents += Vec3::one * (width / 2);
  return transformed(transform()->localToWorld(), box);
}

void TrailRenderer::lateUpdate() {
  // Points don't grow older while the object is paused.
  float still = Time::delta() - deltaOf(*this);
  // Moving the birth times forward by the time that the object missed keeps their ages. It has to
  // come before the next line, which drops points by age.
  for (Point& point : trail_) point.time += still;
  std::erase_if(trail_, [this](const Point& point) { return Time::now() - point.time > seconds; });
  Vec3 place = transform()->position();
  // An object at rest adds nothing until its last point expires; then the empty trail gets a new
  // one.
  if (trail_.empty() || trail_.back().place != place) trail_.push_back({place, Time::now()});
}

Box TrailRenderer::worldBox() const {
  // Trail points are world positions already, so no transform follows.
  Box box{transform()->position(), {}};
  for (const Point& point : trail_) box.grow(point.place);
  return box;
}

}  // namespace engine
