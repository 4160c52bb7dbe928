#pragma once
#include <string>

#include "engine/graphics/material.h"

namespace client::Vorn::Rendering {

// The material that a render pass draws with. None, with a line in the log, when the content lacks
// the shader.
Ref<engine::Material> PassMaterial(const Ref<engine::Shader>& shader,
                                   const std::string& feature = "");

}  // namespace client::Vorn::Rendering
