/*
 * Works out the shared values that can't be compile-time constants, because they depend on the
 * project's layers, the device's folders, the settings, the screen or the city's current size.
 * Nothing is stored here: each C++ call computes its result anew from those sources and the
 * header's constants. Apart from the key, the getters also open with a macro that ties them to
 * Lua.
 */
#include "client/core/game_define.h"

#include "client/core/const_define.h"
#include "client/core/settings.h"
#include "client/shell/game_settings.h"
#include "engine/device/device.h"
#include "engine/scene/scene.h"

namespace client {
namespace {

int LayerBit(const char* name) {
  // The unsigned remainder keeps the shift within 0 to 31: a number of -1 becomes 4294967295, and
  // so bit 31.
  return static_cast<int>(1u << (static_cast<unsigned>(engine::Layers::number(name)) % 32));
}

engine::Vec2 PartOfScreen(float part) { return GameSettings::ScreenSize() * part; }

}  // namespace

LUA_EXPOSE(QualityLod);
LUA_EXPOSE(GameDefine::EmptyActorMsg);
LUA_EXPOSE(GameDefine::MapMsg);
LUA_EXPOSE(GameDefine::CityWorkerMsg);
LUA_EXPOSE(GameDefine::ArmRState);
LUA_EXPOSE(GameDefine::ArmState);
LUA_EXPOSE(GameDefine::FightEvent);
LUA_EXPOSE(GameDefine::ArmMsg);
LUA_EXPOSE(GameDefine::CityBuildingMsg);
LUA_EXPOSE(GameDefine::SkillMsg);
LUA_EXPOSE(GameDefine::EndlessMsg);
LUA_EXPOSE(GameDefine::EndlessState);
LUA_EXPOSE(GameDefine::LodActorType);
LUA_EXPOSE(GameDefine::FogBlockState);
LUA_EXPOSE(ConstDefine);
LUA_EXPOSE(ConstDefine::TweenScaleTarget);

int GameDefine::fogLayerMask() { LUA_STATIC_GET(GameDefine, fogLayerMask, LayerBit(FogLayer)); }
int GameDefine::worldActorLayerMask() {
  LUA_STATIC_GET(GameDefine, worldActorLayerMask);
  // Joined with | and not +, so that two layers that fall on the same bit still clear just that
  // bit.
  return ~(LayerBit(FogLayer) | LayerBit(TERRIAN_LAYER));
}
int GameDefine::noFogLayerMask() {
  LUA_STATIC_GET(GameDefine, noFogLayerMask);
  return ~LayerBit(FogLayer);
}
int GameDefine::INT_INVISIBLE_LAYER() {
  LUA_STATIC_GET(GameDefine, INT_INVISIBLE_LAYER);
  // The plain number, not a mask, and not wrapped into 0 to 31 as in LayerBit.
  return engine::Layers::number(INVISIBLE_LAYER);
}

std::string GameDefine::BattleRecordPath() {
  LUA_STATIC_GET(GameDefine, BattleRecordPath);
  return engine::device().persistentFolder + "/BattleRecord/";
}
std::string GameDefine::GuideBattleRecordPath() {
  LUA_STATIC_GET(GameDefine, GuideBattleRecordPath);
  return engine::device().packageFolder + "/CG/GuideBattleLog/";
}
std::string GameDefine::CacheLogPath() {
  LUA_STATIC_GET(GameDefine, CacheLogPath);
  return engine::device().persistentFolder + "/CacheLog/";
}
std::string GameDefine::CacheImgPath() {
  LUA_STATIC_GET(GameDefine, CacheImgPath);
  return engine::device().persistentFolder + "/CacheImg/";
}

Bytes GameDefine::luaKey() {
  Bytes key = engine::toBytes(Settings::Text("luaKey"));
  // Counts bytes, not characters. A key of another length stops here and never reaches a caller.
  if (key.size() != 32) throw BadSetting("The setting \"luaKey\" must have 32 bytes");
  return key;
}

float GameDefine::ClickCityBias() {
  LUA_STATIC_GET(GameDefine, ClickCityBias);
  return GameSettings::GetScreenWidth() * _clickCityBias;
}
engine::Vec2 GameDefine::DragLegionEdgeLimit() {
  LUA_STATIC_GET(GameDefine, DragLegionEdgeLimit);
  return PartOfScreen(edgeRatio);
}
engine::Vec2 GameDefine::ScreenCenter() {
  LUA_STATIC_GET(GameDefine, ScreenCenter);
  return PartOfScreen(0.5f);
}

int GameDefine::CITY_BUILD_INGORE() {
  LUA_STATIC_GET(GameDefine, CITY_BUILD_INGORE);
  // Scales the corner with the city's side, which can change at run time: 55 gives 13, while 40
  // gives 520 / 55 = 9.45, rounded to 9.
  float cells =
      CITY_BUILD_SET_LENGTH * _CITY_BUILD_INGORE / static_cast<float>(CITY_BUILD_MAX_LENGTH);
  return engine::toInt(engine::roundEven(cells));
}
engine::Vec3 GameDefine::CITY_ROOT_OFFSET() {
  LUA_STATIC_GET(GameDefine, CITY_ROOT_OFFSET);
  return CITY_OFFSET_View + engine::Vec3{-2, 0.004f, -2};
}
bool GameDefine::ContainEdges(const engine::RectInt& rect, const engine::Vec2i& pos) {
  LUA_STATIC(GameDefine, ContainEdges, rect, pos);
  // Rectangles that share an edge both contain the cells on it.
  return rect.x <= pos.x && pos.x <= rect.right() && rect.y <= pos.y && pos.y <= rect.top();
}

}  // namespace client
