#pragma once
#include <vector>

#include "client/world/fog/fog_grid.h"
#include "engine/graphics/byte_texture.h"

namespace client {

// A texel for each point of the client's grid, from which shaders read where there is fog. It is empty while
// the fog doesn't run.
struct FogMask {
  static constexpr uint8_t fog = 255, clear = 0;

  void Start(const FogGrid& grid);  // all is clear
  void Stop();
  bool IsRunning() const { return !texels_.empty(); }

  // From the server's words, a bit for each point, but for those that are held open. Answers which texels have
  // become clear.
  std::vector<engine::Vec2i> Fill(std::vector<uint64_t> words,
                                  const std::vector<engine::Vec2i>& heldOpen);
  // Of the client's grid. True when it changed.
  bool Set(engine::Vec2i texel, bool isFog);
  void Clear();
  // Shaders see the texels of now.
  void Upload();

  // A point of the server's grid. Outside it there is fog.
  uint8_t At(engine::Vec2i point) const {
    if (!grid_.Contains(point)) return IsRunning() ? fog : clear;
    return AtIndex(grid_.IndexOf(point));
  }
  uint8_t AtIndex(int64_t index) const {
    return index >= 0 && index < static_cast<int64_t>(texels_.size()) ? texels_[index] : clear;
  }
  const Ref<engine::ByteTexture>& Texture() const { return texture_; }
  float ClearShare() const;  // of the server's grid

 private:
  FogGrid grid_;
  std::vector<uint8_t> texels_;
  Ref<engine::ByteTexture> texture_;
  int clearPoints_ = 0;
};

}  // namespace client
