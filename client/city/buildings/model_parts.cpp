/*
 * Changes the looks of a model's renderers as a group and switches its lamps. Values are saved as
 * a renderer is added, so that they can be put back later.
 */
#include "client/city/buildings/model_parts.h"

#include "engine/scene/scene_object.h"

namespace client {

using engine::Renderer;

namespace {

const engine::ShaderName rim = "_Fresnel";

}  // namespace

// Both lists grow together, even for a missing renderer, because ResetValues pairs them by index.
void ModelParts::Add(const Ref<Renderer>& renderer, int raisedBy) {
  looks.push_back(New<RenderEntity>(renderer, raisedBy));
  cameWith_.emplace_back();
  if (renderer) renderer->getBlock(cameWith_.back());
}

Ref<Renderer> ModelParts::First() const {
  return looks.empty() ? none : looks.front()->entityRender();
}

void ModelParts::Set(engine::ShaderName name, const engine::ShaderValue& value) const {
  ForEach([&](Renderer& renderer) { renderer.setValue(name, value); });
}

void ModelParts::ShowRim(engine::Color color) const {
  constexpr int power = 4;
  Set(rim, 1);
  Set("_FresnelColor", color);
  Set("_FresnelPower", power);
}

void ModelParts::HideRim() const { Set(rim, 0); }

void ModelParts::ResetValues() const {
  for (size_t i = 0; i < looks.size(); ++i) {
    if (Ref<Renderer> renderer = looks[i]->entityRender()) renderer->setBlock(cameWith_[i]);
  }
}

void Lamps::Take(const engine::SceneObject& model) {
  for (const auto& light : model.allInChildren<engine::Light>(true)) lights_.push_back(light);
}

// The lights stay enabled; with no layer in their mask they just reach nothing. Lights that have
// gone with their model are skipped.
void Lamps::Switch(bool on) const {
  constexpr int firstLayer = 1;
  for (const auto& light : lights_) {
    if (light) light->layers = on ? firstLayer : 0;
  }
}

}  // namespace client
