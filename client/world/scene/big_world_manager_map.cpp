#include "client/render/shadows/shadow_mananger.h"
#include "client/world/environment/map_area_manager.h"
#include "client/world/map/blocks/map_manager.h"
#include "client/world/map/levels/level_manager.h"
#include "client/world/scene/big_world_manager.h"

namespace client {

void BigWorldManager::SetManualEmptyActor(const std::string& userData, engine::Vec2 pos) {
  LUA_METHOD(SetManualEmptyActor, userData, pos);
  MapManager::Instance()->SetManualEmptyActor(userData, pos);
}
void BigWorldManager::DelManualEmptyActor(const std::string& userData) {
  LUA_METHOD(DelManualEmptyActor, userData);
  MapManager::Instance()->DelManualEmptyActor(userData);
}

void BigWorldManager::FillUnExploreActorIds(const std::vector<int>& ids) {
  LUA_METHOD(FillUnExploreActorIds, ids);
  MapManager::Instance()->FillAllUnExploreActorIds(ids);
}
void BigWorldManager::RemoveExploreActorId(int id) {
  LUA_METHOD(RemoveExploreActorId, id);
  MapManager::Instance()->RemoveFindExploreActor(id);
}

void BigWorldManager::SetMapRectVisible(engine::Vec2 viewCenter, engine::Rect rect, bool visible) {
  LUA_METHOD(SetMapRectVisible, viewCenter, rect, visible);
  MapManager::Instance()->SetMapRectVisble(viewCenter, rect, visible);
}
void BigWorldManager::SetMapBlockActorVisible(bool isVisible) {
  LUA_METHOD(SetMapBlockActorVisible, isVisible);
  MapManager::Instance()->SetMapBlockVisible(isVisible);
  ShadowMananger::Instance()->ForceUpdateShadowProxy(true);
}

void BigWorldManager::SetMapAreaNameVisible(bool show) {
  LUA_METHOD(SetMapAreaNameVisible, show);
  MapAreaManager::Instance()->SetVisible(show);
}
int BigWorldManager::GetIndexByTerrId(int id) {
  LUA_METHOD(GetIndexByTerrId, id);
  return MapAreaManager::Instance()->GetIndexByTerrtoryId(id);
}

void BigWorldManager::LoadLevel(int id, engine::Vec3 offset, const Delegate<void(int id)>& back) {
  LUA_METHOD(LoadLevel, id, offset, back);
  LevelManager::Instance()->LoadLevel(id, offset, back);
}
void BigWorldManager::UnLoadLevel(int id) {
  LUA_METHOD(UnLoadLevel, id);
  LevelManager::Instance()->UnloadCurLevel();
}

}  // namespace client
