#pragma once
#include <string>

#include "engine/graphics/material.h"

namespace client::Vorn::Rendering {

// What a pass draws with. None, and a line in the log, where the renderer's content lacks the shader.
Ref<engine::Material> PassMaterial(const Ref<engine::Shader>& shader,
                                   const std::string& feature = "");

}  // namespace client::Vorn::Rendering
