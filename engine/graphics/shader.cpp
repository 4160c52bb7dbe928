/*
 * Finds shaders by name and holds the level limit, which starts at 600.
 */
#include "engine/graphics/shader.h"

#include "engine/assets/builtin.h"
#include "engine/base/log.h"
#include "engine/frame/loop.h"

namespace engine {
namespace {

struct ShaderLimit {
  int level = 600;
};

ShaderLimit& shaderLimit() {
  static ShaderLimit& limit = Loop::untilEnd<ShaderLimit>();
  return limit;
}

}  // namespace

REGISTER_TYPE(Shader);
REGISTER_TYPE(ShaderVariants);

int Shader::maxLevel() { return shaderLimit().level; }
void Shader::setMaxLevel(int level) { shaderLimit().level = level; }

Ref<Shader> Shader::find(const std::string& name) {
  // Built-in shaders win over live ones of the same name: "City/Water" is first looked up as
  // "Shaders/City/Water".
  if (Ref<Shader> builtin = Builtin::load<Shader>("Shaders/" + name)) return builtin;
  // This walks through the live shaders, so keep the result.
  for (const Ref<Shader>& shader : liveObjects<Shader>()) {
    if (shader->shader == name) return shader;
  }
  Log::warning("There is no shader " + name);
  return none;
}

}  // namespace engine
