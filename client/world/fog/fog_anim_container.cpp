/*
 * Shows one prefab's animation on many tiles, with actors borrowed from a pool. Show takes an
 * actor and files it under the tile's number; Hide takes it out, disables it and gives it back to
 * the pool. Tick hides what has played for Delay seconds and now and then has the pool drop actors
 * that were idle too long.
 */
#include "client/world/fog/fog_anim_container.h"

#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/world/map/data/map_config_manager.h"
#include "engine/frame/time.h"

namespace client {

using engine::Vec2i;
using engine::Vec3;

FogAnimContainer::FogAnimContainer(const std::string& name) {
  LUA_CONSTRUCTOR(FogAnimContainer, name);
}

int FogAnimContainer::KeyOf(Vec2i tile) {
  LUA_STATIC(FogAnimContainer, KeyOf, tile);
  // In a world 1200 tiles wide, tile (5, 2) has number 5 + 2 * 1200 = 2405. Numbers are unique
  // only while x lies within the world's width.
  return tile.x + tile.y * engine::toInt(MapConfigManager::Instance()->WorldSize.x);
}

void FogAnimContainer::Show(Vec2i worldLogicIndex) {
  LUA_METHOD(Show, worldLogicIndex);
  int key = KeyOf(worldLogicIndex);
  if (acitveFogAnimDic_.contains(key)) return;
  Ref<FogAnimActor> actor;
  bool isNew = pool_->Spwan(actor);
  actor->ID(key);
  actor->PrefabPath = PrefabPath;
  // Start loads from PrefabPath, so the path must be set before. A used actor has been started
  // already and only plays again.
  isNew ? actor->Start() : actor->Play();
  Vec3 place = GameUtility::ConvertLogicPosToWorldPosCenter(
      {static_cast<float>(worldLogicIndex.x), static_cast<float>(worldLogicIndex.y)});
  place.y = Height;
  actor->SetPosition(place + PositionOffset, false);
  actor->SetLocalScale(Scale);
  actor->Delay = Delay;
  acitveFogAnimDic_[key] = actor;
}

void FogAnimContainer::Hide(Vec2i worldLogicIndex) {
  LUA_METHOD(Hide, worldLogicIndex);
  Hide(KeyOf(worldLogicIndex));
}
void FogAnimContainer::Hide(int worldLogicListIndex) {
  LUA_METHOD_N(2, Hide, worldLogicListIndex);
  if (Ref<FogAnimActor>* found = acitveFogAnimDic_.find(worldLogicListIndex)) {
    // Holds the actor itself, because found points into the map and the erase ends that entry.
    Ref<FogAnimActor> actor = *found;
    acitveFogAnimDic_.erase(worldLogicListIndex);
    Close(actor);
  }
  // The tile has left the map by now, so a listener that asks IsShowing gets false. The call comes
  // also when nothing played on the tile; HideAll doesn't make it.
  OnAnimDone();
}

void FogAnimContainer::HideAll() {
  LUA_METHOD(HideAll);
  for (const auto& [key, actor] : std::exchange(acitveFogAnimDic_, {})) Close(actor);
}

bool FogAnimContainer::IsShowing(Vec2i worldLogicIndex) const {
  LUA_METHOD(IsShowing, worldLogicIndex);
  return acitveFogAnimDic_.contains(KeyOf(worldLogicIndex));
}

void FogAnimContainer::Close(const Ref<FogAnimActor>& actor) {
  LUA_METHOD(Close, actor);
  actor->Disable();
  pool_->Close(actor);
}

void FogAnimContainer::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  if (Delay != -1) {
    // Hide erases from the map, so the numbers are gathered first and the loop over the map is
    // finished before.
    std::vector<int> over;
    for (const auto& [key, actor] : acitveFogAnimDic_) {
      if (actor->IsTimeOut(deltaTime)) over.push_back(key);
    }
    for (int key : over) Hide(key);
  }
  CheckDeadLineActors();
}

void FogAnimContainer::CheckDeadLineActors() {
  LUA_METHOD(CheckDeadLineActors);
  lastCheckDismissTime_ += engine::Time::delta();
  // This is only the pause between two sweeps. The age limit handed to the pool comes from
  // MAX_FOG_LIFE_TIME.
  if (lastCheckDismissTime_ <= CHECK_DISMISS_DELAY) return;
  pool_->CheckDeadLineElement(engine::Time::now() - GameDefine::MAX_FOG_LIFE_TIME);
  lastCheckDismissTime_ = 0;
}

void FogAnimContainer::CloseAllUnused() {
  LUA_METHOD(CloseAllUnused);
  pool_->CloseAllUnused();
}

void FogAnimContainer::Destroy() {
  LUA_METHOD(Destroy);
  PrefabPath.clear();
  acitveFogAnimDic_.clear();
  pool_->Destroy();
}

}  // namespace client
