#pragma once
#include <set>

#include "client/assets/held_asset.h"
#include "client/core/collections/live_list.h"
#include "client/core/collections/ordered_map.h"
#include "client/core/pools/object_pool_manager.h"
#include "client/core/scene_singleton.h"
#include "client/shooter/script/map_event_records.h"
#include "client/shooter/script/shoot_item.h"

namespace client::Vorn::Res {
class AssetReference;
}

namespace client::Vorn::ShootingGame {

class ChaState;
struct DropInfo;
class WeaponObj;

// One line of the level's report, which the rules send on.
class ReportEvent : public IPoolElement {
 public:
  void SetReportEvent(int stageid, int eventid, int nodeid, int elapsedtm);
  void ReportShootEvent();
  void Destroy() override;

  int stageid = 0, eventid = 0, nodeid = 0, elapsedtm = 0;
  BOOST_DESCRIBE_CLASS(ReportEvent, (IPoolElement), (stageid, eventid, nodeid, elapsedtm), (), ())
};

// Runs the script of a level: its triggers start events, and events walk through their steps.
class MapEventManager : public SceneSingleton<MapEventManager> {
 public:
  MapEventManager();

  // The script and its events (map_event_manager.cpp, map_event_loading.cpp).
  void LoadMapEvent(const Ref<MapEventTriggerScirptObj>& script);
  void StartEvent();
  void DoUpdate(float deltaTime);
  void ActiveTrigger(EMapEventTriggerType type);
  bool RunActiveMapEvent();  // runs the event that the fire button offers
  bool TriggerWaitEvent(int eventId);
  bool TryAddRunMapEvent(const Ref<MapEventTrigger>& trigger);
  bool AddRunMapEvent(const Ref<MapEventTrigger>& trigger);
  void BreakActiveEvent();
  int GenerateEventId();
  void SaveEventData();
  void RecordShootEvent(int eventId, int nodeId);
  void ReportShootEvent();  // sends one line of the queue, every 3 frames at most
  void Dispose() override;

  // Weapons and items on the ground (map_event_pickups.cpp).
  void CreateCollectWeaponEvent(int eventId, int weaponId, engine::Vec3 position,
                                engine::Quat rotation, engine::Vec3 scale, bool ignorePass);
  // Lays down a weapon that somebody throws away.
  void CreateCollectWeaponEvent(const Ref<ChaState>& chaState, const Ref<WeaponObj>& oldWeapon);
  void CreateColletMeleeWeaponEvent(int eventId, int weaponId, engine::Vec3 position,
                                    engine::Quat rotation, engine::Vec3 scale, bool ignorePass);
  void CreateCollectItemEvent(int eventId, int itemId, int count, engine::Vec3 position,
                              engine::Quat rotation, engine::Vec3 scale, bool ignorePass);
  void CreateCollectItemEvent(int eventId, int groupId, int dropId);
  void Lay(const DropInfo& drop, int eventId, engine::Vec3 position, engine::Quat rotation,
           engine::Vec3 scale);  // lays a weapon or an item on the ground
  Ref<ShootItem> GetItemConfig(int itemId);

  // The rules may add triggers of their own.
  Ref<LiveList<Ref<MapEventTrigger>>> allTriggerList = New<LiveList<Ref<MapEventTrigger>>>();
  OrderedMap<int, Ref<MapEventObj>> runEventDict;
  Ref<MapEventTrigger> currActiveEventTrigger;  // event that the fire button offers
  std::vector<int> completeEventList;
  // Whether events have taken the camera, the controls and the battle.
  std::vector<int> loans = std::vector<int>(3);
  // What a player had left who returns: running events with their finished steps, and the loans.
  OrderedMap<int, std::vector<int>> left;
  std::vector<int> pastLoans;
  bool loadComplete = false;
  BOOST_DESCRIBE_CLASS(MapEventManager, (SceneSingleton<MapEventManager>),
                       (allTriggerList, runEventDict, currActiveEventTrigger, completeEventList,
                        loans, left, pastLoans, loadComplete, _eventId, mainPlayerLife,
                        mainPlayerPosition, _stop, _reportList, _reportPool, _lastReportCount,
                        ShootItemConfigDic, assetReferences),
                       (), ())

 private:
  void LayWeapon(int eventId, int weaponId, engine::Vec3 position, engine::Quat rotation,
                 engine::Vec3 scale, bool ignorePass, bool isMelee);
  void ReadLeft();
  void Trigger();
  bool IsMet(const MapEventTrigger& trigger) const;
  // Kills and finds start nothing until the rules replace these two methods.
  bool TriggerObjKilled(int id) const;
  bool TriggerGetItem(int id) const;
  bool MayRun(const MapEventTrigger& trigger) const;
  bool IsDisturbed();
  void Run(float deltaTime);
  void Walk(const Ref<MapEventObj>& running, float deltaTime,
            std::vector<Ref<MapEventObj>>& leading);
  void End(int id, bool mayRepeat);  // unless `mayRepeat`, nothing starts the event again
  void Remove(int id);               // breaks an event off

  bool _stop = true;
  int _eventId = 0;        // highest id of an event
  std::set<int> written_;  // ids of events that designers have written
  int mainPlayerLife = 0;  // life and place of the player in the last frame
  engine::Vec3 mainPlayerPosition;
  // What each part of the script still has to make again of the level that the player had left.
  std::vector<std::function<void()>> restores_;
  std::unordered_map<int, Ref<ShootItem>> ShootItemConfigDic;
  std::vector<Ref<Res::AssetReference>> assetReferences;  // the light on weapons
  Ref<LiveList<Ref<ReportEvent>>> _reportList = New<LiveList<Ref<ReportEvent>>>();
  Ref<ObjectPoolManager<ReportEvent>> _reportPool;
  int _lastReportCount = 0;  // the frame in which the script's progress was last reported
};

}  // namespace client::Vorn::ShootingGame
