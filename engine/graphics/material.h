#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/graphics/shader.h"
#include "engine/graphics/shader_values.h"

namespace engine {

// A shader with its values and keywords. Stored:
//   {"class": "Material", "shader": "Water", "keywords": ["_WAVES"],
//    "values": [{"name": "_Depth", "number": 2}, {"name": "_MainTex", "texture": "Sea"}]}
class Material final : public Asset, public ShaderState {
 public:
  Material() = default;
  explicit Material(const Ref<Shader>& shader) : shader_(shader) {}
  explicit Material(const Ref<Material>& other);  // a copy

  const Ref<Shader>& shader() const { return shader_; }
  void setShader(const Ref<Shader>& shader);  // and the shader's queue
  // Shader, queue, values and keywords.
  void copyFrom(const Material& other);

  // Lower ones draw first.
  int queue() const;
  void setQueue(int queue) { queue_ = queue; }

  // Whether its shader reads such a value.
  bool has(ShaderName property) const;
  int passCount() const;
  // -1 when its shader has none of that name.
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
  std::optional<int> queue_;  // instead of the shader's
};

}  // namespace engine
