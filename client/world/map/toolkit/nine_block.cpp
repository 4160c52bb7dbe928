/*
 * Keeps a three by three field of blocks around the view. InitRect lays them out; afterwards
 * CheckUpdateRect looks for the block that holds the view's centre and, if it isn't the middle
 * one, has Shift move the field one step that way. The block objects keep their roles, while
 * places and actors pass from one to the next. All nine blocks must be set before any of this is
 * called.
 */
#include "client/world/map/toolkit/nine_block.h"

#include <algorithm>
#include <array>

namespace client {

using engine::Vec2;
using engine::Vec2i;

namespace {

// The pointer to member lets one constant table serve every NineBlock.
struct Role {
  NineBlock::BlockType type;
  Ref<Block> NineBlock::*block;
  Vec2i place;  // place of the block, from the middle one
};

// The nine blocks, in the order in which everything happens to them.
constexpr std::array<Role, 9> roles{{
    {NineBlock::BlockType::Center, &NineBlock::Center, {0, 0}},
    {NineBlock::BlockType::Left, &NineBlock::Left, {-1, 0}},
    {NineBlock::BlockType::Right, &NineBlock::Right, {1, 0}},
    {NineBlock::BlockType::Top, &NineBlock::Top, {0, 1}},
    {NineBlock::BlockType::LeftTop, &NineBlock::LeftTop, {-1, 1}},
    {NineBlock::BlockType::RightTop, &NineBlock::RightTop, {1, 1}},
    {NineBlock::BlockType::LeftBottom, &NineBlock::LeftBottom, {-1, -1}},
    {NineBlock::BlockType::RightBottom, &NineBlock::RightBottom, {1, -1}},
    {NineBlock::BlockType::Bottom, &NineBlock::Bottom, {0, -1}},
}};

// The null answer for a place outside the field is how Shift recognises blocks with none ahead.
const Role* RoleAt(Vec2i place) {
  auto found = std::ranges::find(roles, place, &Role::place);
  return found == roles.end() ? nullptr : &*found;
}

}  // namespace

std::vector<Ref<Block>> NineBlock::All() const {
  LUA_METHOD(All);
  std::vector<Ref<Block>> blocks;
  for (const Role& role : roles) blocks.push_back(this->*role.block);
  return blocks;
}

void NineBlock::InitRect(ViewPort curViewPort) {
  LUA_METHOD(InitRect, curViewPort);
  // Size comes before centre, because ChangeSize keeps the corner and ChangeCenter reckons with
  // the size.
  for (const Role& role : roles) {
    (this->*role.block)->ChangeSize(curViewPort.Size);
    (this->*role.block)
        ->ChangeCenter(GetBlockCenter(role.type, curViewPort.Center, curViewPort.Size));
  }
}

void NineBlock::CheckUpdateRect(ViewPort curViewPort) {
  LUA_METHOD(CheckUpdateRect, curViewPort);
  for (const Ref<Block>& block : All()) block->ChangeSize(curViewPort.Size);
  for (const Role& role : roles) {
    // A centre that lies in none of the nine blocks, as after a long jump, moves nothing.
    if (!(this->*role.block)->Contains(curViewPort.Center)) continue;
    if (role.type != BlockType::Center) Shift(role.type, curViewPort.Size);
    // One step per call: after Shift the rectangles have changed, and going on would test them
    // against the same centre again.
    return;
  }
}

// The direction has to be one of the nine types, since its place is read unchecked.
void NineBlock::Shift(BlockType to, Vec2 size) {
  LUA_METHOD(Shift, to, size);
  Vec2i step = std::ranges::find(roles, to, &Role::type)->place;
  // Each block takes over from the one ahead, which must still have its own: the hindmost
  // comes first.
  auto order = roles;
  // The key tells how far ahead a block lies. For a step to the Right the left column has -1, the
  // middle 0 and the right 1, so Left takes from Center before Center takes from Right. Blocks
  // with equal keys never take from each other.
  std::ranges::stable_sort(
      order, {}, [&](const Role& role) { return role.place.x * step.x + role.place.y * step.y; });
  for (const Role& role : order) {
    if (const Role* ahead = RoleAt(role.place + step)) {
      (this->*role.block)->ChangeCenter(this->*ahead->block);
    }
  }
  // These blocks have none ahead to take from, so their place is reckoned from Center, which the
  // loop above has already moved.
  for (const Role& role : order) {
    if (RoleAt(role.place + step)) continue;
    (this->*role.block)->ChangeCenter(GetBlockCenter(role.type, Center->BlockReck.center(), size));
  }
  _changeType = to;
}

Vec2 NineBlock::GetBlockCenter(BlockType blockType, Vec2 center, Vec2 size) const {
  LUA_METHOD(GetBlockCenter, blockType, center, size);
  auto role = std::ranges::find(roles, blockType, &Role::type);
  if (role == roles.end()) return {};
  // Around (100, 100) with size (20, 10), LeftTop at place (-1, 1) has its centre at (80, 110).
  return center + engine::scaled(
                      size, {static_cast<float>(role->place.x), static_cast<float>(role->place.y)});
}

std::vector<Ref<Block>> NineBlock::GetOverLapBlock(engine::Rect rect,
                                                   std::vector<Ref<Block>>& otherBlocks) const {
  LUA_METHOD(GetOverLapBlock, rect, otherBlocks);
  // Blocks that don't overlap are added to otherBlocks, which keeps what it already held.
  std::vector<Ref<Block>> overlapping;
  for (const Ref<Block>& block : All()) {
    (block->BlockReck.overlaps(rect) ? overlapping : otherBlocks).push_back(block);
  }
  return overlapping;
}

void NineBlock::SetNineBlockHeight(float height) {
  LUA_METHOD(SetNineBlockHeight, height);
  for (const Ref<Block>& block : All()) block->Height = height;
}

void NineBlock::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  for (const Ref<Block>& block : All()) block->Tick(deltaTime);
}

void NineBlock::Destroy() {
  LUA_METHOD(Destroy);
  for (const Ref<Block>& block : All()) block->Destroy();
}

}  // namespace client
