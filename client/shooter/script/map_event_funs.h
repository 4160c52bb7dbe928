#pragma once
#include "client/core/collections/ordered_map.h"
#include "client/shooter/script/map_event_records.h"

namespace client::Vorn::ShootingGame {

// What the nodes of a level's script do. Each is called once, and sets the node's `isComplete` when its step is done:
// at once, later, or the rules do it, who get the node with the notice. Some never end.
class MapEventFuns : public Object {
 public:
  using MapEventFun = Delegate<void(Ref<MapEventObj>, Ref<MapEventNode>)>;
  // What a kind of node does, unless the manager itself does it, and which settings it gets for that, in this order.
  struct Action {
    MapEventFun act;
    Args (*settings)(const MapEventNodeConfig& step);
  };
  static const OrderedMap<EMapEventDoType, Action>& functions();

  using Act = void(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  // Notices (map_event_funs.cpp).
  static Act ClosePanel, ShowHeadState, EffectFly, Talk, BubbleDialog, OpenPanel, ChangePanelShow,
      ShowProgressBar, MapTips, ShowClickArea, ShowWeaponInfo, ShowMonsterInfo, EnterCollider,
      ReportEventPoint, CollectWeapon, CollectThings, UpdateTaskProgress, StartNewTask, GameSuccess;
  // What changes the level (map_event_funs_world.cpp).
  static Act UpdateMapDynamicGroupEnable, UpdateMapDynamicObstacleEnable,
      UpdateMapDynamicViewEnable, UpdateMapDynamicColliderEnable, UpdateMapDynamicEnemyEnable,
      CreateMonsterGroup, ActivateMapEnemyGroup, PlayDynamicViewAnim, PlayBakeViewAnim,
      PlayUnitAnim, UpdateObjPosition, UpdateObjMoveTarget, SetObjAnimController, EnableAI,
      ChangeObjCamp, SwitchAI, DeleteObj, PlayEffect, UpdatePlayerControlState, KillAllEnemy,
      CreateEnemyByPlayerRelativePos, DropItem, SceneItem, StartEventById, PauseLogic, GamePause,
      SaveBornPosition, SetCameraFollow, SetCameraMove, ResetFollowPos, ShowBossFeature, PlayVoice,
      PlayMusic;
  // For the rules to fill.
  static Act ControlUnitMoveTo, CreateFence;
  static void LoseThings();
  static void FinishEvent();

  // Other notices.
  static void ClickShootMelee();
  static void ShootInitFinish();
  static void ShootExitFinish();
  static void SetShootBulletTime(bool open);
  static void ShootUpdateAutoBattle();
  BOOST_DESCRIBE_CLASS(MapEventFuns, (Object), (), (), ())
};

}  // namespace client::Vorn::ShootingGame
