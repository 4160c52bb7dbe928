/*
 * Turns calls of MapEventShow's methods into notices for Lua: a list with the key's number first
 * and the method's values after it, sent as LuaEventKey::ShootingShowEvent. The TELLS lines only
 * build that list and pass it to Show, which goes through TellOfLevel. There a level that is over
 * silences the notice, both at the call and again when HeldNews delivers it. NotifyGameFail stands
 * apart because it also cancels the skill.
 */
#include "client/shooter/script/map_event_show.h"

#include "client/core/held_news.h"
#include "client/core/lua_event_manager.h"
#include "client/shooter/content/shoot_skill_release_manager.h"
#include "client/shooter/level/shoot_game_manager.h"

namespace client::Vorn::ShootingGame {

namespace {

void Show(const Args& values) { TellOfLevel(LuaEventKey::ShootingShowEvent, values); }

}  // namespace

void TellOfLevel(int event, const Args& values) {
  auto isOver = [] {
    auto level = ShootGameManager::InstanceIfAlive();
    // A missing level counts as not over, so a notice sent without one still goes out.
    return level && level->IsOver();
  };
  if (isOver()) return;  // later it may have gone, or be another one
  // Captures by copy, because the caller's list is often a temporary and may be gone at delivery.
  HeldNews::Tell([=] {
    if (!isOver()) LuaEventManager::Instance()->SendSpecialEventToLua(event, values);
  });
}

// Defines a method that sends the notice of that key, with these values.
#define TELLS(Name, key, parameters, ...)                         \
  void MapEventShow::Name parameters {                            \
    LUA_STATIC(MapEventShow, Name __VA_OPT__(, ) __VA_ARGS__);    \
    Show({ShootingShowEventKey::key __VA_OPT__(, ) __VA_ARGS__}); \
  }
// Without values __VA_OPT__ drops the comma, so this sends {1} alone, while AddBullet(2.5) sends
// {5, 2.5}.
TELLS(WeaponInfoChange, ShootWeaponChange, ());
TELLS(WeaponBulletChange, ShootBulletChange, (bool isCur), isCur);
TELLS(TaskInfoChange, ShootTaskChange, ());
TELLS(StopAddBullet, ShootStopAddBullet, ());
TELLS(AddBullet, ShootAddBullet, (float timer), timer);
// Parentheses keep the parameter list one macro argument despite its commas. The names after it
// fix the order of the values in the notice.
TELLS(HpChange, ShootHPChange,
      (int id, int chaType, int hp, int maxhp, float hpheigth, float hpwidth, int shield,
       bool notween),
      id, chaType, hp, maxhp, hpheigth, hpwidth, shield, notween);
TELLS(NotifyBreakEvent, BreakEvent, ());
TELLS(ShowWeaponTitle, ShowWeaponTitle, (int type, int weaponid, int viewid), type, weaponid,
      viewid);
TELLS(HpRecover, ShootHPRecover, (int id), id);
TELLS(NotifyTeamPlayerDie, TeamPlayerDie, (int heroID), heroID);
TELLS(NotifyPowerPoint, PowerPointChange, (int level, float levelProgress), level, levelProgress);
TELLS(ClickActiveEvent, ClickActiveEvent, ());
TELLS(GamePauseChange, GamePauseChange, ());
TELLS(EventStart, EventStart, (int eventid), eventid);
TELLS(PowerStorageProcess, powerStorageProcess, (float value), value);
TELLS(ClosePowerStorage, closePowerStorage, ());
TELLS(NotifyExpUpdate, ExpUpdate, (int level, float levelProgress), level, levelProgress);
TELLS(NotifyLevelUp, LevelUp, (int level, float levelProgress), level, levelProgress);
TELLS(NotifyPlayerResurrection, PlayerResurrection, ());
TELLS(NotifyGetChest, GetChest, ());
TELLS(UpdateKillCount, UpdateKillCount, (int count), count);

void MapEventShow::NotifyGameFail(int failType, float waitTime) {
  LUA_STATIC(MapEventShow, NotifyGameFail, failType, waitTime);
  // Happens even when Show then drops the notice because the level is already over.
  ShootSkillReleaseManager::Instance()->CancelSkill();
  Show({ShootingShowEventKey::GameFail, failType, waitTime});
}

LUA_EXPOSE(ShootingGameEventKey);
LUA_EXPOSE(ShootingShowEventKey);

}  // namespace client::Vorn::ShootingGame
