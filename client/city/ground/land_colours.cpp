#include "client/city/ground/land_colours.h"

#include <utility>

#include "client/city/ground/land_effect_manager.h"
#include "client/core/game_define.h"

namespace client {

using engine::Color32;
using engine::Vec2i;

namespace {

constexpr int side = GameDefine::CITY_BUILD_MAX_LENGTH;
constexpr Color32 land = GameDefine::Color32White, rim = GameDefine::Color32Gray,
                  noLand = GameDefine::Color32Black;

// A building's patch of land. Its lines run along the city's x; the mask lies transposed.
struct Patch {
  explicit Patch(const Vec2i& size) : lines(size.y + 2), length(size.x + 2) {}

  bool isRim(int i, int j) const { return i == 0 || j == 0 || i == lines - 1 || j == length - 1; }
  bool isCut(int i, int j, const std::array<bool, 4>& cut) const {
    int fromEnd = lines - 1 - i;
    if (i <= 1 && ((cut[0] && j < 2 - i) || (cut[1] && j >= length - 2 + i))) return true;
    return fromEnd <= 1 && ((cut[2] && j < 2 - fromEnd) || (cut[3] && j >= length - 2 + fromEnd));
  }

  // Calls paint(line, place in the line, pixel) for each cell of the patch that lies in the mask.
  template <class Paint>
  void each(int index, const LandMask& mask, Paint paint) const {
    const int city = mask.Size, pixels = mask.MaxColorsLength();
    int margin = (side - city) / 2;
    int column = index % side - 1 - margin, row = index / side - 1 - margin;
    for (int i = 0; i < lines; ++i) {
      for (int j = 0; j < length; ++j) {
        int x = city - 1 - (row + i), y = column + j;
        if (x < 0 || y < 0 || x >= city || y >= city) continue;
        if (int pixel = x + city * y; pixel < pixels) paint(i, j, pixel);
      }
    }
  }

  int lines, length;
};

}  // namespace

void LandColours::Begin(int citySpace) {
  Ref<LandEffectManager> masks = LandEffectManager::Instance();
  if (mask) masks->DeleteCityTexture(castle_);
  mask = masks->SpwanCityLandTexture(castle_, citySpace);
  isWhole = false;
}

void LandColours::End() {
  Ref<LandEffectManager> masks = LandEffectManager::InstanceIfAlive();
  if (std::exchange(mask, none) && masks) masks->DeleteCityTexture(castle_);
  isOpen = isWhole = false;
}

// Land under a building is never painted over by a neighbour.
void LandColours::Paint(int index, Vec2i size, const std::array<bool, 4>& cutCorners) {
  Patch patch(size);
  patch.each(index, *mask, [&](int i, int j, int pixel) {
    bool isRim = patch.isRim(i, j);
    if (isRim && mask->CheckColorSame(pixel, land)) return;
    mask->SetPixelColor(pixel, !isRim ? land : patch.isCut(i, j, cutCorners) ? noLand : rim);
  });
}

void LandColours::Clear(int index, Vec2i size) {
  Patch patch(size);
  patch.each(index, *mask, [&](int i, int j, int pixel) {
    bool isNeighbours = patch.isRim(i, j) && mask->CheckColorSame(pixel, land);
    if (!isNeighbours) mask->SetPixelColor(pixel, noLand);
  });
}

void LandColours::ClearAll() { mask->SetPixelsAllColor(noLand); }

}  // namespace client
