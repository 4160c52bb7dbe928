#include "client/shooter/script/map_event_show.h"

#include "client/core/lua_event_key.h"
#include "client/core/lua_event_manager.h"
#include "client/shooter/content/shoot_skill_release_manager.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/script/held_news.h"

namespace client::Vorn::ShootingGame {

using Key = ShootingShowEventKey;

namespace {

int holds = 0;
std::vector<Args> held;

// The rules hear no more of a level that they have left.
void Show(const Args& values) {
  if (holds > 0) return held.push_back(values);
  auto level = ShootGameManager::InstanceIfAlive();
  if (level && level->IsOver()) return;
  LuaEventManager::Instance()->SendSpecialEventToLua(LuaEventKey::ShootingShowEvent, values);
}

}  // namespace

HeldNews::HeldNews() { ++holds; }
HeldNews::~HeldNews() {
  if (--holds > 0) return;
  for (const Args& news : std::exchange(held, {}))
    engine::guarded("news of a level", [&] { Show(news); });
}

void MapEventShow::WeaponInfoChange() {
  LUA_STATIC(MapEventShow, WeaponInfoChange);
  Show({Key::ShootWeaponChange});
}
void MapEventShow::WeaponBulletChange(bool isCur) {
  LUA_STATIC(MapEventShow, WeaponBulletChange, isCur);
  Show({Key::ShootBulletChange, isCur});
}
void MapEventShow::TaskInfoChange() {
  LUA_STATIC(MapEventShow, TaskInfoChange);
  Show({Key::ShootTaskChange});
}
void MapEventShow::StopAddBullet() {
  LUA_STATIC(MapEventShow, StopAddBullet);
  Show({Key::ShootStopAddBullet});
}
void MapEventShow::AddBullet(float timer) {
  LUA_STATIC(MapEventShow, AddBullet, timer);
  Show({Key::ShootAddBullet, timer});
}
void MapEventShow::HpChange(int id, int chaType, int hp, int maxhp, float hpheigth, float hpwidth,
                            int shield, bool notween) {
  LUA_STATIC(MapEventShow, HpChange, id, chaType, hp, maxhp, hpheigth, hpwidth, shield, notween);
  Show({Key::ShootHPChange, id, chaType, hp, maxhp, hpheigth, hpwidth, shield, notween});
}
void MapEventShow::NotifyBreakEvent() {
  LUA_STATIC(MapEventShow, NotifyBreakEvent);
  Show({Key::BreakEvent});
}
void MapEventShow::ShowWeaponTitle(int type, int weaponid, int viewid) {
  LUA_STATIC(MapEventShow, ShowWeaponTitle, type, weaponid, viewid);
  Show({Key::ShowWeaponTitle, type, weaponid, viewid});
}
void MapEventShow::NotifyGameFail(int failType, float waitTime) {
  LUA_STATIC(MapEventShow, NotifyGameFail, failType, waitTime);
  ShootSkillReleaseManager::Instance()->CancelSkill();
  Show({Key::GameFail, failType, waitTime});
}
void MapEventShow::HpRecover(int id) {
  LUA_STATIC(MapEventShow, HpRecover, id);
  Show({Key::ShootHPRecover, id});
}
void MapEventShow::NotifyTeamPlayerDie(int heroID) {
  LUA_STATIC(MapEventShow, NotifyTeamPlayerDie, heroID);
  Show({Key::TeamPlayerDie, heroID});
}
void MapEventShow::NotifyPowerPoint(int level, float levelProgress) {
  LUA_STATIC(MapEventShow, NotifyPowerPoint, level, levelProgress);
  Show({Key::PowerPointChange, level, levelProgress});
}
void MapEventShow::ClickActiveEvent() {
  LUA_STATIC(MapEventShow, ClickActiveEvent);
  Show({Key::ClickActiveEvent});
}
void MapEventShow::GamePauseChange() {
  LUA_STATIC(MapEventShow, GamePauseChange);
  Show({Key::GamePauseChange});
}
void MapEventShow::EventStart(int eventid) {
  LUA_STATIC(MapEventShow, EventStart, eventid);
  Show({Key::EventStart, eventid});
}
void MapEventShow::PowerStorageProcess(float value) {
  LUA_STATIC(MapEventShow, PowerStorageProcess, value);
  Show({Key::powerStorageProcess, value});
}
void MapEventShow::ClosePowerStorage() {
  LUA_STATIC(MapEventShow, ClosePowerStorage);
  Show({Key::closePowerStorage});
}
void MapEventShow::NotifyExpUpdate(int level, float levelProgress) {
  LUA_STATIC(MapEventShow, NotifyExpUpdate, level, levelProgress);
  Show({Key::ExpUpdate, level, levelProgress});
}
void MapEventShow::NotifyLevelUp(int level, float levelProgress) {
  LUA_STATIC(MapEventShow, NotifyLevelUp, level, levelProgress);
  Show({Key::LevelUp, level, levelProgress});
}
void MapEventShow::NotifyPlayerResurrection() {
  LUA_STATIC(MapEventShow, NotifyPlayerResurrection);
  Show({Key::PlayerResurrection});
}
void MapEventShow::NotifyGetChest() {
  LUA_STATIC(MapEventShow, NotifyGetChest);
  Show({Key::GetChest});
}
void MapEventShow::UpdateKillCount(int count) {
  LUA_STATIC(MapEventShow, UpdateKillCount, count);
  Show({Key::UpdateKillCount, count});
}

LUA_EXPOSE(ShootingGameEventKey);
LUA_EXPOSE(ShootingShowEventKey);

}  // namespace client::Vorn::ShootingGame
