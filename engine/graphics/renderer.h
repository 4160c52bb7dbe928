#pragma once
#include "engine/graphics/mesh.h"
#include "engine/scene/component.h"

namespace engine {

// Base of what draws something at its object's place.
class Renderer : public Component {
 public:
  // Around all that it draws, in the world.
  virtual Box worldBox() const = 0;

  int renderingLayers = 1;  // by which lights choose what they light
  BOOST_DESCRIBE_CLASS(Renderer, (Component), (renderingLayers), (), ())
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
  BOOST_DESCRIBE_CLASS(SkinnedRenderer, (Renderer), (mesh), (), ())

  Box worldBox() const override;
};

}  // namespace engine
