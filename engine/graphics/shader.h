#pragma once
#include <string>
#include <vector>

#include "engine/assets/asset.h"

namespace engine {

// A program that draws surfaces, known by its name, such as "City/Water". The built-in resource
// "Shaders/City/Water" is found by it at any time; those of bundles once they are loaded:
//   {"class": "Shader", "shader": "City/Water", "properties": ["_MainTex", "_ReflectionMap"]}
class Shader final : public Asset {
 public:
  // None and a warning when it is missing.
  static Ref<Shader> find(const std::string& name);

  std::string name() const override { return shader; }

  // Shaders whose level is higher use their simpler versions.
  static int maxLevel();
  static void setMaxLevel(int level);

  // Passes by which cameras and lights draw.
  static constexpr const char* surface = "Surface";
  static constexpr const char* shadowCaster = "ShadowCaster";

  std::string shader;
  std::vector<std::string> properties;  // that materials may set
  std::vector<std::string> passes{surface, shadowCaster};
  int queue = 2000;  // lower ones draw first; from 2501 on they are transparent
  BOOST_DESCRIBE_CLASS(Shader, (Asset), (shader, properties, passes, queue), (), ())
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

}  // namespace engine
