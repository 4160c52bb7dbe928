#pragma once
#include <vector>

#include "client/world/fog/fog_grid.h"
#include "engine/graphics/byte_texture.h"

namespace client {

// A texel for each point of the client's grid, from which shaders read where there is fog. It is
// empty while the fog doesn't run.
struct FogMask {
  static constexpr uint8_t fog = 255, clear = 0;

  void Start(const FogGrid& grid);  // begins a mask on which all is clear
  void Stop();
  bool IsRunning() const { return !texels_.empty(); }

  // Fills the mask from the server's words, which have a bit for each point, and leaves out points
  // that are held open. Answers which texels have become clear.
  std::vector<engine::Vec2i> Fill(std::vector<uint64_t> words,
                                  const std::vector<engine::Vec2i>& heldOpen);
  // Changes a texel, by its place in the client's grid. True when it changed.
  bool Set(engine::Vec2i texel, bool isFog);
  void Clear();
  // Shows shaders the texels of now.
  void Upload();

  // The fog at a point of the server's grid. Outside of that there is fog.
  uint8_t At(engine::Vec2i point) const {
    if (!grid_.Contains(point)) return IsRunning() ? fog : clear;
    return AtIndex(grid_.IndexOf(point));
  }
  uint8_t AtIndex(int64_t index) const {
    return index >= 0 && index < static_cast<int64_t>(texels_.size()) ? texels_[index] : clear;
  }
  const Ref<engine::ByteTexture>& Texture() const { return texture_; }
  float ClearShare() const;  // share of the server's grid that is clear

 private:
  FogGrid grid_;
  std::vector<uint8_t> texels_;
  Ref<engine::ByteTexture> texture_;
  int clearPoints_ = 0;
};

}  // namespace client
