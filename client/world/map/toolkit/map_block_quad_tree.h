#pragma once
#include "client/world/map/toolkit/point_tree.h"
#include "engine/assets/asset.h"

namespace client {

class MapBlockTreeBody : public Object {
 public:
  static constexpr engine::Color GizmosColor{1, 0, 0, 1};

  engine::Vec2 Position;
  bool QuadTreeIgnore = false;
  static constexpr std::string_view notStored[] = {"QuadTreeIgnore"};
  BOOST_DESCRIBE_CLASS(MapBlockTreeBody, (Object), (Position, QuadTreeIgnore), (), ())
};

using MapBlockTree = PointTree<MapBlockTreeBody>;
using MapBlockTreePool = PointTreePool<MapBlockTreeBody>;

// A tree of points that belongs to one block of the map. The tools store it, the client
// would read it.
class MapBlockQuadTree : public engine::Record {
 public:
  void CreateTree(engine::Vec2 origin, engine::Vec2 size, int BodiesPerNode, int MaxSplits);
  void AddBody(engine::Vec2 position);
  // The root, made of the stored nodes or with CreateTree. None without either.
  Ref<MapBlockTree> Deserialize();
  std::vector<Ref<MapBlockTree>> GetAllTreeNodes() const;  // all nodes, as they are stored

  int MapNum = 0;
  BOOST_DESCRIBE_CLASS(MapBlockQuadTree, (engine::Record), (MapNum), (), (_mapBlockNodes))

 private:
  std::vector<Ref<MapBlockTree>> _mapBlockNodes;
  Ref<MapBlockTree> root_;
};

}  // namespace client
