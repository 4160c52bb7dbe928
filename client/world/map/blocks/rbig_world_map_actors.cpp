/*
 * Turns the bodies that the view has picked into actors and settles which of them may be seen.
 * Urgent empty places aside, LoadMapActor puts a body in this map's own queue or the tree
 * manager's, and both end in DelayLoadMapActor. Once a body has its actor, fog, occupied tiles and
 * the switch for blocking actors act on it. The sets of bodies in view, in fog, blocking and by
 * tile are shared with the view code, so a body has to go through LeaveView to be out of all of
 * them.
 */
#include "client/core/logger.h"
#include "client/core/threads/loom.h"
#include "client/render/shadows/shadow_mananger.h"
#include "client/world/fog/bigworld_fog_manager.h"
#include "client/world/map/blocks/map_manager.h"
#include "client/world/map/data/map_config_manager.h"
#include "client/world/map/trees/map_tree_actor.h"
#include "engine/base/log.h"
#include "engine/scene/scene.h"

namespace client {

bool RBigWorldMap::IsBlocking(const Ref<MapSTreeBody>& body) const {
  LUA_METHOD(IsBlocking, body);
  // A body with bounds blocks whatever its kind says, even when that kind is unknown.
  if (body->AData.IsUseBounds) return true;
  Ref<MapActorInfo> kind = KindOf(body->AData);
  return kind && kind->IsBlockActor;
}

bool RBigWorldMap::IsInFog(const Ref<MapSTreeBody>& body) const {
  LUA_METHOD(IsInFog, body);
  return BigworldFogManager::Instance()->CheckOccFogAtWorldPos(body->Position);
}

bool RBigWorldMap::LoadMapActor(Ref<MapSTreeBody> body) {
  LUA_METHOD(LoadMapActor, body);
  if (IsHighProrityEmptyMapActor(body)) {
    LoadEmptyMapActorDirectly(body);
    return true;
  }
  if (!body->AData.IsUseBounds) return RMap::LoadMapActor(body);
  // Keyed by hash, so a body asked for twice waits once, and DeleteMapActor can take it out by the
  // same hash.
  spwanTreeBodyList_[body->GUIDHash] = body;
  CheckSpawnMapActor();
  return true;
}

void RBigWorldMap::CheckSpawnMapActor() {
  LUA_METHOD(CheckSpawnMapActor);
  // The empty test comes first: otherwise the flag would be set with no turn queued, and later
  // bodies would wait for good.
  if (spwanTreeBodyList_.empty() || std::exchange(isSpawnQueued_, true)) return;
  Loom::QueueOnMainThread({this, &RBigWorldMap::ProcessSpawnMapActor});
}

void RBigWorldMap::ProcessSpawnMapActor() {
  LUA_METHOD(ProcessSpawnMapActor);
  // Cleared before the work, so that the call at the end can queue the next turn. With a quota of
  // 2, five bodies take three turns: 2, 2 and 1.
  isSpawnQueued_ = false;
  if (!IsEnable() || spwanTreeBodyList_.empty()) return;
  int left = GameDefine::SpwanCountOneFrame;
  for (const auto& [hash, body] : spwanTreeBodyList_) {
    spwanTreeBodyList_.erase(hash);
    engine::guarded("RBigWorldMap", [&] { DelayLoadMapActor(body); });
    if (--left == 0) break;
  }
  ShadowMananger::Instance()->ForceUpdateShadowProxy(true);
  CheckSpawnMapActor();
}

bool RBigWorldMap::DelayLoadMapActor(Ref<MapSTreeBody> body) {
  LUA_METHOD(DelayLoadMapActor, body);
  if (!IsEnable() || body->isUnUse) return false;
  // The base returns true for empty places, which need no actor.
  if (RMap::DelayLoadMapActor(body)) return true;
  const ActorData& data = body->AData;
  Ref<MapActorInfo> kind = KindOf(body->AData);
  if (!kind) {
    Logger::LogError("Map" + std::to_string(ID()) +
                     "can't find actor:" + std::to_string(data.MapActorIdx) + " from MapActor");
    return false;
  }
  if (MapManager::Instance()->IsTileOccupied(body->TileId)) {
    GiveWay(body);
    return false;
  }
  if (body->MTActor) return false;

  bool isNew = SpwanActor(body, kind);
  // isNew is also false when a used actor was taken, so only MTActor tells whether there is one.
  Ref<MapTreeActor> actor = body->MTActor;
  if (!actor) return false;
  // Noted even when no fog covers it now, since OnFogStateChange looks only at these bodies.
  if (kind->IsFogHide) foggableBodies_[body->GUIDHash] = body;
  actor->IsFogHide = kind->IsFogHide && IsInFog(body);
  actor->AdjustCurLod();
  CheckBlockActorVisible(body);
  CheckInBlockDic(body);
  return isNew;
}

// Only hides. Actors that arrive while blocks are switched off are caught here;
// SetBlockActorVisible handles those that exist at the switch.
void RBigWorldMap::CheckBlockActorVisible(const Ref<MapSTreeBody>& body) {
  LUA_METHOD(CheckBlockActorVisible, body);
  if (MapManager::Instance()->IsMapBlockVisible()) return;
  if (body->MTActor && IsBlocking(body)) body->MTActor->SetVisible(false);
}

void RBigWorldMap::CheckInBlockDic(const Ref<MapSTreeBody>& body) {
  LUA_METHOD(CheckInBlockDic, body);
  // ShowBody may come here before the actor exists, and DelayLoadMapActor comes again once it
  // does, so the actor stands out in either case.
  if (body->AData.IsEmpty || !lastViewBodies_.contains(body->GUIDHash)) return;
  Ref<MapActorInfo> kind = KindOf(body->AData);
  if (!kind || !kind->IsBlockActor) return;
  blockActorBodies_[body->GUIDHash] = body;
  if (isShowBlockMesh_ && body->MTActor) StandOut(body->MTActor);
}

void RBigWorldMap::SetBlockActorVisible(bool isVisible) {
  LUA_METHOD(SetBlockActorVisible, isVisible);
  for (const auto& [hash, body] : lastViewBodies_) {
    if (body->MTActor && IsBlocking(body)) body->MTActor->SetVisible(isVisible);
  }
}

void RBigWorldMap::SetRectVisible(engine::Rect viewRect, bool isVisible) {
  LUA_METHOD(SetRectVisible, viewRect, isVisible);
  if (!mapQuadTree_) return;
  std::vector<int> indexes;
  // The tree uses the map's own coordinates: with the origin at (100, 200), a rect at (130, 250)
  // becomes (30, 50), its size unchanged.
  engine::Rect rect = ConvertToMapTileLocal(mapQuadTree_->MapNum, viewRect);
  for (uint32_t hash : MapQuadTree::Guids(mapQuadTree_->GetBodiesAndGuids(rect, indexes, false))) {
    const Ref<MapSTreeBody>* body = lastViewBodies_.find(hash);
    if (!body || !(*body)->MTActor || !IsBlocking(*body)) continue;
    (*body)->MTActor->SetVisible(isVisible);
  }
}

void RBigWorldMap::CheckDismissMapActors(int dimissTileId, bool hide) {
  LUA_METHOD(CheckDismissMapActors, dimissTileId, hide);
  if (!hide) {
    if (mapQuadTree_) mapQuadTree_->ClearQuadTreeIgnore(dimissTileId);
    // Without this, a map that has loaded everything would only announce empty places and not
    // bring the scenery back.
    isAllMapActorLoaded_ = false;
    return UpdateViewMap(none);  // scenery on this tile is in view again
  }
  auto tile = bodiesByTile_.find(dimissTileId);
  if (tile == bodiesByTile_.end()) return;
  bool isDismissed = false;
  // Walks a copy, because GiveWay takes the body out of this list and erases the tile's entry with
  // its last body.
  for (const Ref<MapSTreeBody>& body : std::vector(tile->second)) {
    if (body->AData.IsEmpty) continue;
    GiveWay(body);
    isDismissed = true;
  }
  if (isDismissed) ShadowMananger::Instance()->ForceUpdateShadowProxy(true);
}

// Keeps scenery out of view as long as its tile is held.
void RBigWorldMap::GiveWay(const Ref<MapSTreeBody>& body) {
  LUA_METHOD(GiveWay, body);
  // The mark goes on before the body leaves, so that the next query of the tree doesn't bring it
  // straight back.
  body->QuadTreeIgnore(true);
  LeaveView(body);
  DropLeaving();
}

void RBigWorldMap::OnFogStateChange(engine::Rect lastRect, bool isCover) {
  LUA_METHOD(OnFogStateChange, lastRect, isCover);
  for (const auto& [hash, body] : foggableBodies_) {
    if (!body->MTActor || !lastRect.contains(body->Position)) continue;
    bool isFogged = IsInFog(body);
    // Stores the new state and compares it with the old one in one step; a body whose fog is
    // unchanged needs no further work.
    if (std::exchange(body->MTActor->IsFogHide, isFogged) == isFogged) continue;
    body->MTActor->CheckLodVisible();
    CheckBlockActorVisible(body);
  }
}

}  // namespace client
