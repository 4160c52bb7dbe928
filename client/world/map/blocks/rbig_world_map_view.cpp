#include <cmath>

#include "client/core/game_utility/game_utility.h"
#include "client/core/logger.h"
#include "client/core/lua_event_key.h"
#include "client/core/threads/loom.h"
#include "client/render/shadows/shadow_mananger.h"
#include "client/scene/camera_manager.h"
#include "client/scene/lod/lod_manager.h"
#include "client/world/map/blocks/map_manager.h"
#include "client/world/map/data/map_config_manager.h"
#include "client/world/map/pages/map_vt_terrain_manager.h"
#include "client/world/map/trees/map_tree_actor.h"
#include "engine/base/log.h"

namespace client {

using engine::Rect;
using engine::Vec2;

namespace {

// The rules hear of an empty place when the view reaches it or leaves it.
void Announce(GameDefine::EmptyActorData& place, bool isShown) {
  if (std::exchange(place.IsShow, isShown) == isShown) return;
  GameDefine::EmptyActorData copy = place;  // the list may change meanwhile
  MapManager::Instance()->AppendEmptyEvent(
      isShown ? LuaEventKey::EmptyActorSpwans : LuaEventKey::EmptyActorDeletes, copy.UserData,
      copy.Position);
}

// Widens a view along one axis, by half of it, towards a block that begins or ends close by.
void Widen(float& center, float& size, float blockMin, float blockMax) {
  float half = size / 2;
  bool isAbove = std::abs(blockMin - (center + half)) < half;
  bool isBelow = std::abs(blockMax - (center - half)) < half;
  if (!isAbove && !isBelow) return;
  center += isAbove ? half / 2 : -half / 2;
  size += half;
}

}  // namespace

ViewPort RBigWorldMap::GetAdjustViewPort() const {
  LUA_METHOD(GetAdjustViewPort);
  ViewPort view = CameraManager::Instance()->GetPreviewPort();
  if (view.IsOverlaps(mapRect_)) return view;
  Widen(view.Center.x, view.Size.x, mapRect_.x, mapRect_.right());
  Widen(view.Center.y, view.Size.y, mapRect_.y, mapRect_.top());
  return view;
}

void RBigWorldMap::UpdateViewMap(const Ref<IMessage>& message) {
  LUA_METHOD(UpdateViewMap, message);
  if (!CheckValidate() || std::exchange(isDelayUpdateView_, true)) return;
  Loom::QueueOnMainThread({this, &RBigWorldMap::ProcessView}, GetPriorityDelay());
}

void RBigWorldMap::ProcessView() {
  LUA_METHOD(ProcessView);
  isDelayUpdateView_ = false;
  if (CheckValidate()) CheckLoadPreivew();
}

void RBigWorldMap::OnLodChange(const Ref<IMessage>& message) {
  LUA_METHOD(OnLodChange, message);
  lastProcessLodId_ = refCast<LodIdChange>(message)->lodId;
  isLodChangeSeen_ =
      CameraManager::Instance()->IsRectInViewRect(mapRect_) || !lastViewBodies_.empty();
  if (isLodChangeSeen_ || std::exchange(isDelayCheckLodChange_, true)) return;
  Loom::QueueOnMainThread({this, &RBigWorldMap::ProcessLod}, GetPriorityDelay());
}

// Blocks in view change in this picture: else trees that only a low camera shows would first turn
// into the woods that a high one sees.
void RBigWorldMap::ProcessSeenLod() {
  LUA_METHOD(ProcessSeenLod);
  if (std::exchange(isLodChangeSeen_, false)) ProcessLod();
}

void RBigWorldMap::ProcessLod() {
  LUA_METHOD(ProcessLod);
  isDelayCheckLodChange_ = false;
  if (!IsEnable()) return;
  // A view that has changed along with the height may have chosen the tree already.
  if (lastStayLodId_ != lastProcessLodId_) ChooseTree(lastProcessLodId_);
  if (CheckValidate()) CheckLoadPreivew();
}

void RBigWorldMap::ChooseTree(int lodId) {
  LUA_METHOD(ChooseTree, lodId);
  lastStayLodId_ = lodId;
  isAllMapActorLoaded_ = false;
  if (!mapConfigData_ || !mapConfigData_->QuadTree) return;
  mapQuadTree_ = mapConfigData_->QuadTree;
  mapQuadTree_->Deserialize(lodId);
}

bool RBigWorldMap::CheckValidate() {
  LUA_METHOD(CheckValidate);
  lastUpdateViewPort_ = GetAdjustViewPort();
  if (!IsEnable() || !IsResReady()) return false;
  if (!lastUpdateViewPort_.IsOverlaps(mapRect_)) {
    LeaveView();
    return false;
  }
  std::optional<LodData> band = LodManager::Instance()->GetCurLod();
  if (band && (band->Id != lastStayLodId_ || !mapQuadTree_)) ChooseTree(band->Id);
  if (mapQuadTree_ && !mapQuadTree_->IsMapTreeRootNull()) return true;
  Logger::LogWarning("Map" + std::to_string(ID()) + ", lodId:" + std::to_string(lastStayLodId_) +
                     " mapQuadTree is null");
  return false;
}

void RBigWorldMap::CheckLoadPreivew() {
  LUA_METHOD(CheckLoadPreivew);
  if (lastStayLodId_ < MapConfigManager::Instance()->MaxLodIdAllLoad) {
    isAllMapActorLoaded_ = false;
    return UpdateViewActors(lastUpdateViewPort_, true);
  }
  engine::Vec3 center = LogicActor()->GetCurPosition();
  ViewPort whole{{center.x, center.z}, MapConfigManager::Instance()->MapSize};
  if (std::exchange(isAllMapActorLoaded_, true))
    return AnnouncePlaces(whole);  // there may be new empty places
  UpdateViewActors(whole, false);
}

// Tells which of the empty places that the rules have added are in view.
void RBigWorldMap::AnnouncePlaces(const ViewPort& view) {
  LUA_METHOD(AnnouncePlaces, view);
  Ref<EmptyActors> places = ManualEmptyActor;
  if (!places) return;
  for (auto& place : *places) Announce(place, view.Contain(place.Position));
}

// Whoever hears of what comes and goes may call back into the map. So the sets are right
// before anybody is called, and what is still to be shown is looked up again. If one fails,
// the others still show.
void RBigWorldMap::UpdateViewActors(ViewPort viewPort, bool isCheckInCameraPreview) {
  LUA_METHOD(UpdateViewActors, viewPort, isCheckInCameraPreview);
  std::vector<Ref<MapSTreeBody>> left, entered;
  if (mapQuadTree_ && viewPort.Size != Vec2()) {
    Rect view = ConvertToMapTileLocal(mapQuadTree_->MapNum, viewPort.RectInfo());
    std::vector<int> indexes;
    const MapQuadTree::Guids& seen =
        mapQuadTree_->GetBodiesAndGuids(view, indexes, isCheckInCameraPreview);
    for (const auto& [hash, body] : lastViewBodies_) {
      if (!seen.contains(hash)) left.push_back(body);
    }
    for (const Ref<MapSTreeBody>& body : left) LeaveView(body);
    for (int index : indexes) {
      Ref<MapSTreeBody> body = mapQuadTree_->GetBodyByIndex(index);
      if (EnterView(body)) entered.push_back(body);
    }
  }
  AnnouncePlaces(viewPort);
  DropLeaving();
  for (const Ref<MapSTreeBody>& body : entered) {
    engine::guarded("RBigWorldMap", [&] { ShowBody(body); });
  }
  if (!left.empty()) ShadowMananger::Instance()->ForceUpdateShadowProxy(true);
}

bool RBigWorldMap::EnterView(const Ref<MapSTreeBody>& body) {
  LUA_METHOD(EnterView, body);
  if (!body || lastViewBodies_.contains(body->GUIDHash)) return false;
  leaving_.erase(body->GUIDHash);
  lastViewBodies_[body->GUIDHash] = body;
  bodiesByTile_[body->TileId].push_back(body);
  return true;
}

void RBigWorldMap::LeaveView(const Ref<MapSTreeBody>& body) {
  LUA_METHOD(LeaveView, body);
  lastViewBodies_.erase(body->GUIDHash);
  leaving_[body->GUIDHash] = body;
  blockActorBodies_.erase(body->GUIDHash);
  foggableBodies_.erase(body->GUIDHash);
  auto tile = bodiesByTile_.find(body->TileId);
  if (tile == bodiesByTile_.end()) return;
  std::erase(tile->second, body);
  if (tile->second.empty()) bodiesByTile_.erase(tile);
}

void RBigWorldMap::LeaveView() {
  LUA_METHOD_N(2, LeaveView);
  for (const auto& [hash, body] : std::exchange(lastViewBodies_, {})) leaving_[hash] = body;
  blockActorBodies_.clear();
  foggableBodies_.clear();
  bodiesByTile_.clear();
  isAllMapActorLoaded_ = false;
  AnnouncePlaces({{}, {-1, -1}});
  DropLeaving();
}

// Drops all that has left the view. Whoever hears of one may end the view, or the whole world: then
// all the others go first.
void RBigWorldMap::DropLeaving() {
  LUA_METHOD(DropLeaving);
  for (const auto& [hash, body] : leaving_) {
    leaving_.erase(hash);
    engine::guarded("RBigWorldMap", [&] { DeleteMapActor(body); });
  }
}

void RBigWorldMap::ShowBody(const Ref<MapSTreeBody>& body) {
  LUA_METHOD(ShowBody, body);
  const Ref<MapSTreeBody>* present = lastViewBodies_.find(body->GUIDHash);
  if (!present || *present != body) return;
  if (!body->MTActor) {
    LoadMapActor(body);
  } else if (body->MTActor->MapActorId != body->AData.MapActorIdx) {
    Logger::LogError("-->UpdateViewMap should not come here: orgin:" +
                     std::to_string(body->MTActor->MapActorId) +
                     ", but now:" + std::to_string(body->AData.MapActorIdx));
  }
  CheckInBlockDic(body);
}

// Previews of a place that the camera is about to reach

void RBigWorldMap::LoadPreivewMap(ViewPort viewPort) {
  LUA_METHOD(LoadPreivewMap, viewPort);
  bool isFromAbove = MapVTTerrainManager::Instance()->IsActive();
  if (!isFromAbove && lastUpdateViewPort_.IsSurround(viewPort)) return;
  isPreviewing_ = true;
  preview_ = viewPort;
  Delegate<void(int)> handler(this, &RBigWorldMap::ProcessPreview);
  OnMapTerrainLoadedListener.remove(handler);  // an earlier preview may still wait
  RegisterTerrainLoadedHandler(handler);
  if (!isFromAbove) return;
  IsIgnoreVTTerrain = true;  // pages are too coarse for a preview
  LoadTerrain();
  SetRenderActive(true);
}

void RBigWorldMap::ProcessPreview(int mapId) {
  LUA_METHOD(ProcessPreview, mapId);
  if (!isPreviewing_ || !mapConfigData_ || !mapConfigData_->QuadTree) return;
  mapQuadTree_ = mapConfigData_->QuadTree;
  mapQuadTree_->Deserialize(0);
  std::vector<int> indexes;
  mapQuadTree_->GetBodiesAndGuids(ConvertToMapTileLocal(mapQuadTree_->MapNum, preview_.RectInfo()),
                                  indexes, false);
  std::vector<Ref<MapSTreeBody>> entered;
  for (int index : indexes) {
    Ref<MapSTreeBody> body = mapQuadTree_->GetBodyByIndex(index);
    if (EnterView(body)) entered.push_back(body);
  }
  for (const Ref<MapSTreeBody>& body : entered) {
    engine::guarded("RBigWorldMap", [&] { ShowBody(body); });
  }
  ShadowMananger::Instance()->ForceUpdateShadowProxy(true);
}

void RBigWorldMap::CancelPreviewMap() {
  LUA_METHOD(CancelPreviewMap);
  if (!std::exchange(isPreviewing_, false)) return;
  ChooseTree(lastStayLodId_);
  UpdateViewMap(none);  // what only the preview showed goes
}

Rect RBigWorldMap::ConvertToMapTileLocal(int mapNum, Rect rect) const {
  LUA_METHOD(ConvertToMapTileLocal, mapNum, rect);
  Vec2 origin = GameUtility::GetMapOrigin2D(mapNum);
  return {rect.x - origin.x, rect.y - origin.y, rect.width, rect.height};
}

}  // namespace client
