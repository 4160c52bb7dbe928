/*
 * Answers which trigger points lie around a place. The tree comes from CreateTree and AddBody or,
 * with Deserialize, from stored nodes; until one of them has set root_, GetBodies finds nothing.
 */
#include "client/world/map/toolkit/map_trigger_quad_tree.h"

namespace client {

Ref<MapTTree> MapTriggerQuadTree::CreateTree(engine::Vec2 origin, engine::Vec2 size,
                                             int BodiesPerNode, int MaxSplits) {
  LUA_METHOD(CreateTree, origin, size, BodiesPerNode, MaxSplits);
  // Whoever still holds the old root, which this method hands out, sees it emptied.
  if (root_) root_->Clear();
  root_ = New<MapTTree>(engine::Rect{origin.x, origin.y, size.x, size.y}, BodiesPerNode, MaxSplits);
  return root_;
}

void MapTriggerQuadTree::AddBody(engine::Vec2 position) {
  LUA_METHOD(AddBody, position);
  auto body = New<MapTriggerBody>();
  body->Position = position;
  // Needs a root, so CreateTree or Deserialize has to come first.
  root_->AddBody(body);
}

Ref<MapTTree> MapTriggerQuadTree::Deserialize() {
  LUA_METHOD(Deserialize);
  // The stored list moves into the tree. A second call finds it empty and answers the same root,
  // and GetAllTreeNodes has nothing more to give.
  if (!_mapTriggerNodes.empty()) root_ = LinkPointTree(std::exchange(_mapTriggerNodes, {}));
  return root_;
}

std::vector<Ref<MapTriggerBody>> MapTriggerQuadTree::GetBodies(engine::Vec2 point,
                                                               float radius) const {
  LUA_METHOD(GetBodies, point, radius);
  return root_ ? root_->GetBodies(point, radius) : std::vector<Ref<MapTriggerBody>>();
}

bool MapTriggerQuadTree::IsAvaiable() const {
  LUA_METHOD(IsAvaiable);
  // Stored nodes alone don't count: the answer stays false until Deserialize has linked them.
  return static_cast<bool>(root_);
}

std::vector<Ref<MapTTree>> MapTriggerQuadTree::GetAllTreeNodes() const {
  LUA_METHOD(GetAllTreeNodes);
  return _mapTriggerNodes;
}

void MapTriggerQuadTree::Clear() {
  LUA_METHOD(Clear);
  // Only the reference is dropped; unlike in CreateTree, the tree itself is not emptied.
  root_ = none;
  _mapTriggerNodes.clear();
}

LUA_EXPOSE(MapTriggerBody);
REGISTER_TYPE(MapTriggerQuadTree);

}  // namespace client

template class client::QuadNode<client::PointTree<client::MapTriggerBody>,
                                client::Ref<client::MapTriggerBody>>;
template class client::PointTree<client::MapTriggerBody>;
