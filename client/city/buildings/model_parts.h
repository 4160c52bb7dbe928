#pragma once
#include <vector>

#include "client/render/renderers/render_entity.h"
#include "engine/graphics/light.h"
#include "engine/graphics/shader_values.h"

namespace client {

// Renderers of a model that change their looks together.
class ModelParts {
 public:
  // Adds a renderer. raisedBy: how much later it is drawn when the model is raised over others.
  void Add(const Ref<engine::Renderer>& renderer, int raisedBy);
  bool empty() const { return looks.empty(); }
  Ref<engine::Renderer> First() const;

  // Calls act(renderer) with each renderer of the model.
  template <class Act>
  void ForEach(Act act) const;
  void Set(engine::ShaderName name, const engine::ShaderValue& value) const;
  void ShowRim(engine::Color color) const;
  void HideRim() const;
  void ResetValues() const;  // gives the renderers back the values they came with

  std::vector<Ref<RenderEntity>> looks;

 private:
  std::vector<engine::ShaderValues> cameWith_;
};

// The lamps of a model. They light only what stands on the ground, or nothing.
class Lamps {
 public:
  void Take(const engine::SceneObject& model);
  void Switch(bool on) const;

 private:
  std::vector<Weak<engine::Light>> lights_;
};

template <class Act>
void ModelParts::ForEach(Act act) const {
  for (const Ref<RenderEntity>& look : looks) {
    if (Ref<engine::Renderer> renderer = look->entityRender()) act(*renderer);
  }
}

}  // namespace client
