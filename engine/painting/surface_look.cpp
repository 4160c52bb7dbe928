#include "engine/painting/surface_look.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>

#include "engine/frame/time.h"
#include "engine/graphics/byte_texture.h"
#include "engine/graphics/pose_texture.h"
#include "engine/graphics/render_texture.h"
#include "engine/painting/painting.h"

namespace engine {
namespace {

// Paints texels on a sheet of their own. They lie row by row from below.
template <class Texel, class ToColor>
std::shared_ptr<const Sheet> toSheet(const Texture& texture, const std::vector<Texel>& texels,
                                     ToColor toColor) {
  const size_t count = static_cast<size_t>(texture.width) * texture.height;
  if (texels.empty() || texels.size() != count) return nullptr;
  auto sheet = std::make_shared<Sheet>(Vec2i{texture.width, texture.height});
  sheet->wrap = texture.wrap;
  for (int y = 0; y < sheet->size.y; ++y) {
    auto from = texels.begin() + static_cast<ptrdiff_t>(y) * sheet->size.x;
    std::transform(from, from + sheet->size.x, sheet->row(y),
                   [&](const Texel& texel) { return Sheet::toPixel(toColor(texel)); });
  }
  return sheet;
}

// A shader value of a material, unless the renderer has one of its own.
template <class T>
std::optional<T> valueOf(const ShaderName& name, const Material& material,
                         const ShaderValues& own) {
  if (own.isSet(name)) return own.get<T>(name);
  if (material.isSet(name)) return material.get<T>(name);
  return {};
}

Color colorOf(const Material& material, const ShaderValues& own, const Ref<Texture>& texture) {
  static const std::array<ShaderName, 5> colors{"_Color", "_BaseColor", "_MainColor", "_TintColor",
                                                "_TinitColor"};
  static const std::array<ShaderName, 2> alphas{"_Alpha", "_AlphaScale"};
  constexpr float usualAlpha = 0.3f;  // alpha of transparent textures, which are clear at places

  Color result = Color::white;
  bool isKnown = false;
  for (const ShaderName& name : colors) {
    auto color = valueOf<Color>(name, material, own);
    if (color) result = result * *color, isKnown = true;
  }
  if (!isKnown && material.queue() >= firstTransparent) result.a = usualAlpha;
  for (const ShaderName& name : alphas) result.a *= valueOf<float>(name, material, own).value_or(1);
  if (texture) return tinted(texture->name(), result);
  return isKnown ? result : tinted(material.name(), result);
}

Color rimOf(const Material& material, const ShaderValues& own) {
  static const ShaderName isOn = "_Fresnel", color = "_FresnelColor";
  if (valueOf<float>(isOn, material, own).value_or(0) == 0) return Color::clear;
  return valueOf<Color>(color, material, own).value_or(Color::white);
}

// Whether the shader lets its materials choose the colours that they draw, and this one draws none.
bool isClear(const Material& material, const ShaderValues& own) {
  const std::string name = "_ColorMask";
  const bool chooses =
      material.shader() && std::ranges::count(material.shader()->properties, name) > 0;
  return chooses && valueOf<float>(name, material, own).value_or(0) == 0;
}

// Renderers keep the values of a finished site, which other shaders don't read.
float heightOfSite(const Material& material, const ShaderValues& own) {
  static const ShaderName height = "_ModelHeight", progress = "_Progress";
  if (!material.has(progress)) return std::numeric_limits<float>::infinity();
  const float whole = valueOf<float>(height, material, own).value_or(0);
  const float share = valueOf<float>(progress, material, own).value_or(1);
  return whole > 0 && share < 1 ? whole * share : std::numeric_limits<float>::infinity();
}

// What a texture of a single channel does to an opaque surface: it colours the places that it marks.
std::shared_ptr<const Sheet> marksOn(const Material& material, const ByteTexture& mask) {
  constexpr Color marked{1, 0.9f, 0.75f, 1};
  if (material.keyword("_INSIDELAND_MASK_OFF")) return nullptr;
  return toSheet(mask, mask.texels(), [&](uint8_t texel) {
    return lerp(Color::white, marked, static_cast<float>(texel) / 255);
  });
}

// The pixels of the first texture that the material's shader reads and that has any. The one that is
// only being painted now doesn't count.
std::shared_ptr<const Sheet> pictureOn(const Material& material, const Sheet& onto) {
  if (!material.shader()) return nullptr;
  for (const std::string& name : material.shader()->properties) {
    auto texture = material.get<Ref<Texture>>(name);
    if (!texture) texture = shaderGlobals().get<Ref<Texture>>(name);
    if (!texture) continue;
    auto mask = material.queue() < firstTransparent ? refCast<ByteTexture>(texture) : none;
    auto pixels = mask ? marksOn(material, *mask) : pixelsOf(texture);
    if (pixels && pixels.get() != &onto) return pixels;
  }
  return nullptr;
}

// Which frames a baked model goes through, round and round, and how fast.
struct BakedClip {
  float first = 0, frames = 0, begin = 0, speed = 0;
};

// Reads the frames of a baked model from its renderer's values. A model in two parts moves like its
// body, whose values come first.
BakedClip clipOf(const ShaderValues& own) {
  static const ShaderName first = "_StartFrame", frames = "_FrameCount", begin = "_BeginTime",
                          speed = "_Speed", framesOfParts = "_UpdownBeginParam1",
                          timesOfParts = "_UpdownBeginParam2";
  if (own.isSet(frames)) {
    return {own.get<float>(first), own.get<float>(frames), own.get<float>(begin),
            own.get<float>(speed)};
  }
  const Vec4 part = own.get<Vec4>(framesOfParts), time = own.get<Vec4>(timesOfParts);
  return {part.x, part.z, time.x, time.z};
}

}  // namespace

std::shared_ptr<const Sheet> pixelsOf(const Ref<Texture>& texture) {
  if (auto drawn = refCast<RenderTexture>(texture)) return Painting::drawnInto(drawn);
  if (auto pixels = refCast<PixelTexture>(texture)) {
    return toSheet(*pixels, pixels->applied(), [](const Color32& texel) { return toColor(texel); });
  }
  if (auto bytes = refCast<ByteTexture>(texture)) {
    return toSheet(*bytes, bytes->texels(), [](uint8_t texel) {
      return Color{1, 1, 1, static_cast<float>(texel) / 255};
    });
  }
  return nullptr;
}

Color tinted(const std::string& name, const Color& tint) {
  const bool isPlain = std::min({tint.r, tint.g, tint.b}) > 0.99f;
  if (name.empty() || !isPlain) return tint;
  uint32_t hash = 2166136261;
  for (char letter : name) hash = (hash ^ static_cast<uint8_t>(letter)) * 16777619;
  auto part = [&](int shift) {
    return 0.6f + 0.35f * static_cast<float>(hash >> shift & 255) / 255;
  };
  return {part(0), part(8), part(16), tint.a};
}

SurfaceLook::SurfaceLook(const Material& material, const ShaderValues& own, const Sheet& onto)
    : pixels(pictureOn(material, onto)),
      rim(rimOf(material, own)),
      risen(heightOfSite(material, own)) {
  Ref<Texture> texture = material.mainTexture();
  if (!texture) texture = material.get<Ref<Texture>>("_BaseMap");
  static const ShaderName placeOnSurface = "_MainTex_ST";
  texturePlace = valueOf<Vec4>(placeOnSurface, material, own).value_or(texturePlace);
  static const ShaderName sides = "_Cull";
  constexpr float backs = 2;  // number of the sides that aren't drawn
  hidesBacks = valueOf<float>(sides, material, own) == backs;
  static const ShaderName depthTest = "_gridTest";
  constexpr float always = 8;  // number of the comparison that any depth passes
  bool showsThrough = valueOf<float>(depthTest, material, own) == always;
  paint = {colorOf(material, own, pixels ? none : texture), pixels.get(), showsThrough,
           isClear(material, own)};
}

Mat4 bakedPose(const Material& material, const ShaderValues& own) {
  static const ShaderName name = "_Poses";
  constexpr float framesInASecond = 30;
  auto poses = refCast<PoseTexture>(material.get<Ref<Texture>>(name));
  const BakedClip clip = poses ? clipOf(own) : BakedClip();
  if (clip.frames <= 0) return Mat4::identity;
  const float played = (Time::now() - clip.begin) * framesInASecond * clip.speed;
  return poses->at(clip.first + std::fmod(std::max(played, 0.f), clip.frames));
}

}  // namespace engine
