#pragma once
#include <set>
#include <string>
#include <variant>
#include <vector>

#include "engine/graphics/texture.h"

namespace engine {

// The name by which a shader knows a value. Any text can be used as one. A name that is needed in
// every frame is better kept, so that it is looked up only once:
//   static const ShaderName step = "_FurStep";
class ShaderName {
 public:
  ShaderName(const char* text) : ShaderName(std::string(text)) {}
  ShaderName(const std::string& text);

  int id() const { return id_; }  // a name has the same id until the process ends
  const std::string& text() const;
  bool operator==(const ShaderName&) const = default;

 private:
  int id_;
};

using ShaderValue = std::variant<float, int, Vec4, Color, Mat4, Ref<Texture>, std::vector<float>,
                                 std::vector<Vec4>, std::vector<Mat4>>;

// Describes a shader value for people. Of a long list only the length is told.
std::string toText(const ShaderValue& value);

// Values that shaders read:
//   values.set("_Progress", 0.5f);
//   values.get<float>("_Progress")
// A value that was never set reads 0 or none. Ints and floats read as each other, and so do
// colours and vectors.
class ShaderValues {
 public:
  void set(ShaderName name, ShaderValue value);
  void unset(ShaderName name);
  template <class T>
  T get(ShaderName name) const;
  bool isSet(ShaderName name) const { return find(name) != nullptr; }
  void clear() { values_.clear(); }
  // Describes all values: "_Progress = 0.5, _MainTex = texture Sea".
  std::string text() const;

 private:
  struct Entry {
    ShaderName name;
    ShaderValue value;
  };

  const ShaderValue* find(ShaderName name) const;

  std::vector<Entry> values_;  // values sorted by name
};

// Shader values together with keywords, which choose a variant of the shader.
class ShaderState : public ShaderValues {
 public:
  void setKeyword(const std::string& keyword, bool on);
  bool keyword(const std::string& keyword) const { return keywords_.contains(keyword); }
  const std::set<std::string>& keywords() const { return keywords_; }
  void clearKeywords() { keywords_.clear(); }

 private:
  std::set<std::string> keywords_;
};

// Values that all shaders read, where neither material nor renderer has one of its own.
ShaderState& shaderGlobals();

template <class T>
T ShaderValues::get(ShaderName name) const {
  const ShaderValue* value = find(name);
  if (!value) return T();
  if (auto* same = std::get_if<T>(value)) return *same;
  if constexpr (std::is_same_v<T, float>) {
    if (auto* number = std::get_if<int>(value)) return static_cast<float>(*number);
  } else if constexpr (std::is_same_v<T, int>) {
    if (auto* number = std::get_if<float>(value)) return toInt(*number);
  } else if constexpr (std::is_same_v<T, Vec4>) {
    if (auto* color = std::get_if<Color>(value)) return {color->r, color->g, color->b, color->a};
  } else if constexpr (std::is_same_v<T, Color>) {
    if (auto* vector = std::get_if<Vec4>(value))
      return {vector->x, vector->y, vector->z, vector->w};
  }
  return T();
}

}  // namespace engine
