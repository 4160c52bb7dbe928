#pragma once
#include <vector>

#include "engine/base/describe.h"
#include "engine/graphics/material.h"
#include "engine/graphics/mesh.h"
#include "engine/graphics/property_block.h"
#include "engine/scene/transform.h"

namespace engine {

// Base of what draws something at its object's place: each part with a material of its own. A
// renderer without materials draws nothing.
class Renderer : public Component {
 public:
  // All running renderers, by id.
  static std::vector<Ref<Renderer>> all();

  // A box in the world around all that the renderer draws.
  virtual Box worldBox() const = 0;
  // The renderer's object and transform without counted references, for loops over thousands. Both
  // live as long as the renderer.
  const SceneObject& holder() const {
    if (!holder_) holder_ = &*object();
    return *holder_;
  }
  const Transform& place() const {
    if (!place_) place_ = &*transform();
    return *place_;
  }
  // Whether some camera may see what the renderer draws.
  bool visible() const { return running(); }

  // The first material, which other renderers may use, too. Setting it drops the
  // renderer's own copy.
  Ref<Material> sharedMaterial() const;
  void setSharedMaterial(const Ref<Material>& material);
  // The renderer's own material: the first call makes a copy, which takes the shared one's place.
  Ref<Material> material();
  std::vector<Ref<Material>> materials();

  // Shader values for this renderer alone. They are copied out and in.
  void getBlock(ShaderValues& block) const { block = block_; }
  void setBlock(const ShaderValues& block) { block_ = block; }
  void setValue(ShaderName name, ShaderValue value) { block_.set(name, std::move(value)); }
  // A shader value of the renderer that is a number.
  float blockNumber(const std::string& name) const { return block_.get<float>(name); }

  std::vector<Ref<Material>> sharedMaterials;
  int renderingLayers = 1;  // lights choose by these layers what they light
  bool castsShadows = true;
  bool receivesShadows = true;
  bool usesLightProbes = true, usesReflectionProbes = true;
  int lightmap = -1;               // index of its lightmap in SceneLook, or -1
  Vec4 lightmapPlace{1, 1, 0, 0};  // scale and offset in the lightmap
  // The game may give a hand-written renderer what it lacks, but has to before anybody looks.
  void afterRead();
  BOOST_DESCRIBE_CLASS(Renderer, (Component),
                       (sharedMaterials, renderingLayers, castsShadows, receivesShadows,
                        usesLightProbes, usesReflectionProbes, lightmap, lightmapPlace),
                       (), ())

 protected:
  void onEnable() override;
  void start() override;
  void onDisable() override;
  // Without what nothing is drawn; empty when all is there.
  virtual std::string lack() const { return sharedMaterials.empty() ? "sharedMaterials" : ""; }

 private:
  Ref<Material> own(Ref<Material>& material);

  mutable const SceneObject* holder_ = nullptr;
  mutable const Transform* place_ = nullptr;
  // Those among the shared materials that are copies for this renderer.
  std::vector<Weak<Material>> own_;
  ShaderValues block_;
};

class MeshRenderer final : public Renderer {
 public:
  Ref<Mesh> mesh;
  BOOST_DESCRIBE_CLASS(MeshRenderer, (Renderer), (mesh), (), ())

  Box worldBox() const override;

 protected:
  std::string lack() const override { return mesh ? Renderer::lack() : "mesh"; }
};

// Draws a mesh that is moved by bones.
class SkinnedRenderer final : public Renderer {
 public:
  Ref<Mesh> mesh;
  Weak<Transform> rootBone;
  BOOST_DESCRIBE_CLASS(SkinnedRenderer, (Renderer), (mesh, rootBone), (), ())

  Box worldBox() const override;

 protected:
  std::string lack() const override { return mesh ? Renderer::lack() : "mesh"; }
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

// Draws a band along points in its object's own space.
class LineRenderer final : public Renderer {
 public:
  std::vector<Vec3> points;
  float width = 1;
  static constexpr Limit limits[] = {{"width", 0}};
  BOOST_DESCRIBE_CLASS(LineRenderer, (Renderer), (points, width), (), ())

  Box worldBox() const override;
};

// Draws a band where its object went.
class TrailRenderer final : public Renderer {
 public:
  TrailRenderer() { join(Pass::LateUpdate); }

  void clear() { trail_.clear(); }
  int pointCount() const { return static_cast<int>(trail_.size()); }

  float seconds = 5;  // how long a point of the band stays
  static constexpr Limit limits[] = {{"seconds", 0}};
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
