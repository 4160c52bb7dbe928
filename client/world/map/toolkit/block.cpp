/*
 * Keeps a rectangle of ground and its actors together while it is moved, resized or handed the
 * content of another block.
 */
#include "client/world/map/toolkit/block.h"

namespace client {

using engine::Vec2;

Block::Block(const std::string& tag) : Tag(tag) { LUA_CONSTRUCTOR(Block, tag); }

bool Block::Contains(Vec2 point) const {
  LUA_METHOD(Contains, point);
  return BlockReck.contains(point);
}

void Block::ChangeCenter(Vec2 center) {
  LUA_METHOD(ChangeCenter, center);
  // The rectangle is stored by its corner: centre (10, 10) and size (4, 4) put it at (8, 8).
  Vec2 corner = center - BlockReck.size() / 2;
  BlockReck.x = corner.x;
  BlockReck.y = corner.y;
}

void Block::ChangeCenter(const Ref<Block>& block) {
  LUA_METHOD_N(2, ChangeCenter, block);
  ChangeCenter(block->BlockReck.center());
  // The other block is left without actors, so that the two don't both tick and destroy them.
  Actors = std::exchange(block->Actors, {});
}

void Block::ChangeSize(Vec2 size) {
  LUA_METHOD(ChangeSize, size);
  BlockReck.width = size.x;
  BlockReck.height = size.y;
}

void Block::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  // An actor's Tick may change the list, hence the index and a reference held during the call.
  for (size_t i = 0; i < Actors.size(); ++i) Ref(Actors[i])->Tick(deltaTime);
}

void Block::Destroy() {
  LUA_METHOD(Destroy);
  for (const Ref<Actor>& actor : std::exchange(Actors, {})) actor->Destroy();
}

}  // namespace client
