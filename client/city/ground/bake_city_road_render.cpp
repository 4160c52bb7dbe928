#include "client/city/ground/bake_city_road_render.h"

#include <algorithm>

#include "client/core/manager_bodies.h"
#include "engine/graphics/shader_values.h"

namespace client {

void BakeCityRoadRender::ChangeConfig(bool enable, bool bakeShadow, int mapSize) {
  LUA_STATIC(BakeCityRoadRender, ChangeConfig, enable, bakeShadow, mapSize);
  Enable = enable;
  isBakeShadow = bakeShadow;
  size = mapSize;
  if (!enable) engine::shaderGlobals().setKeyword("_BAKELAND", false);
  if (!bakeShadow) engine::shaderGlobals().setKeyword("_BAKESHADOW", false);
  Instance()->RefreshAll();
}

void BakeCityRoadRender::RefreshAll() { LUA_METHOD(RefreshAll); }

void BakeCityRoadRender::AddPauseBakeKey(PauseBakeKey key) {
  LUA_METHOD(AddPauseBakeKey, key);
  if (std::ranges::find(pauseKeys_, key) == pauseKeys_.end()) pauseKeys_.push_back(key);
}
void BakeCityRoadRender::RemovePauseBakeKey(PauseBakeKey key) {
  LUA_METHOD(RemovePauseBakeKey, key);
  std::erase(pauseKeys_, key);
}

}  // namespace client

template class client::Singleton<client::BakeCityRoadRender>;
