#include "client/world/environment/map_area_manager.h"

#include "client/core/lua_manager.h"
#include "client/core/manager_bodies.h"
#include "client/core/slips.h"
#include "engine/base/log.h"
#include "engine/scene/scene.h"

namespace client {
namespace {

// The cells of a square map in a spiral, ring by ring from the middle. A ring begins in its top row
// beside the left corner, goes round to the right and ends in that corner.
std::vector<int> Spiral(int length) {
  std::vector<int> cells;
  auto add = [&](int x, int y) { cells.push_back(x + y * length); };
  if (length % 2 == 1) add(length / 2, length / 2);
  for (int low = length / 2 - 1; low >= 0; --low) {
    int high = length - 1 - low;
    for (int x = low + 1; x < high; ++x) add(x, high);
    for (int y = high; y > low; --y) add(high, y);
    for (int x = high; x > low; --x) add(x, low);
    for (int y = low; y <= high; ++y) add(low, y);
  }
  return cells;
}

}  // namespace

MapAreaManager::MapAreaManager() {
  LUA_CONSTRUCTOR(MapAreaManager);
  Ref<LuaManager> rules = LuaManager::Instance();
  auto ask = [&](const char* function, auto& known) {
    if (auto answer = rules->Ask<std::remove_cvref_t<decltype(known)>>(function)) known = *answer;
  };
  ask("GetMapAreaIdList", idList_);
  ask("GetMapAreaNameList", nameDic_);
  ask("GetMapAreaPosList", posDic_);
  map_ = Spiral(rules->CallLuaIntFunc("GlobalConfig.GetResLogicMapSize"));
}

void MapAreaManager::Destroy() {
  LUA_METHOD(Destroy);
  areaPool_->Destroy();  // all labels go, too
  if (root_) engine::destroy(root_->object());
}

void MapAreaManager::SetVisible(bool show) {
  LUA_METHOD(SetVisible, show);
  if (show == show_) return;
  show_ = show;
  if (!isInit_) return InitAllArea();
  for (const auto& [id, area] : areaDic_) area->SetVisible(show);
}
bool MapAreaManager::GetMapAreaShow() const {
  LUA_METHOD(GetMapAreaShow);
  return show_;
}

int MapAreaManager::GetIndexByTerrtoryId(int id) const {
  LUA_METHOD(GetIndexByTerrtoryId, id);
  return id >= 0 && id < std::ssize(map_) ? map_[id] : -1;
}

void MapAreaManager::InitAllArea() {
  LUA_METHOD(InitAllArea);
  if (!root_) root_ = engine::createObject("MapAreaNameRoot")->transform();
  for (int id : idList_) SpwanArea(id);
  isInit_ = true;
}

Ref<MapArea> MapAreaManager::SpwanArea(int id) {
  LUA_METHOD(SpwanArea, id);
  auto made = areaDic_.find(id);
  if (made != areaDic_.end()) return made->second;
  auto name = nameDic_.find(id);
  auto place = posDic_.find(id);
  if (name == nameDic_.end() || place == posDic_.end()) {
    // The first one without a name is told alone, since hundreds may be meant to show nothing.
    const bool isNameless = place != posDic_.end() && !nameDic_.empty();
    if (isNameless && engine::Log::isNew("areas without a name"))
      TellSetting("Area " + std::to_string(id) + " of the map has no name");
    return none;
  }
  Ref<MapArea> area;
  bool isNew = areaPool_->Spwan(area);
  area->SetData(root_, name->second, place->second);
  isNew ? area->Start() : area->Enable();
  return areaDic_[id] = area;
}

}  // namespace client

template class client::ManagerBase<client::MapAreaManager>;
template class client::ModuleManager<client::MapAreaManager>;
template class client::CallablePool<client::MapArea>;
template class client::ObjectPoolManager<client::MapArea>;
