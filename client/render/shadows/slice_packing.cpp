/*
 * Packs squares with a binary tree whose nodes lie in one vector and link to each other by index.
 * Start makes the root, and each Place looks for a free room that is large enough and splits it; a
 * single square can't be given back, only the next Start clears them.
 */
#include "client/render/shadows/slice_packing.h"

namespace client {

using engine::Vec2i;

void SlicePacking::Start(const Vec2i& size) {
  nodes_.clear();
  AddNode({}, size);
}

std::optional<Vec2i> SlicePacking::Place(int size) {
  int node = FindNode(nodes_.empty() ? nothing : 0, size);
  if (node == nothing) return std::nullopt;
  SplitNode(node, size);
  return nodes_[node].offset;
}

int SlicePacking::FindNode(int node, int size) const {
  if (node == nothing) return nothing;
  const SliceNode& room = nodes_[node];
  if (!room.used) return room.size.x >= size && room.size.y >= size ? node : nothing;
  // The strip on the right is tried first, so small squares fill it before they cut into the room
  // above.
  int right = FindNode(room.right, size);
  return right != nothing ? right : FindNode(room.up, size);
}

void SlicePacking::SplitNode(int node, int size) {
  // Copied before AddNode, since a growing vector would leave references to its nodes dangling.
  auto [offset, whole] = std::pair(nodes_[node].offset, nodes_[node].size);
  // A square of 2 in an 8 by 8 room at (0, 0) leaves 8 by 6 at (0, 2) and 6 by 2 at (2, 0).
  int up = AddNode({offset.x, offset.y + size}, {whole.x, whole.y - size});
  int right = AddNode({offset.x + size, offset.y}, {whole.x - size, size});
  nodes_[node] = {offset, whole, true, right, up};
}

int SlicePacking::AddNode(const Vec2i& offset, const Vec2i& size) {
  if (size.x < 1 || size.y < 1) return nothing;
  nodes_.push_back({offset, size});
  return static_cast<int>(nodes_.size()) - 1;
}

}  // namespace client
