#include "client/city/buildings/model_parts.h"

#include "engine/scene/scene_object.h"

namespace client {

using engine::Renderer;
using engine::ShaderValues;

namespace {

const engine::ShaderName rim = "_Fresnel", rimColor = "_FresnelColor", rimPower = "_FresnelPower";

}  // namespace

void ModelParts::Add(const Ref<Renderer>& renderer, int raisedBy) {
  looks.push_back(New<RenderEntity>(renderer, raisedBy));
  cameWith_.emplace_back();
  if (renderer) renderer->getBlock(cameWith_.back());
}

Ref<Renderer> ModelParts::First() const {
  return looks.empty() ? none : looks.front()->entityRender();
}

void ModelParts::ShowRim(engine::Color color) const {
  constexpr int power = 4;
  ChangeValues([&](Renderer&, ShaderValues& values) {
    values.set(rim, 1);
    values.set(rimColor, color);
    values.set(rimPower, power);
  });
}

void ModelParts::HideRim() const {
  ChangeValues([](Renderer&, ShaderValues& values) { values.set(rim, 0); });
}

void ModelParts::ResetValues() const {
  for (size_t i = 0; i < looks.size(); ++i) {
    if (Ref<Renderer> renderer = looks[i]->entityRender()) renderer->setBlock(cameWith_[i]);
  }
}

void Lamps::Take(const engine::SceneObject& model) {
  for (const auto& light : model.allInChildren<engine::Light>(true)) lights_.push_back(light);
}

void Lamps::Switch(bool on) const {
  constexpr int firstLayer = 1;
  for (const auto& light : lights_) {
    if (light) light->layers = on ? firstLayer : 0;
  }
}

}  // namespace client
