/*
 * Remembers the spawn position it is given; the actor isn't moved here.
 */
#include "client/world/map/map_anim_tree_actor.h"

namespace client {

void MapAnimTreeActor::SetSpwanPosition(engine::Vec3 pos) {
  LUA_METHOD(SetSpwanPosition, pos);
  spwanPos_ = pos;
}

}  // namespace client
