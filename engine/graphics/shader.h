#pragma once
#include <string>
#include <vector>

#include "engine/assets/asset.h"

namespace engine {

// A program that draws surfaces, known by its name, such as "City/Water". The built-in shader
// "Shaders/City/Water" is found by this name at any time; those of bundles are found once
// they are loaded:
//   {"class": "Shader", "shader": "City/Water", "properties": ["_MainTex", "_ReflectionMap"]}
class Shader final : public Asset {
 public:
  // Finds a shader by its name. None, with a warning, when it is missing.
  static Ref<Shader> find(const std::string& name);

  std::string name() const override { return shader; }

  // The highest level of shaders that the game wants. Shaders above it use their simpler versions.
  static int maxLevel();
  static void setMaxLevel(int level);

  // Names of the passes by which cameras draw surfaces and lights draw shadows.
  static constexpr const char* surface = "Surface";
  static constexpr const char* shadowCaster = "ShadowCaster";

  std::string shader;
  std::vector<std::string> properties;  // names of the values that materials may set
  std::vector<std::string> keywords;    // names of its variants that materials may choose
  std::vector<std::string> passes{surface, shadowCaster};
  int queue = 2000;  // lower queues draw first; from 2501 on surfaces are transparent
  BOOST_DESCRIBE_CLASS(Shader, (Asset), (shader, properties, keywords, passes, queue), (), ())
};

// A list of shaders with the variants that the game will ask for, to be made ready ahead of time.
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
