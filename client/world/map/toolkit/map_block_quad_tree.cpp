/*
 * Builds a tree of points in memory or links it from stored nodes. Either way it ends up in root_,
 * which AddBody needs.
 */
#include "client/world/map/toolkit/map_block_quad_tree.h"

namespace client {

void MapBlockQuadTree::CreateTree(engine::Vec2 origin, engine::Vec2 size, int BodiesPerNode,
                                  int MaxSplits) {
  LUA_METHOD(CreateTree, origin, size, BodiesPerNode, MaxSplits);
  if (root_) root_->Clear();
  root_ =
      New<MapBlockTree>(engine::Rect{origin.x, origin.y, size.x, size.y}, BodiesPerNode, MaxSplits);
}

void MapBlockQuadTree::AddBody(engine::Vec2 position) {
  LUA_METHOD(AddBody, position);
  auto body = New<MapBlockTreeBody>();
  body->Position = position;
  root_->AddBody(body);
}

Ref<MapBlockTree> MapBlockQuadTree::Deserialize() {
  LUA_METHOD(Deserialize);
  // Stored nodes win over a root made with CreateTree. The list is kept, so each further call
  // links the nodes again.
  if (!_mapBlockNodes.empty()) root_ = LinkPointTree(_mapBlockNodes);
  return root_;
}

std::vector<Ref<MapBlockTree>> MapBlockQuadTree::GetAllTreeNodes() const {
  LUA_METHOD(GetAllTreeNodes);
  return _mapBlockNodes;
}

LUA_EXPOSE(MapBlockTreeBody);
REGISTER_TYPE(MapBlockQuadTree);

}  // namespace client

// The tree's templates are instantiated for this body type here, outside the namespace and
// therefore with full names.
template class client::QuadNode<client::PointTree<client::MapBlockTreeBody>,
                                client::Ref<client::MapBlockTreeBody>>;
template class client::PointTree<client::MapBlockTreeBody>;
