#pragma once
#include <optional>
#include <vector>

#include "engine/math/math.h"

namespace client {

// Finds places for squares in a larger one. Where one is placed, the room to its right, as high as
// itself, and all the room above are left for others.
class SlicePacking {
 public:
  void Start(const engine::Vec2i& size);
  std::optional<engine::Vec2i> Place(int size);

 private:
  static constexpr int nothing = -1;
  struct SliceNode {
    engine::Vec2i offset, size;
    bool used = false;
    int right = nothing, up = nothing;  // in the list
  };

  int FindNode(int node, int size) const;
  void SplitNode(int node, int size);
  int AddNode(const engine::Vec2i& offset, const engine::Vec2i& size);

  std::vector<SliceNode> nodes_;
};

}  // namespace client
