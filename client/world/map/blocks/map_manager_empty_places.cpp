/*
 * Turns the coming and going of empty places into news for the rules. AppendEmptyEvent sorts news
 * into one queue per priority, where a spawn and a delete of the same place cancel out, and
 * ProcessEmptyPriorityQueue hands over a batch from each queue. Places that the rules add
 * themselves skip the queue when they appear but use it when they go, so SetManualEmptyActor has
 * to flush a waiting delete first.
 */
#include <charconv>
#include <cmath>

#include "client/core/game_utility/game_utility.h"
#include "client/core/lua_event_manager.h"
#include "client/scene/camera_manager.h"
#include "client/world/map/blocks/map_manager.h"

namespace client {

LUA_EXPOSE(MapManager::EmptyEvtQueue);

namespace {

using Events = LiveMap<std::string, Ref<EmptyEventParam>>;

Ref<EmptyEventParam> Told(const std::string& userData, engine::Vec3 position, int count) {
  auto place = New<EmptyEventParam>();
  place->UserData = userData;
  place->Position = position;
  place->RepeatCount = count;
  return place;
}

// Moves at most quota entries and leaves the rest for a later call. An entry is stored before it
// is erased, as place may refer into the map. Erasing inside the loop relies on LiveMap allowing
// it; a std::unordered_map would leave the loop with an invalid iterator.
void Move(Events& from, int quota, Args& to) {
  for (const auto& [name, place] : from) {
    if (quota-- == 0) return;
    to.push_back(place);
    from.erase(name);
  }
}

}  // namespace

std::optional<int> MapManager::PriorityOf(const std::string& userData) {
  LUA_STATIC(MapManager, PriorityOf, userData);
  int64_t id = 0;
  const char* end = userData.data() + userData.size();
  // The whole text has to be a number: "12" passes, "12a" stops early, and an empty text or one
  // too large for 64 bits gives an error.
  auto [stop, error] = std::from_chars(userData.data(), end, id);
  if (error != std::errc() || stop != end) return std::nullopt;
  return MapConfigManager::Instance()->GetEmptyActorLoadPriority(id);
}

void MapManager::AppendEmptyEvent(int emptyEventId, const std::string& userData, engine::Vec3 pos) {
  LUA_METHOD(AppendEmptyEvent, emptyEventId, userData, pos);
  bool isSpawn = emptyEventId == LuaEventKey::EmptyActorSpwans;
  std::optional<int> priority = PriorityOf(userData);
  if (!priority || (!isSpawn && emptyEventId != LuaEventKey::EmptyActorDeletes)) return;
  Ref<EmptyEvtQueue> queue = GetEmptyEvtQueue(*priority);
  // A spawn of "7" and its delete before the next batch leave both maps empty; two spawns and one
  // delete leave one spawn with a count of 1. News is stored only when the opposite map lacks the
  // place, so here a place waits in at most one of the two.
  Ref<Events> same = queue->EmptySpwanEventDic, opposite = queue->EmptyDeleteEventDic;
  if (!isSpawn) std::swap(same, opposite);
  if (!CounteractEmtpyEvent(opposite, userData)) InnerInsertEmptyEvent(same, userData, pos);
}

Ref<MapManager::EmptyEvtQueue> MapManager::GetEmptyEvtQueue(int priority) {
  LUA_METHOD(GetEmptyEvtQueue, priority);
  Ref<EmptyEvtQueue>& queue = emptyPriorityDic_[priority];
  if (!queue) {
    queue = New<EmptyEvtQueue>();
    // Without levels all places are urgent.
    double levels = MapConfigManager::Instance()->PriorityLvCount;
    // With 4 levels, priority 0 gets a share of 1 and priority 3 gets 0.25. The share isn't
    // renewed if the number of levels changes later.
    queue->EvtSendPriority = static_cast<float>(1 - engine::divide(priority, levels));
  }
  return queue;
}

bool MapManager::CounteractEmtpyEvent(const Ref<Events>& events, const std::string& userData) {
  LUA_METHOD(CounteractEmtpyEvent, events, userData);
  Ref<EmptyEventParam>* waiting = events->find(userData);
  if (!waiting) return false;
  if (--(*waiting)->RepeatCount == 0) events->erase(userData);
  return true;
}

void MapManager::InnerInsertEmptyEvent(const Ref<Events>& events, const std::string& userData,
                                       engine::Vec3 pos) {
  LUA_METHOD(InnerInsertEmptyEvent, events, userData, pos);
  if (Ref<EmptyEventParam>* waiting = events->find(userData)) {
    // A repeat keeps the position of the first news and just raises the count.
    ++(*waiting)->RepeatCount;
  } else {
    (*events)[userData] = Told(userData, pos, 1);
  }
}

void MapManager::ProcessEmptyPriorityQueue() {
  LUA_METHOD(ProcessEmptyPriorityQueue);
  Args spawned, deleted;
  for (auto& [priority, queue] : emptyPriorityDic_) {
    constexpr int most = GameDefine::ProcessEmptyMaxEventsCountOnce;
    int quota = engine::toInt(std::floor(queue->EvtSendPriority * most));
    // A share of 0.25 and a limit of 10 would give floor(2.5) = 2 spawns. The minimum of 1 keeps a
    // queue with a tiny share from waiting forever. Deletes get the full limit whatever their
    // priority.
    Move(*queue->EmptySpwanEventDic, std::max(1, quota), spawned);
    Move(*queue->EmptyDeleteEventDic, most, deleted);
  }
  if (!spawned.empty()) TellRules(LuaEventKey::EmptyActorSpwans, spawned);
  if (!deleted.empty()) TellRules(LuaEventKey::EmptyActorDeletes, deleted);
}

// Tells at once that a place has gone, if the rules have yet to hear of it.
void MapManager::TellDeleted(const std::string& userData) {
  LUA_METHOD(TellDeleted, userData);
  std::optional<int> priority = PriorityOf(userData);
  if (!priority) return;
  Ref<Events> deleted = GetEmptyEvtQueue(*priority)->EmptyDeleteEventDic;
  const Ref<EmptyEventParam>* waiting = deleted->find(userData);
  if (!waiting) return;
  // Keeps the entry alive past the erase, since waiting points into the map.
  Ref<EmptyEventParam> place = *waiting;
  deleted->erase(userData);
  TellRules(LuaEventKey::EmptyActorDeletes, {place});
}

void MapManager::SetManualEmptyActor(const std::string& userData, engine::Vec2 pos) {
  LUA_METHOD(SetManualEmptyActor, userData, pos);
  if (!isStarted_ || MapConfigManager::Instance()->MapSize.x <= 0) {
    toldEarly_[userData] = pos;
    return;
  }
  // When a place is deleted and added elsewhere before the next batch, its delete is still queued
  // while the spawn below goes out directly. Told later, that delete would report the new place as
  // gone.
  TellDeleted(userData);  // the rules may have moved the place
  int map = GameUtility::CalMapId(pos);
  // A place that is already known keeps its block and position; to move it, delete it first.
  if (!manualActorsFlags_.emplace(userData, map).second) return;
  engine::Vec3 place{pos.x, 0, pos.y};
  bool isShown = CameraManager::Instance()->IsInPreviewRect(place);
  Ref<RMap::EmptyActors>& places = manualActorsByMap_[map];
  if (!places) places = New<RMap::EmptyActors>();
  places->push_back({.UserData = userData, .Position = place, .IsShow = isShown});
  if (!isShown) return;
  TellRules(LuaEventKey::EmptyActorSpwans, {Told(userData, place, 0)});
}

void MapManager::DelManualEmptyActor(const std::string& userData) {
  LUA_METHOD(DelManualEmptyActor, userData);
  // A place that was told too early has no flag yet, so it must be dropped before the return
  // below.
  toldEarly_.erase(userData);
  auto flag = manualActorsFlags_.find(userData);
  if (flag == manualActorsFlags_.end()) return;
  Ref<RMap::EmptyActors> places = manualActorsByMap_[flag->second];
  manualActorsFlags_.erase(flag);
  for (size_t i = 0; i < places->size(); ++i) {
    // A copy, because the erase destroys the element whose name and position the news still needs.
    GameDefine::EmptyActorData place = (*places)[i];
    if (place.UserData != userData) continue;
    places->erase(i);
    return AppendEmptyEvent(LuaEventKey::EmptyActorDeletes, place.UserData, place.Position);
  }
}

std::optional<GameDefine::EmptyActorData> MapManager::FindEmptyActorData(
    const std::string& userData) const {
  LUA_METHOD(FindEmptyActorData, userData);
  for (const auto& [id, map] : maps_.alive) {
    if (auto found = map.render->GetEmptyActorData(userData)) return found;
  }
  return std::nullopt;
}

void MapManager::GetMapRectEmptyMapActor(engine::Rect viewRect,
                                         const Delegate<void(std::vector<std::string>)>& callBack) {
  LUA_METHOD(GetMapRectEmptyMapActor, viewRect, callBack);
  struct Answer {
    size_t waiting;
    std::vector<std::string> places;
  };
  std::vector<int> maps = GameUtility::CalRectOverLapMapIds(viewRect);
  // The count covers all blocks before the first request, so an answer that comes at once can't
  // finish too early. With 3 blocks it goes 3, 2, 1, 0, and the last answer calls back. The
  // callbacks share the Answer, which so outlives this call.
  auto answer = std::make_shared<Answer>(maps.size());
  for (int id : maps) {
    engine::Vec2 origin = GameUtility::GetMapOrigin2D(id);
    engine::Rect rect{viewRect.x - origin.x, viewRect.y - origin.y, viewRect.width,
                      viewRect.height};
    MapConfigManager::Instance()->GetMapQuadTree(id, {this, [=](const Ref<MapQuadTree>& tree) {
                                                        if (tree)
                                                          tree->GetAllEmptyBodies(rect,
                                                                                  answer->places);
                                                        // A block without a tree counts down as well, or the
                                                        // caller would wait forever.
                                                        if (--answer->waiting == 0)
                                                          callBack(answer->places);
                                                      }});
  }
}

void MapManager::FillAllUnExploreActorIds(const std::vector<int>& pointid) {
  LUA_METHOD(FillAllUnExploreActorIds, pointid);
  unExploreActorIds_ = {pointid.begin(), pointid.end()};
}
void MapManager::RemoveFindExploreActor(int pointId) {
  LUA_METHOD(RemoveFindExploreActor, pointId);
  unExploreActorIds_.erase(pointId);
}
bool MapManager::IsUnExploreActor(int mapActorId) const {
  LUA_METHOD(IsUnExploreActor, mapActorId);
  return unExploreActorIds_.contains(mapActorId);
}
bool MapManager::IsExistExploreActor() const {
  LUA_METHOD(IsExistExploreActor);
  return !unExploreActorIds_.empty();
}

}  // namespace client
