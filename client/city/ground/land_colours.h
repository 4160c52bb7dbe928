#pragma once
#include <array>

#include "client/city/ground/land_mask.h"

namespace client {

// The colours of one city's land. Each building stands on a patch of coloured land, which is one
// cell wider than the building on each side. Patches that meet grow together; free corners are cut.
// A building is known by the index of its lowest cell, and by its size in cells.
class LandColours {
 public:
  explicit LandColours(int64_t castle) : castle_(castle) {}

  void Begin(int citySpace);  // begins a city of that many cells along a side, without any colour
  void End();
  void Paint(int index, engine::Vec2i size, const std::array<bool, 4>& cutCorners);
  // Clears the building's land, but not that of its neighbours.
  void Clear(int index, engine::Vec2i size);
  void ClearAll();

  Ref<LandMask> mask;     // the painted mask, from Begin to End
  bool isOpen = false;    // whether the player sees the colours
  bool isWhole = false;   // whether the land of all buildings is painted
  bool isShared = false;  // whether the wall has got the mask

 private:
  const int64_t castle_;
};

}  // namespace client
