#pragma once
#include <boost/unordered/unordered_flat_set.hpp>
#include <memory>

#include "client/world/map/data/map_stree.h"
#include "engine/assets/asset.h"

namespace client {

// The tree of a block for one level of detail.
class MapSTreeLod : public Object {
 public:
  ~MapSTreeLod() override;

  // Puts the nodes together, once. A node that names no parent, or one that is full, stays out;
  // `owner` tells the log whose tree it is.
  void Link(const std::string& owner, int mapNum);
  // The reverse of Link, for a tree that was just built: lists all nodes below the root.
  void ListNodes();
  // The bodies of all leaves, in the order of the slots.
  const std::vector<int>& InOrder() const { return bodies_; }
  // Calls visit(first, end, isInside) for runs of the list that InOrder answers: the bodies of all
  // leaves on the rectangle. What lies wholly inside it is one run.
  template <class Visit>
  void EachRunOn(const engine::Rect& rect, const Visit& visit) const;

  std::vector<Ref<MapSTree>> MapSTreeNodes;  // all nodes, the root first
  bool IsDeserialized = false;
  Ref<MapSTree> TreeRoot;

  static constexpr std::string_view notStored[] = {"IsDeserialized", "TreeRoot"};
  BOOST_DESCRIBE_CLASS(MapSTreeLod, (Object), (MapSTreeNodes, IsDeserialized, TreeRoot), (), ())

 private:
  void Flatten(const Ref<MapSTree>& node);

  // The same tree once more, close together in memory: each square stands before those below it.
  struct Square {
    engine::Rect bounds;
    size_t next;  // the first square that isn't below this one
    size_t firstBody, endOfBodies;
    size_t endBelow;  // end of the bodies of all squares below this one
  };
  std::vector<Square> squares_;
  std::vector<int> bodies_;
};

// All that stands on one block of the world map and never moves, with a tree for each level of
// detail. Blocks share scenery: a block may copy a base tree whole, or add its own bodies to those
// of one. Their indexes then begin behind the base tree's, and those of empty actors at
// FirstEmptyBody.
//
// Made for worlds of up to 256 blocks: the block's number is part of each copy's identity.
class MapQuadTree : public engine::Record {
 public:
  using Guids = boost::unordered_flat_set<uint32_t>;
  static constexpr int FirstEmptyBody = 10000;

  // Chooses the tree that the following questions are about.
  void Deserialize(int lodId);
  void DeserializeEmptyNode();
  bool IsMapTreeRootNull() const;
  bool IsAvaible(int lodId) const;  // whether the tree was chosen before

  // Indexes of the bodies around a place, as MapSTree tells; none when there is no such tree.
  std::vector<int> GetBodies(int lodId, engine::Vec2 point, float radius) const;
  std::vector<int> GetBodies(engine::Vec2 point, float radius) const;
  std::vector<int> GetBodies(engine::Rect rect) const;
  void GetEmptyBodies(engine::Rect rect, std::vector<std::string>& bodies);
  // Empty bodies of the lowest band's tree and of the empty actors' own, whatever tree is chosen.
  void GetAllEmptyBodies(engine::Rect rect, std::vector<std::string>& bodies);
  // What a view of the block's own coordinates shows, empty actors included: fills `bodies` with
  // indexes, of which some may stand there twice, and answers each body's GUIDHash once. Whole
  // leaves count, unless only what lies on the rectangle is wanted. The answer holds until the
  // next question.
  const Guids& GetBodiesAndGuids(const engine::Rect& rect, std::vector<int>& bodies, bool isExact);

  // A body with its place in the world, or none.
  Ref<MapSTreeBody> GetBodyByIndex(int index);
  static int GetTileId(engine::Vec2 worldPos);
  // Lets views find the bodies of a tile again, or all of the block.
  void ClearQuadTreeIgnore(int tileId);
  void ClearQuadTreeIgnore();

  // Empties everything and makes trees to build on.
  void CreateLodTrees(int lodCount, engine::Vec2 origin, engine::Vec2 size, int BodiesPerNode,
                      int MaxSplits);
  void PostProcess(int lodId);
  void ClearEmptyBody();
  // The block goes: its copies of shared bodies return to their pool.
  void Destroy();

  int MapNum = 0;  // the block's number; a base tree's key
  std::vector<ActorData> WaterActors;
  std::vector<Ref<MapSTreeBody>> MSTBodies;
  std::vector<Ref<MapSTreeBody>> MSTEmptyBodies;
  int EmptyBodyCount = 0;
  std::vector<Ref<MapSTreeLod>> MapSTreeNodeLod;  // trees, by level of detail
  Ref<MapSTreeLod> EMapSTreeNodeLod;              // tree of the empty actors
  std::vector<Ref<MapSTreeBody>> BaseMSTBodies;   // bodies of the base tree

  static constexpr std::string_view notStored[] = {"BaseMSTBodies"};
  BOOST_DESCRIBE_CLASS(MapQuadTree, (engine::Record),
                       (FirstEmptyBody, MapNum, WaterActors, MSTBodies, MSTEmptyBodies,
                        EmptyBodyCount, MapSTreeNodeLod, EMapSTreeNodeLod, BaseMSTBodies),
                       (), ())

 private:
  void TakeBaseTree();
  void CheckBodies(const Ref<MapSTreeLod>& tree);
  void CollectSights();
  void SortSights();
  Ref<MapSTree> Root() const;  // root of the chosen tree
  MapSTreeBody* BodyAt(int index);
  MapSTreeBody* CopyOfBase(size_t index);
  uint32_t GuidOfCopy(uint32_t guid) const;
  template <class Visit>
  void EachBody(const Visit& visit);

  Ref<MapSTreeLod> tree_;  // the chosen tree
  bool hasBase_ = false;
  // Copies of the base tree's bodies, made when first asked for.
  std::vector<Ref<MapSTreeBody>> copies_;
  // What views ask of each body, empty actors excepted, close together in memory.
  struct Sight {
    engine::Rect ground;
    uint32_t guid;
  };
  std::vector<Sight> sights_;
  std::shared_ptr<IgnoredBodies> ignored_;
  // The same data in the order of the tree that was asked last.
  Ref<MapSTreeLod> sortedFor_;
  std::vector<Sight> sorted_;
  bool isWhole_ = false;  // the tree names no body that is missing
  Guids found_;
};

template <class Visit>
void MapSTreeLod::EachRunOn(const engine::Rect& rect, const Visit& visit) const {
  for (size_t i = 0; i < squares_.size();) {
    const Square& square = squares_[i];
    const engine::Rect& bounds = square.bounds;
    bool isInside = rect.x <= bounds.x && bounds.right() <= rect.right() && rect.y <= bounds.y &&
                    bounds.top() <= rect.top();
    if (isInside) {
      visit(square.firstBody, square.endBelow, true);
    } else if (i == 0 || bounds.overlaps(rect)) {
      visit(square.firstBody, square.endOfBodies, false);
      ++i;
      continue;
    }
    i = square.next;
  }
}

}  // namespace client
