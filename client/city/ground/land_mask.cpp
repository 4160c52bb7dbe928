/*
 * Keeps a square of colours in memory and copies it to a texture on request. Painting changes just
 * colors_, so the texture stays as it was until ApplyLandTexture. Once cityDeleted is set, both
 * painting and applying do nothing.
 */
#include "client/city/ground/land_mask.h"

#include <algorithm>

namespace client {

using engine::Color32;

namespace {

constexpr Color32 empty{0, 0, 0, 255};

}  // namespace

void LandMask::Start() {
  LUA_METHOD(Start);
  cityDeleted = false;
  InitLandTexture();
}

void LandMask::InitLandTexture() {
  LUA_METHOD(InitLandTexture);
  // A Size of 55 gives 55 * 55 = 3025 cells. colors_ takes its length from the texels, so the copy
  // in ApplyLandTexture fits.
  LandTexture = New<engine::ByteTexture>(engine::Vec2i{Size, Size});
  colors_.assign(LandTexture->texels().size(), empty);
}

void LandMask::Enable() {
  LUA_METHOD(Enable);
  // Must come before the fill, which does nothing while the flag is set.
  cityDeleted = false;
  SetPixelsAllColor(empty);
}
void LandMask::Disable() { LUA_METHOD(Disable); }

void LandMask::Destroy() {
  LUA_METHOD(Destroy);
  colors_.clear();
  LandTexture = none;
}

int LandMask::MaxColorsLength() const {
  LUA_GET(MaxColorsLength);
  return static_cast<int>(colors_.size());
}

void LandMask::SetPixelsAllColor(Color32 color) {
  LUA_METHOD(SetPixelsAllColor, color);
  if (!cityDeleted) std::ranges::fill(colors_, color);
}

void LandMask::ApplyLandTexture() {
  LUA_METHOD(ApplyLandTexture);
  if (cityDeleted || !LandTexture) return;
  std::vector<uint8_t> texels(colors_.size());
  // Just the red channel reaches the texture, so an empty cell becomes 0.
  std::ranges::transform(colors_, texels.begin(), &Color32::r);
  LandTexture->fill(texels);
}

bool LandMask::CheckColorSame(Color32 a, Color32 b) const {
  LUA_METHOD(CheckColorSame, a, b);
  return a == b;
}

}  // namespace client
