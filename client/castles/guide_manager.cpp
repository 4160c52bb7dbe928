/*
 * Keeps the tutorial's state for quick questions, so that the rules need not be called for each
 * one. Made fetches the finished flag and the cell and size of an area once; later the setters
 * change the flags and steps. The area matters to CheckShowQuad only while SetShowBuilderOutArea
 * has switched it on, and a change of that switch is told through OnOutAreaChange.
 */
#include "client/castles/guide_manager.h"

#include "client/core/game_define.h"
#include "client/core/lua_manager.h"
#include "client/core/manager_bodies.h"
#include "client/core/player_leaves.h"

namespace client {

void GuideManager::Made() {
  LUA_METHOD(Made);
  Ref<LuaManager> rules = LuaManager::Instance();
  finishNewGuide_ = rules->CallLuaBoolFunc("CheckNewGuideFinish");
  outAreaIndex_ = rules->CallLuaIntFunc("GlobalConfig.GetBuilderOutAreaIndex");
  outAreaSize_ = rules->CallLuaIntFunc("GlobalConfig.GetBuilderOutAreaSize");
}

bool GuideManager::NewGuideFinish() const { LUA_GET(NewGuideFinish, finishNewGuide_); }

void GuideManager::NewGuideFinish(bool finish) {
  LUA_SET(NewGuideFinish, finish);
  finishNewGuide_ = finish;
}

bool GuideManager::IsNewGuideAnimation() const {
  LUA_METHOD(IsNewGuideAnimation);
  return false;
}

void GuideManager::SetServerGuideId(int guideid) {
  LUA_METHOD(SetServerGuideId, guideid);
  _serverGuideId = guideid;
}

void GuideManager::SetCurGuideId(int guideid) {
  LUA_METHOD(SetCurGuideId, guideid);
  _curGuideId = guideid;
}

// The new value is stored before the listeners run, so CheckShowQuad already answers by it when
// they ask. Setting the same value again tells nobody.
void GuideManager::SetShowBuilderOutArea(bool show) {
  LUA_METHOD(SetShowBuilderOutArea, show);
  if (std::exchange(showBuilderOutArea_, show) != show) OnOutAreaChange();
}

bool GuideManager::CheckShowQuad(int x, int y) const {
  LUA_METHOD(CheckShowQuad, x, y);
  if (!showBuilderOutArea_) return true;
  constexpr int border = 5;  // border of the drawn grid around that of the buildings
  // The index counts cells row by row: the remainder is the column and the quotient the row. Index
  // 0 gives left and bottom 5; with a size of 3, the cells from 5 to 8 in both directions, ends
  // included, are not shown.
  int left = outAreaIndex_ % GameDefine::CITY_BUILD_MAX_LENGTH + border;
  int bottom = outAreaIndex_ / GameDefine::CITY_BUILD_MAX_LENGTH + border;
  return x < left || x > left + outAreaSize_ || y < bottom || y > bottom + outAreaSize_;
}

// The tutorial ends with its player: the next world asks the next player's rules how far he is.
const PlayerLeaves tutorial("tutorial", [] {
  if (Ref<GuideManager> guide = GuideManager::InstanceIfAlive()) guide->Dispose();
});

}  // namespace client

template class client::ManagerBase<client::GuideManager>;
template class client::ModuleManager<client::GuideManager>;
