#include "client/core/threads/loom.h"
#include "client/render/shadows/shadow_mananger.h"
#include "client/scene/camera_manager.h"
#include "client/world/map/trees/map_tree_manager.h"
#include "engine/base/log.h"
#include "engine/frame/time.h"

namespace client {
namespace {

constexpr int atOnceInView = 5, atOnceElsewhere = 2;
constexpr float sortInterval = 0.6f;  // seconds

// Of a wood at the edge of the picture half is in view, wherever its middle is.
bool IsOutOfView(const MapSTreeBody& body) {
  constexpr float reach = 20;
  return !CameraManager::Instance()->IsRectInViewRect(
      {body.Position.x - reach, body.Position.y - reach, 2 * reach, 2 * reach});
}

}  // namespace

void MapTreeManager::EnqueueSpawnMapActorList(const Ref<MapSTreeBody>& mapSTreeBody,
                                              const Delegate<bool(Ref<MapSTreeBody>)>& callBack) {
  LUA_METHOD(EnqueueSpawnMapActorList, mapSTreeBody, callBack);
  bool isOutOfView = IsOutOfView(*mapSTreeBody);  // first: rules that answer may leave the world
  if (isDestroyed_) return;
  mapSTreeBody->SpawnQueueCallBack = callBack;
  auto [turn, isNew] = turns_.try_emplace(mapSTreeBody.get());
  if (isNew) {
    turn->second = {isOutOfView, nextTurn_++};
    waiting_[turn->second] = mapSTreeBody;
  }
  CheckSpawnMapActor();
}

void MapTreeManager::DequeueSpawnMapActorList(const Ref<MapSTreeBody>& mapSTreeBody) {
  LUA_METHOD(DequeueSpawnMapActorList, mapSTreeBody);
  mapSTreeBody->SpawnQueueCallBack = none;
  auto turn = turns_.find(mapSTreeBody.get());
  if (turn == turns_.end()) return;
  waiting_.erase(turn->second);
  turns_.erase(turn);
}

void MapTreeManager::CheckSpawnMapActor() {
  LUA_METHOD(CheckSpawnMapActor);
  if (waiting_.empty() || std::exchange(isSpawnQueued_, true)) return;
  Loom::QueueOnMainThread({this, &MapTreeManager::ProcessSpawnMapActor});
}

void MapTreeManager::ProcessSpawnMapActor() {
  LUA_METHOD(ProcessSpawnMapActor);
  isSpawnQueued_ = false;
  if (waiting_.empty()) return;
  bool isOutOfView = waiting_.begin()->first.isOutOfView;
  for (int left = isOutOfView ? atOnceElsewhere : atOnceInView; left > 0; --left) {
    auto first = waiting_.begin();
    if (first == waiting_.end() || first->first.isOutOfView != isOutOfView) break;
    Ref<MapSTreeBody> body = first->second;
    auto spawn = std::exchange(body->SpawnQueueCallBack, none);
    DequeueSpawnMapActorList(body);
    engine::guarded("MapTreeManager", [&] { spawn(body); });
  }
  ShadowMananger::Instance()->ForceUpdateShadowProxy(true);
  CheckSpawnMapActor();
}

// The camera has moved on meanwhile.
void MapTreeManager::CheckSpawnMapActorQueue() {
  LUA_METHOD(CheckSpawnMapActorQueue);
  sinceSorting_ += engine::Time::delta();
  if (sinceSorting_ < sortInterval) return;
  sinceSorting_ = 0;
  for (const auto& [before, body] : std::map(waiting_)) {
    bool isOutOfView = IsOutOfView(*body);
    auto waiting = waiting_.extract(before);
    if (!waiting) continue;  // rules that answered have taken it
    waiting.key().isOutOfView = turns_[body.get()].isOutOfView = isOutOfView;
    waiting_.insert(std::move(waiting));
  }
}

}  // namespace client
