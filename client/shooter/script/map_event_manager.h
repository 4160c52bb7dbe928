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

// One line of the level's report, as the rules send it on.
class ReportEvent : public IPoolElement {
 public:
  void SetReportEvent(int stageid, int eventid, int nodeid, int elapsedtm);
  void ReportShootEvent();
  void Destroy() override;

  int stageid = 0, eventid = 0, nodeid = 0, elapsedtm = 0;
  BOOST_DESCRIBE_CLASS(ReportEvent, (IPoolElement), (stageid, eventid, nodeid, elapsedtm), (), ())
};

// Runs the script of a level.
class MapEventManager : public SceneSingleton<MapEventManager> {
 public:
  MapEventManager();

  // The script (map_event_manager.cpp, map_event_loading.cpp).
  void LoadMapEvent(const Ref<MapEventTriggerScirptObj>& script);
  void StartEvent();
  void DoUpdate(float deltaTime);
  void ActiveTrigger(EMapEventTriggerType type);
  bool RunActiveMapEvent();  // what the fire button offers
  bool TriggerWaitEvent(int eventId);
  bool TryAddRunMapEvent(const Ref<MapEventTrigger>& trigger);
  bool AddRunMapEvent(const Ref<MapEventTrigger>& trigger);
  void BreakActiveEvent();
  int GenerateEventId();
  void SaveEventData();
  void RecordShootEvent(int eventId, int nodeId);
  void ReportShootEvent();  // one of the queue, every 3 frames at most
  void Dispose() override;

  // What lies on the ground (map_event_pickups.cpp).
  void CreateCollectWeaponEvent(int eventId, int weaponId, engine::Vec3 position,
                                engine::Quat rotation, engine::Vec3 scale, bool ignorePass);
  void CreateCollectWeaponEvent(const Ref<ChaState>& chaState,
                                const Ref<WeaponObj>& oldWeapon);  // thrown out
  void CreateColletMeleeWeaponEvent(int eventId, int weaponId, engine::Vec3 position,
                                    engine::Quat rotation, engine::Vec3 scale, bool ignorePass);
  void CreateCollectItemEvent(int eventId, int itemId, int count, engine::Vec3 position,
                              engine::Quat rotation, engine::Vec3 scale, bool ignorePass);
  void CreateCollectItemEvent(int eventId, int groupId, int dropId);
  void Lay(const DropInfo& drop, int eventId, engine::Vec3 position, engine::Quat rotation,
           engine::Vec3 scale);  // a weapon or an item
  Ref<ShootItem> GetItemConfig(int itemId);

  // The rules may add their own.
  Ref<LiveList<Ref<MapEventTrigger>>> allTriggerList = New<LiveList<Ref<MapEventTrigger>>>();
  OrderedMap<int, Ref<MapEventObj>> runEventDict;
  Ref<MapEventTrigger> currActiveEventTrigger;  // what the fire button offers
  std::vector<int> completeEventList;
  bool loadComplete = false;
  BOOST_DESCRIBE_CLASS(MapEventManager, (SceneSingleton<MapEventManager>),
                       (allTriggerList, runEventDict, currActiveEventTrigger, completeEventList,
                        loadComplete, _eventId, mainPlayerLife, mainPlayerPosition, _stop,
                        _reportList, _reportPool, _lastReportCount, ShootItemConfigDic,
                        assetReferences),
                       (), ())

 private:
  void LayWeapon(int eventId, int weaponId, engine::Vec3 position, engine::Quat rotation,
                 engine::Vec3 scale, bool ignorePass, bool isMelee);
  void Trigger();
  bool IsMet(const MapEventTrigger& trigger) const;
  bool TriggerObjKilled(int id) const;  // both for the rules to fill
  bool TriggerGetItem(int id) const;
  bool MayRun(const MapEventTrigger& trigger) const;
  bool IsDisturbed();
  void Run(float deltaTime);
  void Walk(const Ref<MapEventObj>& running, float deltaTime, std::vector<int>& next);
  void End(int id, bool mayRepeat);  // else nothing starts it again
  void Remove(int id);               // it is broken off

  bool _stop = true;
  int _eventId = 0;        // the highest one
  std::set<int> written_;  // by designers
  int mainPlayerLife = 0;  // both as in the last frame
  engine::Vec3 mainPlayerPosition;
  std::unordered_map<int, Ref<ShootItem>> ShootItemConfigDic;
  std::vector<Ref<Res::AssetReference>> assetReferences;  // of weapons on the ground
  Ref<LiveList<Ref<ReportEvent>>> _reportList = New<LiveList<Ref<ReportEvent>>>();
  Ref<ObjectPoolManager<ReportEvent>> _reportPool;
  int _lastReportCount = 0;  // a frame
};

}  // namespace client::Vorn::ShootingGame
