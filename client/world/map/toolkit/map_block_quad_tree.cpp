#include "client/world/map/toolkit/map_block_quad_tree.h"

namespace client {

bool MapBlockTreeBody::QuadTreeIgnore() const {
  LUA_GET(QuadTreeIgnore);
  return quadTreeIgnore_;
}
void MapBlockTreeBody::QuadTreeIgnore(bool ignore) {
  LUA_SET(QuadTreeIgnore, ignore);
  quadTreeIgnore_ = ignore;
}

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
  if (!_mapBlockNodes.empty()) root_ = LinkPointTree(_mapBlockNodes);
  return root_;
}

std::vector<Ref<MapBlockTree>> MapBlockQuadTree::GetAllTreeNodes() const {
  LUA_METHOD(GetAllTreeNodes);
  return _mapBlockNodes;
}

REGISTER_TYPE(MapBlockQuadTree);

}  // namespace client

template class client::PointTree<client::MapBlockTreeBody>;
