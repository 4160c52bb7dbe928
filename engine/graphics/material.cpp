/*
 * Reads materials from their stored form and answers questions about shader, queue, passes and
 * main texture. Reading first fills plain structs, then reports mistakes if the file was written
 * by hand, and at last moves the result into the material. Shader and queue are members here,
 * while keywords and values live in the ShaderState base. Without a shader the queries still
 * answer, with 0, -1 or false.
 */
#include "engine/graphics/material.h"

#include <algorithm>

#include "engine/assets/hand_written.h"
#include "engine/base/log.h"
#include "engine/base/unread_members.h"

namespace engine {
namespace {

// One entry of "values". The optional members tell a value that was left out from one that is
// zero.
struct StoredValue {
  std::string name;
  std::optional<float> number;
  std::optional<Vec4> vector;
  std::optional<Color> color;
  Ref<Texture> texture;
};
BOOST_DESCRIBE_STRUCT(StoredValue, (), (name, number, vector, color, texture))

struct StoredMaterial {
  Ref<Shader> shader;
  std::optional<int> queue;
  std::vector<std::string> keywords;
  std::vector<StoredValue> values;
};
BOOST_DESCRIBE_STRUCT(StoredMaterial, (), (shader, queue, keywords, values))

ShaderValue valueOf(const StoredValue& stored) {
  // The first kind present wins, in this order. If there is no number, vector or color, the
  // texture is the value, even when it is none.
  if (stored.number) return *stored.number;
  if (stored.vector) return *stored.vector;
  if (stored.color) return *stored.color;
  return stored.texture;
}

// Names the values of a hand-written material that change nothing.
void tellUnused(const JsonValue& file, const StoredMaterial& stored, const std::string& source) {
  // This asks the file, not the loaded shader: a shader that is named but came out as none gets no
  // message here and ends the checks at the next line.
  if (!file.HasMember("shader") && !stored.values.empty())
    Log::errorOnce(source + ": it names no shader, so its values change nothing");
  if (!stored.shader) return;
  const std::vector<std::string>& known = stored.shader->properties;
  const std::vector<std::string>& variants = stored.shader->keywords;
  for (const std::string& keyword : stored.keywords) {
    // A shader that lists no keywords gives nothing to compare with, so the check is skipped.
    if (!variants.empty() && !std::ranges::count(variants, keyword))
      Log::errorOnce(source + ": its shader has no keyword " + keyword);
  }
  for (const StoredValue& value : stored.values) {
    // The position in the vector is also the index in the file's array, so both must stay in the
    // same order.
    const JsonValue& given = file["values"][static_cast<int>(&value - stored.values.data())];
    const int kinds = given.HasMember("number") + given.HasMember("vector") +
                      given.HasMember("color") + given.HasMember("texture");
    if (kinds > 1) Log::errorOnce(source + ": " + value.name + " has more than one value");
    // The search finds the first value of this name, so another address means a repetition: in A,
    // B, A the third entry finds the first and is reported.
    if (&*std::ranges::find(stored.values, value.name, &StoredValue::name) != &value)
      Log::errorOnce(source + ": of two values " + value.name + " the first one is lost");
    bool isKnown = value.name == "_Color" || known.empty() || std::ranges::count(known, value.name);
    if (!isKnown) Log::errorOnce(source + ": its shader has no " + value.name);
    // With fewer than two members there is at most the name. An entry such as {"name": "_Depth",
    // "numbr": 2} has two and is left to the report of unread members.
    if (kinds == 0 && given.MemberCount() < 2)  // else one is misspelled
      Log::errorOnce(source + ": " + value.name + " has no number, vector, color or texture");
  }
}

const ShaderName mainTextureName = "_MainTex";
const ShaderName mainTexturePlace = "_MainTex_ST";  // scale and offset of the main texture

}  // namespace

REGISTER_TYPE(Material);

Material::Material(const Ref<Material>& other) {
  // The other material must not be none. Its name is set separately, since copyFrom leaves the
  // name alone.
  copyFrom(*other);
  setName(other->name());
}

void Material::read(JsonDocument file) {
  StoredMaterial stored;
  const std::string byHand = handWritten(home_, source_);
  namingUnread(file, byHand, [&] { detail::readFields(file, stored, {}); });
  if (!byHand.empty()) tellUnused(file, stored, byHand);
  // Set directly, because setShader would drop a queue of the material's own.
  shader_ = stored.shader;
  queue_ = stored.queue;
  for (const std::string& keyword : stored.keywords) setKeyword(keyword, true);
  for (const StoredValue& value : stored.values) set(value.name, valueOf(value));
}

void Material::setShader(const Ref<Shader>& shader) {
  shader_ = shader;
  // Without a queue of its own the material follows the new shader's. A caller who wants another
  // must call setQueue after setShader.
  queue_.reset();
}

void Material::copyFrom(const Material& other) {
  ShaderState::operator=(other);
  shader_ = other.shader_;
  queue_ = other.queue_;
}

int Material::queue() const {
  // A queue of the material's own counts even when it is 0.
  if (queue_) return *queue_;
  return shader_ ? shader_->queue : 0;
}

bool Material::has(ShaderName property) const {
  // Asks what the shader lists, not which values were set on this material.
  return shader_ && std::ranges::count(shader_->properties, property.text()) > 0;
}

int Material::passCount() const { return shader_ ? static_cast<int>(shader_->passes.size()) : 0; }

int Material::findPass(const std::string& pass) const {
  if (!shader_) return -1;
  auto place = std::ranges::find(shader_->passes, pass);
  return place == shader_->passes.end() ? -1 : static_cast<int>(place - shader_->passes.begin());
}

Ref<Texture> Material::mainTexture() const { return get<Ref<Texture>>(mainTextureName); }
void Material::setMainTexture(const Ref<Texture>& texture) { set(mainTextureName, texture); }

Vec2 Material::mainTextureScale() const {
  // x and y hold the scale, z and w the offset. An unset place means scale 1, the texture's plain
  // size.
  if (!isSet(mainTexturePlace)) return {1, 1};
  Vec4 place = get<Vec4>(mainTexturePlace);
  return {place.x, place.y};
}
void Material::setMainTextureScale(const Vec2& scale) {
  // Scale and offset share one vector, so the offset is read first and written back: {1, 1, 0.5,
  // 0} with the scale {2, 2} becomes {2, 2, 0.5, 0}.
  Vec2 offset = mainTextureOffset();
  set(mainTexturePlace, Vec4{scale.x, scale.y, offset.x, offset.y});
}
Vec2 Material::mainTextureOffset() const {
  Vec4 place = get<Vec4>(mainTexturePlace);
  return {place.z, place.w};
}

}  // namespace engine
