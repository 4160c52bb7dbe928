#pragma once
#include <limits>
#include <optional>
#include <vector>

#include "engine/base/describe.h"
#include "engine/math/math.h"
#include "engine/scene/component.h"

namespace engine {

class Collider;

struct RayHit {
  Vec3 point;
  Vec3 normal;  // away from what was hit; the same all along one wall
  float distance = 0;
  Ref<Collider> collider;
  Ref<SceneObject> object;
};
BOOST_DESCRIBE_STRUCT(RayHit, (), (point, normal, distance, collider, object))

// Base of the shapes that rays hit. There is no simulation: nothing falls, nothing collides.
class Collider : public Component {
 public:
  bool trigger = false;  // triggers are hit by rays, too
  BOOST_DESCRIBE_CLASS(Collider, (Component), (trigger), (), ())

  // Where a ray of length 1 enters the collider; a ray that begins inside doesn't. The answer
  // leaves out collider and object.
  virtual std::optional<RayHit> hit(const Ray& ray) const = 0;

 protected:
  void onEnable() override;
  void onDisable() override;
  void onLayer() override;

 private:
  int layer_ = 0;  // the layer under which rays find the collider
};

// A box that rays hit, turned and scaled with its object. With one side of 0 it is a surface; with
// more such sides it is never hit.
class BoxCollider final : public Collider {
 public:
  Vec3 center, size = Vec3::one;
  std::string slip() const;
  BOOST_DESCRIBE_CLASS(BoxCollider, (Collider), (center, size), (), ())

  std::optional<RayHit> hit(const Ray& ray) const override;
};

// A sphere that rays hit. It moves with its object, and grows with the largest of the
// object's scales.
class SphereCollider final : public Collider {
 public:
  Vec3 center;
  float radius = 0.5f;
  static constexpr Limit limits[] = {{"radius", aboveZero}};
  BOOST_DESCRIBE_CLASS(SphereCollider, (Collider), (center, radius), (), ())

  std::optional<RayHit> hit(const Ray& ray) const override;
};

inline constexpr int allLayers = -1;
inline constexpr float endless = std::numeric_limits<float>::infinity();

// What a ray meets on the layers of the mask: the nearest hit, or all hits in the order of the
// colliders' ids. The ray's direction may have any length.
std::optional<RayHit> rayNearest(const Ray& ray, float length = endless, int mask = allLayers);
std::vector<RayHit> rayAll(const Ray& ray, float length = endless, int mask = allLayers);

}  // namespace engine
