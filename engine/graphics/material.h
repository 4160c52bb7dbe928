#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/graphics/shader.h"
#include "engine/graphics/shader_values.h"

namespace engine {

// What a surface looks like: a shader with its values and keywords. Stored as:
//   {"class": "Material", "shader": "Water", "keywords": ["_WAVES"],
//    "values": [{"name": "_Depth", "number": 2}, {"name": "_MainTex", "texture": "Sea"}]}
class Material final : public Asset, public ShaderState {
 public:
  Material() = default;
  explicit Material(const Ref<Shader>& shader) : shader_(shader) {}
  explicit Material(const Ref<Material>& other);  // makes a copy of another material

  const Ref<Shader>& shader() const { return shader_; }
  void setShader(const Ref<Shader>& shader);  // the material takes over the shader's queue, too
  // Takes over shader, queue, values and keywords of another material.
  void copyFrom(const Material& other);

  // The place in the order of drawing: materials with a lower queue draw first.
  int queue() const;
  void setQueue(int queue) { queue_ = queue; }

  // Whether the material's shader reads a value of this name.
  bool has(ShaderName property) const;
  int passCount() const;
  // The number of the shader's pass with this name, or -1 when there is none.
  int findPass(const std::string& pass) const;

  Ref<Texture> mainTexture() const;
  void setMainTexture(const Ref<Texture>& texture);
  Vec2 mainTextureScale() const;
  void setMainTextureScale(const Vec2& scale);
  Vec2 mainTextureOffset() const;
  BOOST_DESCRIBE_CLASS(Material, (Asset), (), (), ())

 protected:
  void read(JsonDocument file) override;

 private:
  Ref<Shader> shader_;
  std::optional<int> queue_;  // the material's own queue, which replaces the shader's
};

}  // namespace engine
