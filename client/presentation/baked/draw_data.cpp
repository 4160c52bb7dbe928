/*
 * Keeps the copies of a group in parallel lists sorted by key, so that one binary search finds the
 * place of a copy in all of them. Adding and removing shift the three lists alike, and an unknown
 * key is passed over when removing.
 */
#include "client/presentation/baked/draw_data.h"

#include <algorithm>

namespace client {

LUA_EXPOSE(engine::PropertyBlock);

void DrawData::Add(int key, const Ref<engine::PropertyBlock>& block,
                   const Ref<engine::Transform>& transform) {
  LUA_METHOD(Add, key, block, transform);
  auto found = std::ranges::lower_bound(Keys, key);
  if (found != Keys.end() && *found == key) return;
  // Turned into an index before the insert, which may invalidate the iterator. With keys 3 and 9,
  // key 5 gets place 1 in each list.
  auto place = found - Keys.begin();
  Keys.insert(found, key);
  RenderMPBlock.insert(RenderMPBlock.begin() + place, block);
  TranDic.insert(TranDic.begin() + place, transform);
}

void DrawData::Remove(int key) {
  LUA_METHOD(Remove, key);
  auto found = std::ranges::lower_bound(Keys, key);
  if (found == Keys.end() || *found != key) return;
  auto place = found - Keys.begin();
  Keys.erase(found);
  RenderMPBlock.erase(RenderMPBlock.begin() + place);
  TranDic.erase(TranDic.begin() + place);
}

void DrawData::SetNumber(const Ref<engine::PropertyBlock>& block, const std::string& name,
                         float value) {
  LUA_EXTENSION(DrawData, SetNumber, block, name, value);
  block->set(name, value);
}

}  // namespace client
