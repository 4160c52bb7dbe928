#pragma once
#include <vector>

#include "engine/base/describe.h"
#include "engine/graphics/material.h"
#include "engine/graphics/mesh.h"
#include "engine/graphics/property_block.h"
#include "engine/scene/transform.h"

namespace engine {

// Base of what draws something at its object's place: each part with a material of its own. Without
// materials it draws nothing.
class Renderer : public Component {
 public:
  // The running ones, by id.
  static std::vector<Ref<Renderer>> all();

  // Around all that it draws, in the world.
  virtual Box worldBox() const = 0;
  // Object and place uncounted, for loops over thousands. Both live as long as the component.
  const SceneObject& holder() const {
    if (!holder_) holder_ = &*object();
    return *holder_;
  }
  const Transform& place() const {
    if (!place_) place_ = &*transform();
    return *place_;
  }
  // Whether some camera may see it.
  bool visible() const { return running(); }

  // The first material, as others may use it too. Setting it drops a copy of its own.
  Ref<Material> sharedMaterial() const;
  void setSharedMaterial(const Ref<Material>& material);
  // Its own: the first read makes a copy, which takes the shared one's place.
  Ref<Material> material();
  std::vector<Ref<Material>> materials();

  // Shader values of its own, copied out and in.
  void getBlock(ShaderValues& block) const { block = block_; }
  void setBlock(const ShaderValues& block) { block_ = block; }
  void setValue(ShaderName name, ShaderValue value) { block_.set(name, std::move(value)); }
  // One that is a number.
  float blockNumber(const std::string& name) const { return block_.get<float>(name); }

  std::vector<Ref<Material>> sharedMaterials;
  int renderingLayers = 1;  // by which lights choose what they light
  bool castsShadows = true;
  bool receivesShadows = true;
  bool usesLightProbes = true, usesReflectionProbes = true;
  int lightmap = -1;               // in SceneLook
  Vec4 lightmapPlace{1, 1, 0, 0};  // scale and offset in it
  BOOST_DESCRIBE_CLASS(Renderer, (Component),
                       (sharedMaterials, renderingLayers, castsShadows, receivesShadows,
                        usesLightProbes, usesReflectionProbes, lightmap, lightmapPlace),
                       (), ())

 protected:
  void onEnable() override;
  void onDisable() override;

 private:
  Ref<Material> own(Ref<Material>& material);

  mutable const SceneObject* holder_ = nullptr;
  mutable const Transform* place_ = nullptr;
  std::vector<Weak<Material>> own_;  // copies among the shared ones
  ShaderValues block_;
};

class MeshRenderer final : public Renderer {
 public:
  Ref<Mesh> mesh;
  BOOST_DESCRIBE_CLASS(MeshRenderer, (Renderer), (mesh), (), ())

  Box worldBox() const override;
};

// Draws a mesh that bones move.
class SkinnedRenderer final : public Renderer {
 public:
  Ref<Mesh> mesh;
  Weak<Transform> rootBone;
  BOOST_DESCRIBE_CLASS(SkinnedRenderer, (Renderer), (mesh, rootBone), (), ())

  Box worldBox() const override;
};

// Draws the particles of its object's emitter.
class ParticleRenderer final : public Renderer {
 public:
  DEFINE_NESTED_ENUM(Mode, Billboard, Stretched, Horizontal, Vertical, Mesh, None)

  Mode mode = Mode::Billboard;
  Ref<Material> trailMaterial;
  BOOST_DESCRIBE_CLASS(ParticleRenderer, (Renderer), (mode, trailMaterial), (), ())

  Box worldBox() const override;
};

// A band along points of its own space.
class LineRenderer final : public Renderer {
 public:
  std::vector<Vec3> points;
  float width = 1;
  BOOST_DESCRIBE_CLASS(LineRenderer, (Renderer), (points, width), (), ())

  Box worldBox() const override;
};

// A band where the object went.
class TrailRenderer final : public Renderer {
 public:
  TrailRenderer() { join(Pass::LateUpdate); }

  void clear() { trail_.clear(); }
  int pointCount() const { return static_cast<int>(trail_.size()); }

  float seconds = 5;  // that a point stays
  BOOST_DESCRIBE_CLASS(TrailRenderer, (Renderer), (seconds), (), ())

  Box worldBox() const override;

 protected:
  void lateUpdate() override;

 private:
  struct Point {
    Vec3 place;
    float time;
  };
  std::vector<Point> trail_;
};

}  // namespace engine
