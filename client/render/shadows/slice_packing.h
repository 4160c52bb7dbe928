#pragma once
#include <optional>
#include <vector>

#include "engine/math/math.h"

namespace client {

// Finds places for squares in a larger one. Beside each placed square, the strip to its right,
// which is as high as the square, and the room above both stay free for others.
class SlicePacking {
 public:
  void Start(const engine::Vec2i& size);
  std::optional<engine::Vec2i> Place(int size);

 private:
  static constexpr int nothing = -1;
  struct SliceNode {
    engine::Vec2i offset, size;
    bool used = false;
    int right = nothing, up = nothing;  // places of the free rooms in `nodes_`
  };

  int FindNode(int node, int size) const;
  void SplitNode(int node, int size);
  int AddNode(const engine::Vec2i& offset, const engine::Vec2i& size);

  std::vector<SliceNode> nodes_;
};

}  // namespace client
