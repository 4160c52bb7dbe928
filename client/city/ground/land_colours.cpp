#include "client/city/ground/land_colours.h"

#include <algorithm>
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
  // A cut corner lacks three cells.
  bool isCut(int i, int j, const std::array<bool, 4>& cut) const {
    const int left = i, right = lines - 1 - i, low = j, high = length - 1 - j;
    return (cut[0] && left + low < 2) || (cut[1] && left + high < 2) ||
           (cut[2] && right + low < 2) || (cut[3] && right + high < 2);
  }

  // Calls paint(line, place in the line, pixel) for each cell of the patch that lies in the mask.
  template <class Paint>
  void each(int index, const LandMask& mask, Paint paint) const {
    const int city = mask.Size, pixels = mask.MaxColorsLength();
    const int margin = (side - city) / 2;
    const int column = index % side - 1 - margin, row = index / side - 1 - margin;
    const int lastLine = std::min(lines, city - row), lastPlace = std::min(length, city - column);
    for (int j = std::max(0, -column); j < lastPlace; ++j) {
      for (int i = std::max(0, -row); i < lastLine; ++i) {
        const int pixel = city * (column + j) + city - 1 - (row + i);
        if (pixel < pixels) paint(i, j, pixel);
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

// Land under a building is never painted over by a neighbour. What each cell calls is inlined, since a full city
// paints thousands of them.
void LandColours::Paint(int index, Vec2i size, const std::array<bool, 4>& cutCorners) {
  Patch patch(size);
  LandMask& painted = *mask;
  auto paint = [&](int i, int j, int pixel) __attribute__((flatten)) {
    bool isRim = patch.isRim(i, j);
    if (isRim && painted.CheckColorSame(pixel, land)) return;
    painted.SetPixelColor(pixel, !isRim ? land : patch.isCut(i, j, cutCorners) ? noLand : rim);
  };
  patch.each(index, painted, paint);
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
