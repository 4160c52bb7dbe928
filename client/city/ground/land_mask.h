#pragma once
#include <vector>

#include "client/core/pools/pool_element.h"
#include "engine/graphics/byte_texture.h"

namespace client {

// How the ground of a city is coloured: a byte for each cell. Nothing shows before it is applied.
class LandMask : public IPoolElement {
 public:
  void Start();  // makes the texture in the size that was set
  void Enable();
  void Disable();
  void Destroy() override;
  void InitLandTexture();

  int MaxColorsLength() const;
  // The first cell of a city is never painted.
  void SetPixelColor(int index, engine::Color32 color) {
    LUA_METHOD(SetPixelColor, index, color);
    if (index >= 1 && index < static_cast<int>(colors_.size()) && !cityDeleted)
      colors_[index] = color;
  }
  void SetPixelsAllColor(engine::Color32 color);
  void ApplyLandTexture();
  bool CheckColorSame(engine::Color32 a, engine::Color32 b) const;
  bool CheckColorSame(int index, engine::Color32 b) const {
    LUA_METHOD_N(2, CheckColorSame, index, b);
    return colors_.at(index) == b;
  }

  Ref<engine::ByteTexture> LandTexture;
  int Size = 0;
  bool cityDeleted = false;  // the city has gone, and changes come too late
  BOOST_DESCRIBE_CLASS(LandMask, (IPoolElement), (LandTexture, Size, cityDeleted), (), ())

 private:
  std::vector<engine::Color32> colors_;
};

}  // namespace client
