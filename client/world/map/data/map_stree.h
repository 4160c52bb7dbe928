#pragma once
#include <vector>

#include "client/world/map/data/map_stree_body.h"
#include "client/world/map/toolkit/quad_node.h"

namespace client {

// A square of a block's ground in the tree by which a view finds its bodies: a leaf with the
// indexes of its bodies, or four smaller squares. Indexes mean something to the tree's owner alone,
// who gives the bodies.
class MapSTree : public QuadNode<MapSTree, int> {
 public:
  using BodySource = Delegate<Ref<MapSTreeBody>(int bodyIdx)>;

  MapSTree();
  MapSTree(engine::Rect bounds, int maxBodiesPerNode, int maxLevel);
  MapSTree(engine::Rect bounds, const Ref<MapSTree>& parent);

  // Answers what GetBodies does, on any thread, as long as nobody changes the tree.
  std::vector<int> GetBodiesThreadSafe(engine::Rect rect) const;
  // The user data of the empty actors that lie on the rectangle.
  void GetEmptyBodies(engine::Rect rect, std::vector<std::string>& bodies,
                      const BodySource& GetBodyByIndex) const;

  // Building of the tree. After the whole tree stands, `isPostProcess` adds to a leaf without
  // splitting it.
  void AddBody(int bodyIdx, const BodySource& GetBodyByIndex, bool isPostProcess, bool isWater);
  void Split(const BodySource& GetBodyByIndex);
  // The leaves that lie in the bounds.
  std::vector<Ref<MapSTree>> GetQuadrantWithBounds(engine::Rect bounds);

  static constexpr engine::Color GizmosColor{1, 0.92f, 0.016f, 1};
  BOOST_DESCRIBE_CLASS(MapSTree, (QuadNode), (), (), ())
};

// Makes nodes for trees that are built.
class MapSTreePool {
 public:
  static void Init();
  static Ref<MapSTree> GetQuadTree(engine::Rect bounds, const Ref<MapSTree>& parent);
  static void PoolQuadTree(const Ref<MapSTree>& tree);
  BOOST_DESCRIBE_CLASS(MapSTreePool, (), (), (), ())
};

}  // namespace client
