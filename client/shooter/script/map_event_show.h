/*
 * Declares the numbers under which a level reports to Lua, and the calls that send such reports. A
 * notice is a LuaEventKey with a list whose first value is one of these numbers. The two key
 * classes count separately, so 1 is Talk in one and ShootWeaponChange in the other, and only the
 * LuaEventKey tells them apart. MapEventShow's methods build lists of the second kind and hand
 * them to TellOfLevel. They return nothing, so a caller doesn't learn whether a notice was
 * dropped.
 */
#pragma once
#include "client/core/object.h"

namespace client::Vorn::ShootingGame {

// Numbers of the notices that a level's script sends to the rules. They are the first value of
// LuaEventKey::ShootingGameEvent.
class ShootingGameEventKey : public Object {
 public:
  // These values reach Lua as plain integers, so renumbering one breaks the scripts that expect
  // the old value. They run from 1 to 27 without a gap or a duplicate.
  static constexpr int Talk = 1, Bubble = 2, OpenPanel = 3, ShowProgressBar = 4, StartNewTask = 5,
                       UpdateTaskProgress = 6, PrepareActiveTrigger = 7, GetPartner = 8,
                       ClosePanel = 9, HeadState = 10, GetWeapon = 11, GameSuccess = 12,
                       DeleteObj = 13, MapTips = 14, ChangePanelShow = 15, ShowClickArea = 16,
                       GetItem = 17, ShowWeaponInfo = 18, ShowMonsterInfo = 19,
                       ShootUpdateAutoBattle = 20, ShowBossInfo = 21, CloseBossInfo = 22,
                       ChangeMainPanel = 23, EffectFly = 24, ClickShootMelee = 25,
                       EnterCollider = 26, ReportEventPoint = 27;
  // Boost.Describe knows only the members named here. A constant that is missing from the list
  // still compiles, but isn't among the described members.
  BOOST_DESCRIBE_CLASS(ShootingGameEventKey, (Object),
                       (Talk, Bubble, OpenPanel, ShowProgressBar, StartNewTask, UpdateTaskProgress,
                        PrepareActiveTrigger, GetPartner, ClosePanel, HeadState, GetWeapon,
                        GameSuccess, DeleteObj, MapTips, ChangePanelShow, ShowClickArea, GetItem,
                        ShowWeaponInfo, ShowMonsterInfo, ShootUpdateAutoBattle, ShowBossInfo,
                        CloseBossInfo, ChangeMainPanel, EffectFly, ClickShootMelee, EnterCollider,
                        ReportEventPoint),
                       (), ())
};

// Numbers of the notices about the head-up display. They are the first value of
// LuaEventKey::ShootingShowEvent.
class ShootingShowEventKey : public Object {
 public:
  // The spelling matters as well as the number: TELLS names these constants, and the description
  // below keeps their names as text. So powerStorageProcess and closePowerStorage must keep their
  // small first letter in all these places.
  static constexpr int ShootWeaponChange = 1, ShootBulletChange = 2, ShootTaskChange = 3,
                       ShootStopAddBullet = 4, ShootAddBullet = 5, ShootHPChange = 6,
                       BreakEvent = 7, ShowWeaponTitle = 8, GameFail = 9, ShootHPRecover = 10,
                       TeamPlayerDie = 11, PowerPointChange = 12, ClickActiveEvent = 13,
                       GamePauseChange = 14, EventStart = 15, powerStorageProcess = 16,
                       closePowerStorage = 17, ExpUpdate = 18, LevelUp = 19,
                       PlayerResurrection = 20, GetChest = 21, UpdateKillCount = 22;
  BOOST_DESCRIBE_CLASS(ShootingShowEventKey, (Object),
                       (ShootWeaponChange, ShootBulletChange, ShootTaskChange, ShootStopAddBullet,
                        ShootAddBullet, ShootHPChange, BreakEvent, ShowWeaponTitle, GameFail,
                        ShootHPRecover, TeamPlayerDie, PowerPointChange, ClickActiveEvent,
                        GamePauseChange, EventStart, powerStorageProcess, closePowerStorage,
                        ExpUpdate, LevelUp, PlayerResurrection, GetChest, UpdateKillCount),
                       (), ())
};

// Tells the rules what the head-up display shows.
class MapEventShow : public Object {
 public:
  // Sends only its key, {1}, so a listener must fetch the new state itself.
  static void WeaponInfoChange();
  static void WeaponBulletChange(bool isCur);
  static void TaskInfoChange();
  static void StopAddBullet();
  static void AddBullet(float timer);
  // The notice has nine values: the key 6, then these eight in the same order.
  static void HpChange(int id, int chaType, int hp, int maxhp, float hpheigth, float hpwidth,
                       int shield, bool notween);
  static void NotifyBreakEvent();
  static void ShowWeaponTitle(int type, int weaponid, int viewid);
  // Tells the rules that the level is lost, and ends the player's aim.
  static void NotifyGameFail(int failType, float waitTime);
  static void HpRecover(int id);
  static void NotifyTeamPlayerDie(int heroID);
  // Sends the same two values as NotifyExpUpdate and NotifyLevelUp; only the keys 12, 18 and 19
  // tell the three apart.
  static void NotifyPowerPoint(int level, float levelProgress);
  static void ClickActiveEvent();
  // The notice doesn't say whether the game now pauses or goes on.
  static void GamePauseChange();
  static void EventStart(int eventid);
  static void PowerStorageProcess(float value);
  static void ClosePowerStorage();
  static void NotifyExpUpdate(int level, float levelProgress);
  static void NotifyLevelUp(int level, float levelProgress);
  static void NotifyPlayerResurrection();
  static void NotifyGetChest();
  static void UpdateKillCount(int count);
  BOOST_DESCRIBE_CLASS(MapEventShow, (Object), (), (), ())
};

// Tells the rules what happens in the level. They hear no more of one that they have left.
void TellOfLevel(int event, const Args& values);

}  // namespace client::Vorn::ShootingGame
