#pragma once
#include "client/core/collections/ordered_map.h"
#include "client/shooter/script/map_event_records.h"

namespace client::Vorn::ShootingGame {

// What the nodes of a level's script do. Each is called once, and sets the node's `isComplete` when its step is done:
// at once, later, or the rules do it, who get the node with the notice. Some never end.
class MapEventFuns : public Object {
 public:
  using MapEventFun = Delegate<void(Ref<MapEventObj>, Ref<MapEventNode>)>;
  static const OrderedMap<EMapEventDoType, MapEventFun>& functions();

  // Notices (map_event_funs.cpp), then what changes the level (map_event_funs_world.cpp).
  static void Talk(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void BubbleDialog(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void CollectWeapon(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void UpdateTaskProgress(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void CollectThings(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void ShowProgressBar(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void UpdateMapDynamicGroupEnable(const Ref<MapEventObj>& eventObj,
                                          const Ref<MapEventNode>& node);
  static void UpdateMapDynamicObstacleEnable(const Ref<MapEventObj>& eventObj,
                                             const Ref<MapEventNode>& node);
  static void UpdateMapDynamicViewEnable(const Ref<MapEventObj>& eventObj,
                                         const Ref<MapEventNode>& node);
  static void UpdateMapDynamicColliderEnable(const Ref<MapEventObj>& eventObj,
                                             const Ref<MapEventNode>& node);
  static void UpdateMapDynamicEnemyEnable(const Ref<MapEventObj>& eventObj,
                                          const Ref<MapEventNode>& node);
  static void PlayDynamicViewAnim(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void UpdatePlayerControlState(const Ref<MapEventObj>& eventObj,
                                       const Ref<MapEventNode>& node);
  static void PlayUnitAnim(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void UpdateObjPosition(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void UpdateObjMoveTarget(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void OpenPanel(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void ClosePanel(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void DropItem(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void SwitchAI(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void StartNewTask(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void CreateMonsterGroup(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void StartEventById(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void PlayMusic(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void ShowHeadState(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void MapTips(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void GameSuccess(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void DeleteObj(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void ChangeObjCamp(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void SetObjAnimController(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void SetCameraFollow(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void SetCameraMove(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void EnableAI(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void ChangePanelShow(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void SaveBornPosition(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void ShowClickArea(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void GamePause(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void PlayVoice(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void ResetFollowPos(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void ShowWeaponInfo(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void ShowMonsterInfo(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void ShowBossFeature(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void PauseLogic(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void EffectFly(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void PlayEffect(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void EnterCollider(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void PlayBakeViewAnim(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void ReportEventPoint(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void KillAllEnemy(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void CreateEnemyByPlayerRelativePos(const Ref<MapEventObj>& eventObj,
                                             const Ref<MapEventNode>& node);
  static void SceneItem(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);

  // For the rules to fill.
  static void LoseThings();
  static void FinishEvent();
  static void ControlUnitMoveTo(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void CreateFence(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  static void ActivateMapEnemyGroup(const Ref<MapEventObj>& eventObj,
                                    const Ref<MapEventNode>& node);

  // Other notices.
  static void ClickShootMelee();
  static void ShootInitFinish();
  static void ShootExitFinish();
  static void SetShootBulletTime(bool open);
  static void ShootUpdateAutoBattle();
  BOOST_DESCRIBE_CLASS(MapEventFuns, (Object), (), (), ())
};

}  // namespace client::Vorn::ShootingGame
