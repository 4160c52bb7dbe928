#pragma once
#include "client/world/map/toolkit/point_tree.h"
#include "engine/assets/asset.h"

namespace client {

class MapTriggerBody : public Object {
 public:
  static constexpr engine::Color GizmosColor{0, 0, 1, 1};

  engine::Vec2 Position;
  bool QuadTreeIgnore = false;
  static constexpr std::string_view notStored[] = {"QuadTreeIgnore"};
  BOOST_DESCRIBE_CLASS(MapTriggerBody, (Object), (Position, QuadTreeIgnore), (), ())
};

using MapTTree = PointTree<MapTriggerBody>;
using MapTTreePool = PointTreePool<MapTriggerBody>;

// A stored tree of points at which something happens.
class MapTriggerQuadTree : public engine::Record {
 public:
  Ref<MapTTree> CreateTree(engine::Vec2 origin, engine::Vec2 size, int BodiesPerNode,
                           int MaxSplits);
  void AddBody(engine::Vec2 position);
  // The root, made of the stored nodes, which are used up, or with CreateTree. None without either.
  Ref<MapTTree> Deserialize();
  std::vector<Ref<MapTriggerBody>> GetBodies(engine::Vec2 point, float radius) const;
  bool IsAvaiable() const;  // whether there is a root
  std::vector<Ref<MapTTree>> GetAllTreeNodes() const;
  void Clear();

  int MapNum = 0;
  BOOST_DESCRIBE_CLASS(MapTriggerQuadTree, (engine::Record), (MapNum), (), (_mapTriggerNodes))

 private:
  std::vector<Ref<MapTTree>> _mapTriggerNodes;
  Ref<MapTTree> root_;
};

}  // namespace client
