#pragma once
#include <boost/describe/enum.hpp>
#include <string>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/math/math.h"

namespace engine {

// A program that draws surfaces, known by its name, such as "City/Water". The built-in resource
// "Shaders/City/Water" is found by it at any time; those of bundles once they are loaded:
//   {"class": "Shader", "shader": "City/Water"}
class Shader final : public Asset {
 public:
  // None and a warning when it is missing.
  static Ref<Shader> find(const std::string& name);

  std::string name() const override { return shader; }

  // Shaders whose level is higher use their simpler versions.
  static int maxLevel();
  static void setMaxLevel(int level);

  std::string shader;
  BOOST_DESCRIBE_CLASS(Shader, (Asset), (shader), (), ())
};

// Shaders with the variants that the game will ask for, to be made ready ahead of time.
class ShaderVariants final : public Asset {
 public:
  void warmUp() { warm_ = true; }
  bool warm() const { return warm_; }

  std::vector<std::string> shaders;
  BOOST_DESCRIBE_CLASS(ShaderVariants, (Asset), (shaders), (), ())

 private:
  bool warm_ = false;
};

class Texture final : public Asset {
 public:
  int width = 0, height = 0;
  bool readable = false;  // the processor keeps a copy of the pixels
  size_t memorySize() const override;
  BOOST_DESCRIBE_CLASS(Texture, (Asset), (width, height, readable), (), ())
};

// A texture that cameras draw into. A temporary one belongs to whoever asked for it until he releases
// it; from then on it reads as none.
class RenderTexture final : public Asset {
 public:
  enum class Format { Color32, Depth, Half };
  BOOST_DESCRIBE_NESTED_ENUM(Format, Color32, Depth, Half)

  static Ref<RenderTexture> temporary(const Vec2i& size, int depthBits = 0,
                                      Format format = Format::Color32, int samples = 1);
  size_t memorySize() const override;

  int width = 0, height = 0;
  int depthBits = 0;
  Format format = Format::Color32;
  int samples = 1;
  BOOST_DESCRIBE_CLASS(RenderTexture, (Asset), (width, height, depthBits, format, samples), (), ())
};
// None is allowed, and so is a second time.
void release(const Ref<RenderTexture>& texture);

// A shader with its values.
class Material final : public Asset {
 public:
  BOOST_DESCRIBE_CLASS(Material, (Asset), (), (), ())
};

}  // namespace engine
