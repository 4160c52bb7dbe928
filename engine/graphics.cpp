/*
 * Finds a shader by name, first among the built-in ones, then among the live ones; a miss logs a
 * warning and gives none.
 */
#include "engine/graphics.h"

#include "engine/builtin.h"
#include "engine/log.h"

namespace engine {

REGISTER_TYPE(Shader);
REGISTER_TYPE(ShaderVariants);

Ref<Shader> Shader::find(const std::string& name) {
  if (Ref<Shader> builtin = Builtin::load<Shader>("Shaders/" + name)) return builtin;
  for (const Ref<Shader>& shader : liveObjects<Shader>()) {
    if (shader->shader == name) return shader;
  }
  Log::warning("There is no shader " + name);
  return none;
}

}  // namespace engine
