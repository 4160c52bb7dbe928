/*
 * Holds the highest shader level for the whole program, estimates the memory that textures take,
 * and finds shaders by name.
 */
#include "engine/graphics/graphics.h"

#include "engine/assets/builtin.h"
#include "engine/base/log.h"
#include "engine/frame/loop.h"

namespace engine {
namespace {

constexpr size_t pixel = 4;  // bytes

struct ShaderLimit {
  int level = 600;
};

ShaderLimit& shaderLimit() {
  // The reference is bound at the first call; later calls reach the same limit without asking the
  // loop again.
  static ShaderLimit& limit = Loop::untilEnd<ShaderLimit>();
  return limit;
}

}  // namespace

REGISTER_TYPE(Shader);
REGISTER_TYPE(ShaderVariants);
REGISTER_TYPE(Texture);
REGISTER_TYPE(RenderTexture);
REGISTER_TYPE(Material);

// The product starts with a size_t, so it is not computed in int: 1024 x 1024 pixels add 4194304
// bytes.
size_t Texture::memorySize() const { return Asset::memorySize() + pixel * width * height; }

Ref<RenderTexture> RenderTexture::temporary(const Vec2i& size, int depthBits, Format format,
                                            int samples) {
  auto texture = New<RenderTexture>();
  texture->width = size.x;
  texture->height = size.y;
  texture->depthBits = depthBits;
  texture->format = format;
  texture->samples = samples;
  return texture;
}

size_t RenderTexture::memorySize() const { return Asset::memorySize() + pixel * width * height; }

void release(const Ref<RenderTexture>& texture) { destroyNow(texture); }

int Shader::maxLevel() { return shaderLimit().level; }
void Shader::setMaxLevel(int level) { shaderLimit().level = level; }

Ref<Shader> Shader::find(const std::string& name) {
  // A builtin shader wins over a live one of the same name. Among live shaders the name is
  // compared with the field `shader`, and the first match is taken. A failed search logs a warning
  // and returns none, so callers must be ready for that.
  if (Ref<Shader> builtin = Builtin::load<Shader>("Shaders/" + name)) return builtin;
  for (const Ref<Shader>& shader : liveObjects<Shader>()) {
    if (shader->shader == name) return shader;
  }
  Log::warning("There is no shader " + name);
  return none;
}

}  // namespace engine
