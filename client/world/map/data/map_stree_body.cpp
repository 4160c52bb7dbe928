/*
 * Recycles bodies through a first-in, first-out queue and keeps each body's ignore flag in step
 * with the marks of its block. A body parts from its actor both when it enters the queue and when
 * it leaves. Its data, position and tile stay as they were, so whoever takes a reused body must
 * set them anew.
 */
#include "client/world/map/data/map_stree_body.h"

#include <deque>

#include "client/world/map/trees/map_tree_manager.h"
#include "engine/frame/loop.h"

namespace client {
namespace {

std::deque<Ref<MapSTreeBody>>& IdleBodies() {
  static auto& bodies = engine::Loop::untilEnd<std::deque<Ref<MapSTreeBody>>>();
  return bodies;
}

void DropActor(MapSTreeBody& body) {
  Ref<MapTreeActor> actor = std::exchange(body.MTActor, none);
  Ref<MapTreeManager> trees = MapTreeManager::InstanceIfAlive();
  if (actor && trees) trees->DeleteTree(body.AData.MapActorIdx, actor);
}

}  // namespace

bool MapSTreeBody::QuadTreeIgnore() const { LUA_GET(QuadTreeIgnore, quadTreeIgnore_); }
void MapSTreeBody::QuadTreeIgnore(bool ignore) {
  LUA_SET(QuadTreeIgnore, ignore);
  quadTreeIgnore_ = ignore;
  if (!ignored_) return;
  // The difference is computed as an int: a first mark adds 1 - 0 = 1, a repeated one 1 - 1 = 0,
  // and unmarking 0 - 1 = -1, so repeated calls don't skew the count.
  uint8_t before = std::exchange(ignored_->marks[place_], ignore);
  ignored_->count += ignore - before;
}

void MapSTreeBodyPool::Init() {
  LUA_STATIC(MapSTreeBodyPool, Init);
  IdleBodies().clear();
}

Ref<MapSTreeBody> MapSTreeBodyPool::GetMapSTreeBody() {
  LUA_STATIC(MapSTreeBodyPool, GetMapSTreeBody);
  if (IdleBodies().empty()) return New<MapSTreeBody>();
  Ref<MapSTreeBody> body = IdleBodies().front();
  IdleBodies().pop_front();
  body->isUnUse = false;
  DropActor(*body);
  return body;
}

void MapSTreeBodyPool::PoolQuadTreeBody(const Ref<MapSTreeBody>& body) {
  LUA_STATIC(MapSTreeBodyPool, PoolQuadTreeBody, body);
  if (!body) return;
  DropActor(*body);
  body->SpawnQueueCallBack = none;
  body->isUnUse = true;
  IdleBodies().push_back(body);
}

REGISTER_TYPE(MapSTreeBody);

}  // namespace client
