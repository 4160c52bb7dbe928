/*
 * Gives a quad tree the place of a map block, seen from above.
 */
#include "client/world/map/toolkit/map_body.h"

namespace client {

engine::Vec2 MapBody::Position() const {
  LUA_GET(Position);
  if (LogicMap) {
    engine::Vec3 center = LogicMap->GetCurPosition();
    // The tree is flat, so height is dropped and z becomes y. The copy is as old as the last call
    // made while LogicMap was set.
    position_ = {center.x, center.z};
  }
  return position_;
}

bool MapBody::QuadTreeIgnore() const { LUA_GET(QuadTreeIgnore, false); }

}  // namespace client

template class client::QuadNode<client::PointTree<client::IQuadTreeBody>,
                                client::Ref<client::IQuadTreeBody>>;
template class client::PointTree<client::IQuadTreeBody>;
