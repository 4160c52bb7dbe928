#include "engine/graphics/graphics.h"

#include "engine/assets/builtin.h"
#include "engine/base/log.h"

namespace engine {

REGISTER_TYPE(Shader);
REGISTER_TYPE(ShaderVariants);
REGISTER_TYPE(Texture);
REGISTER_TYPE(RenderTexture);
REGISTER_TYPE(Material);

size_t Texture::memorySize() const {
  constexpr size_t pixel = 4;  // bytes
  return Asset::memorySize() + pixel * width * height;
}

Ref<Shader> Shader::find(const std::string& name) {
  if (Ref<Shader> builtin = Builtin::load<Shader>("Shaders/" + name)) return builtin;
  for (const Ref<Shader>& shader : liveObjects<Shader>()) {
    if (shader->shader == name) return shader;
  }
  Log::warning("There is no shader " + name);
  return none;
}

}  // namespace engine
