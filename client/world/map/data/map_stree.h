#pragma once
#include <vector>

#include "client/world/map/data/map_stree_body.h"

namespace client {

// A square of a block's ground in the tree by which a view finds its bodies: a leaf with the indexes of
// its bodies, or four smaller squares. Indexes mean something to the tree's owner alone, who gives the
// bodies.
class MapSTree : public Object {
 public:
  using BodySource = Delegate<Ref<MapSTreeBody>(int bodyIdx)>;

  MapSTree();
  MapSTree(engine::Rect bounds, int maxBodiesPerNode, int maxLevel);
  MapSTree(engine::Rect bounds, const Ref<MapSTree>& parent);

  // What a view asks. Whole leaves count: their bodies may lie outside the shape. A body that covers
  // several leaves is found in each.
  std::vector<int> GetBodies(engine::Vec2 point, float radius) const;
  std::vector<int> GetBodies(engine::Rect rect) const;
  // The same on any thread, as long as nobody changes the tree.
  std::vector<int> GetBodiesThreadSafe(engine::Rect rect) const;
  // The user data of the empty actors that lie on the rectangle.
  void GetEmptyBodies(engine::Rect rect, std::vector<std::string>& bodies,
                      const BodySource& GetBodyByIndex) const;

  // Building. After the whole tree stands, `isPostProcess` adds to a leaf without splitting it.
  void AddBody(int bodyIdx, const BodySource& GetBodyByIndex, bool isPostProcess, bool isWater);
  void Split(const BodySource& GetBodyByIndex);
  Ref<MapSTree> GetQuadrant(engine::Vec2 point) const;
  std::vector<Ref<MapSTree>> GetQuadrantWithBounds(engine::Rect bounds);  // the leaves below them

  bool ContainsCircle(engine::Vec2 circleCenter, float radius) const;
  bool ContainsRect(engine::Rect rect) const;
  void Clear();
  void DrawGizmos() const;

  int ParentIdx = 0;        // the parent's place in the stored list; -1 names the first one, too
  std::vector<int> Bodies;  // of a leaf
  engine::Rect Bounds;      // in the block's own coordinates
  int Idx = -1;

  // Lower left, lower right, upper right, upper left; all or none.
  Ref<MapSTree> ChildA, ChildB, ChildC, ChildD;
  Weak<MapSTree> Parent;  // while it is built
  int MaxBodiesPerNode = 0;
  int MaxLevel = 0;
  int CurLevel = 0;

  static constexpr engine::OlderName olderNames[] = {{"_bounds", "Bounds"}};
  static constexpr std::string_view notStored[] = {
      "ChildA", "ChildB", "ChildC", "ChildD", "Parent", "MaxBodiesPerNode", "MaxLevel", "CurLevel"};
  BOOST_DESCRIBE_CLASS(MapSTree, (Object),
                       (ParentIdx, Bodies, Bounds, Idx, ChildA, ChildB, ChildC, ChildD, Parent,
                        MaxBodiesPerNode, MaxLevel, CurLevel),
                       (), ())

 private:
  static auto On(const engine::Rect& rect) {
    return [rect](const MapSTree& node) { return node.Bounds.overlaps(rect); };
  }
  // Visits the leaves below all squares that touch the shape, in the order of the slots.
  template <class Touches, class Visit>
  void EachLeaf(const Touches& touches, const Visit& visit) const;
};

// Nodes for building.
class MapSTreePool {
 public:
  static void Init();
  static Ref<MapSTree> GetQuadTree(engine::Rect bounds, const Ref<MapSTree>& parent);
  static void PoolQuadTree(const Ref<MapSTree>& tree);
  BOOST_DESCRIBE_CLASS(MapSTreePool, (), (), (), ())

 private:
  static constexpr size_t _maxPoolCount = 1024;
  static constexpr int _defaultMaxBodiesPerNode = 6;
  static constexpr int _defaultMaxLevel = 6;
};

template <class Touches, class Visit>
void MapSTree::EachLeaf(const Touches& touches, const Visit& visit) const {
  if (!ChildA) {
    visit(*this);
    return;
  }
  for (const Ref<MapSTree>* child : {&ChildA, &ChildB, &ChildC, &ChildD}) {
    if (*child && touches(**child)) (*child)->EachLeaf(touches, visit);
  }
}

}  // namespace client
