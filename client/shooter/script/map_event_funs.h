#pragma once
#include "client/core/collections/ordered_map.h"
#include "client/shooter/script/map_event_records.h"

namespace client::Vorn::ShootingGame {

// What the steps of a level's script do. Each function is called once for a step, and sets the
// step's `isComplete` when it is done: at once, later, or the rules do so, who get the step with
// the notice. Some steps never end.
class MapEventFuns : public Object {
 public:
  using MapEventFun = Delegate<void(Ref<MapEventObj>, Ref<MapEventNode>)>;
  // What a kind of step does, unless the manager itself does it, and the settings that it gets for
  // that, in this order.
  struct Action {
    MapEventFun act;
    Args (*settings)(const MapEventNodeConfig& step);
  };
  static const OrderedMap<EMapEventDoType, Action>& functions();

  using Act = void(const Ref<MapEventObj>& eventObj, const Ref<MapEventNode>& node);
  // Steps that are mostly notices for the rules (map_event_funs.cpp).
  static Act ClosePanel, ShowHeadState, EffectFly, Talk, BubbleDialog, OpenPanel, ChangePanelShow,
      ShowProgressBar, MapTips, ShowClickArea, ShowWeaponInfo, ShowMonsterInfo, EnterCollider,
      ReportEventPoint, CollectWeapon, CollectThings, UpdateTaskProgress, StartNewTask, GameSuccess;
  // Steps that change the level (map_event_funs_world.cpp).
  static Act UpdateMapDynamicGroupEnable, UpdateMapDynamicObstacleEnable,
      UpdateMapDynamicViewEnable, UpdateMapDynamicColliderEnable, UpdateMapDynamicEnemyEnable,
      CreateMonsterGroup, ActivateMapEnemyGroup, PlayDynamicViewAnim, PlayBakeViewAnim,
      PlayUnitAnim, UpdateObjPosition, UpdateObjMoveTarget, SetObjAnimController, EnableAI,
      ChangeObjCamp, SwitchAI, DeleteObj, PlayEffect, UpdatePlayerControlState, KillAllEnemy,
      CreateEnemyByPlayerRelativePos, DropItem, SceneItem, StartEventById, PauseLogic, GamePause,
      SaveBornPosition, SetCameraFollow, SetCameraMove, ResetFollowPos, ShowBossFeature, PlayVoice,
      PlayMusic;
  // Steps of a script that do nothing; there for rules that replace them.
  static Act ControlUnitMoveTo, CreateFence;
  static void LoseThings();
  static void FinishEvent();

  // Notices for the rules that are no steps of a script.
  static void ClickShootMelee();
  static void ShootInitFinish();
  static void ShootExitFinish();
  static void SetShootBulletTime(bool open);
  static void ShootUpdateAutoBattle();
  BOOST_DESCRIBE_CLASS(MapEventFuns, (Object), (), (), ())
};

}  // namespace client::Vorn::ShootingGame
