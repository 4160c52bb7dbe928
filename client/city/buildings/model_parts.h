#pragma once
#include <vector>

#include "client/render/renderers/render_entity.h"
#include "engine/graphics/light.h"
#include "engine/graphics/shader_values.h"

namespace client {

// Renderers of a model that change their looks together.
class ModelParts {
 public:
  // How much later than others it is drawn when it is raised over them.
  void Add(const Ref<engine::Renderer>& renderer, int raisedBy);
  bool empty() const { return looks.empty(); }
  Ref<engine::Renderer> First() const;

  // Of each renderer: change(renderer, values).
  template <class Change>
  void ChangeValues(Change change) const;
  void ShowRim(engine::Color color) const;
  void HideRim() const;
  void ResetValues() const;  // as they came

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

template <class Change>
void ModelParts::ChangeValues(Change change) const {
  for (const Ref<RenderEntity>& look : looks) {
    Ref<engine::Renderer> renderer = look->entityRender();
    if (!renderer) continue;
    engine::ShaderValues values;
    renderer->getBlock(values);
    change(*renderer, values);
    renderer->setBlock(values);
  }
}

}  // namespace client
