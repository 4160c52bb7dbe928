/*
 * Makes a material named after its shader; a missing shader is logged with the feature's name and
 * gives none, so callers must check the result before they draw.
 */
#include "client/render/features/pass_material.h"

#include "engine/base/log.h"

namespace client::Vorn::Rendering {

Ref<engine::Material> PassMaterial(const Ref<engine::Shader>& shader, const std::string& feature) {
  if (!shader) {
    engine::Log::error("Missing shader. " + feature +
                       " render pass will not execute. Check for missing reference in the renderer "
                       "resources.");
    return none;
  }
  auto material = New<engine::Material>(shader);
  material->setName(shader->name());
  return material;
}

}  // namespace client::Vorn::Rendering
