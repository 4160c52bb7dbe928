#include "client/core/threads/loom.h"
#include "client/render/shadows/shadow_mananger.h"
#include "client/scene/camera_manager.h"
#include "client/world/map/trees/map_tree_manager.h"
#include "engine/base/log.h"
#include "engine/frame/time.h"

namespace client {
namespace {

constexpr size_t atOnceInView = 5, atOnceElsewhere = 2;
constexpr float sortInterval = 0.6f;  // seconds until waiting bodies are sorted again
// For so many seconds after a jump of the camera, or where other heights have other trees,
// what is in view comes at once: nobody notices a longer frame there, but everybody trees that
// come one by one.
constexpr float blocksCome = 0.3f;

// Whether a body is out of view, with room around it: of a wood at the edge of the picture half is
// in view, wherever its middle is.
bool IsOutOfView(const MapSTreeBody& body) {
  constexpr float reach = 20;
  return !CameraManager::Instance()->IsRectInViewRect(
      {body.Position.x - reach, body.Position.y - reach, 2 * reach, 2 * reach});
}

}  // namespace

void MapTreeManager::NoticeJump() {
  LUA_METHOD(NoticeJump);
  constexpr float glide = 1.5f;  // growth of the view in one frame that isn't a jump yet
  const engine::Rect view = CameraManager::Instance()->GetCurViewPort().RectInfo();
  const int band = LodManager::Instance()->GetCurLodID();
  bool isOtherBand = std::exchange(band_, band) != band;
  if (isOtherBand || !view.overlaps(view_) || view.width > view_.width * glide) {
    arrived_ = engine::Time::now();
    sinceSorting_ = sortInterval;  // what waits may be in view now
  }
  view_ = view;
}

void MapTreeManager::EnqueueSpawnMapActorList(const Ref<MapSTreeBody>& mapSTreeBody,
                                              const Delegate<bool(Ref<MapSTreeBody>)>& callBack) {
  LUA_METHOD(EnqueueSpawnMapActorList, mapSTreeBody, callBack);
  // The view is asked about first, since rules that answer may leave the world.
  bool isOutOfView = IsOutOfView(*mapSTreeBody);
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
  const bool isOutOfView = waiting_.begin()->first.isOutOfView;
  size_t left = isOutOfView ? atOnceElsewhere : atOnceInView;
  NoticeJump();
  if (!isOutOfView && engine::Time::now() - arrived_ < blocksCome) left = waiting_.size();
  for (; left > 0; --left) {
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

// Sorts the waiting bodies again, as the camera has moved on.
void MapTreeManager::CheckSpawnMapActorQueue() {
  LUA_METHOD(CheckSpawnMapActorQueue);
  NoticeJump();
  sinceSorting_ += engine::Time::delta();
  if (sinceSorting_ < sortInterval) return;
  sinceSorting_ = 0;
  for (const auto& [before, body] : std::map(waiting_)) {
    bool isOutOfView = IsOutOfView(*body);
    auto waiting = waiting_.extract(before);
    if (!waiting) continue;  // rules that answered have taken the body
    waiting.key().isOutOfView = turns_[body.get()].isOutOfView = isOutOfView;
    waiting_.insert(std::move(waiting));
  }
  if (arrived_ == engine::Time::now()) ProcessSpawnMapActor();
}

}  // namespace client
