#pragma once
#include <limits>
#include <memory>

#include "engine/graphics/material.h"
#include "engine/painting/sheet.h"

namespace engine {

constexpr int firstTransparent = 3000;  // materials from this queue on are transparent

// A texture's pixels, or none: most textures have only a name and a size. A texture of a single
// channel is white, and its channel says how opaque.
std::shared_ptr<const Sheet> pixelsOf(const Ref<Texture>& texture);

// What a texture without pixels looks like: its tint, or, where that is white, a pale colour that
// is always the same for the texture's name.
Color tinted(const std::string& name, const Color& tint);

// What a surface looks like with this material and its renderer's own values. Shaders
// aren't played.
struct SurfaceLook {
  SurfaceLook(const Material& material, const ShaderValues& own, const Sheet& onto);

  std::shared_ptr<const Sheet> pixels;
  // How often the texture repeats on the surface both ways, and where it begins.
  Vec4 texturePlace{1, 1, 0, 0};
  Sheet::Paint paint;
  bool hidesBacks = false;  // triangles that turn their backs to the viewer aren't seen
  // The light that marks a model, such as a selected one, from its rims on. Its alpha says how strong
  // it is.
  Color rim = Color::clear;
  float risen =
      std::numeric_limits<float>::infinity();  // how far above the ground a site has risen
};

// Where a material moves a model whose animation is baked into a texture.
Mat4 bakedPose(const Material& material, const ShaderValues& own);

}  // namespace engine
