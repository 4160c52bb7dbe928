#pragma once
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "client/core/collections/live_list.h"
#include "client/core/lua/value.h"
#include "client/presentation/baked/anim_type.h"
#include "client/presentation/sound/audio_layer.h"
#include "client/shooter/characters/character_info.h"
#include "client/shooter/characters/shoot_pre_ani_action_mgr.h"
#include "engine/assets/asset.h"

namespace client::Vorn::ShootingGame {

// The script of a level. Designers write triggers. Each trigger starts an event, which goes through
// its steps, called nodes, and each node does one thing.

// What can start an event of a level's script.
enum class EMapEventTriggerType {
  None,
  Wait,  // the event starts only by its id
  ColliderEnter,
  ColliderExit,
  ObjKilled,
  EnemyGroupKilled,
  GetItem,
  CompleteTask,
  CompleteGuideStep,
  HasItem,
  TriggerHeal,       // entered while somebody is hurt
  MulColliderEnter,  // entered while the player is offered a certain event
  ReleaseSkill,
  FirstEnterLevel
};
BOOST_DESCRIBE_ENUM(EMapEventTriggerType, None, Wait, ColliderEnter, ColliderExit, ObjKilled,
                    EnemyGroupKilled, GetItem, CompleteTask, CompleteGuideStep, HasItem,
                    TriggerHeal, MulColliderEnter, ReleaseSkill, FirstEnterLevel)

// An event is offered on the fire button, or starts at once.
BOOST_DEFINE_ENUM_CLASS(EMapEventRunType, Active, passive)

BOOST_DEFINE_ENUM_CLASS(EBubbleDirection, LeftUp, LeftDown, RightUp, RightDown)
BOOST_DEFINE_ENUM_CLASS(EProgressType, OpenDoor, Collect)
BOOST_DEFINE_ENUM_CLASS(ECameraOperation, Move, Rotation, Fov, MoveAndRota, MoveAndFov, FovAndRota,
                        All)

// What a step of a level's script does.
enum class EMapEventDoType {
  WaitTime,
  WaitEventNodeComplete,
  Talk,
  Bubble,
  CollectWeapon,
  UpdateTaskProgress,
  CollectThings,
  LoseThings,
  ShowProgressBar,
  UpdateMapDynamicGroupEnable,
  UpdateMapDynamicObstacleEnable,
  UpdateMapDynamicViewEnable,
  UpdateMapDynamicColliderEnable,
  UpdateMapDynamicEnemyEnable,
  PlayDynamicViewAnim,
  UpdatePlayerControlState,
  PlayObjAnim,
  UpdateObjPosition,
  UpdateObjMoveTarget,
  GotoNode,
  ChangeTaskList,
  OpenPanel,
  ClosePanel,
  DropItem,
  SwitchAI,
  StartNewTask,
  CreateMonsterGroup,
  TriggerEventID,
  PlayMusic,
  HeadState,
  MapTips,
  GameSuccess,
  DeleteObj,
  ChangeObjCamp,
  SetObjAnimController,
  SetCameraFollow,
  SetCameraMove,
  EnableAI,
  ChangePanelShow,
  SaveBornPosition,
  ShowClickArea,
  GamePause,
  PlaySound,
  ResetFollowPos,
  ShowWeaponInfo,
  ShowMonsterInfo,
  ShowBossFeature,
  PauseLogic,
  EffectFly,
  CreatEffectById,
  EnterCollider,
  PlayBakeViewAnim,
  ReportEventPoint,
  KillAllEnemy,
  CreateBossEnemy,
  SceneItem
};
DESCRIBE_LONG_ENUM(
    EMapEventDoType,
    (WaitTime, WaitEventNodeComplete, Talk, Bubble, CollectWeapon, UpdateTaskProgress,
     CollectThings, LoseThings, ShowProgressBar, UpdateMapDynamicGroupEnable,
     UpdateMapDynamicObstacleEnable, UpdateMapDynamicViewEnable, UpdateMapDynamicColliderEnable,
     UpdateMapDynamicEnemyEnable, PlayDynamicViewAnim, UpdatePlayerControlState, PlayObjAnim,
     UpdateObjPosition, UpdateObjMoveTarget, GotoNode, ChangeTaskList, OpenPanel, ClosePanel,
     DropItem, SwitchAI, StartNewTask, CreateMonsterGroup, TriggerEventID, PlayMusic, HeadState),
    (MapTips, GameSuccess, DeleteObj, ChangeObjCamp, SetObjAnimController, SetCameraFollow,
     SetCameraMove, EnableAI, ChangePanelShow, SaveBornPosition, ShowClickArea, GamePause,
     PlaySound, ResetFollowPos, ShowWeaponInfo, ShowMonsterInfo, ShowBossFeature, PauseLogic,
     EffectFly, CreatEffectById, EnterCollider, PlayBakeViewAnim, ReportEventPoint, KillAllEnemy,
     CreateBossEnemy, SceneItem))

// The settings of all kinds of steps in a script; each kind uses a few of them
// (MapEventFuns::functions tells which).
struct MapEventNodeConfig {
  float timeElapsed = 0;
  EMapEventDoType doEvent{};
  float Wait_Time = 0;
  int WaitNode_Complete = 0, Talk_ID = 0, Bubble_ID = 0, Bubble_NPC_ID = 0;
  EBubbleDirection Bubble_Direction{};
  int CollectWeapon_WeaponId = 0, UpdateTaskProgress_TaskId = 0, UpdateTaskProgress_UpdateNum = 1;
  int CollectThings_ItemId = 0, CollectThings_ItemNum = 1, LoseThings_ItemId = 0;
  int LoseThings_ItemNum = 1;
  EProgressType ShowProgressBar_Type{};
  int ShowProgressBar_ID = 0, ShowProgressBar_Duration = 0;
  engine::Vec3 ShowProgressBar_Offset;
  int DynamicEnableGroup_ID = 0;
  bool DynamicEnableGroup_Status = false;
  int DynamicEnableObstacle_ID = 0;
  bool DynamicEnableObstacle_Status = false;
  int DynamicEnableView_ID = 0;
  bool DynamicEnableView_Status = false;
  int DynamicEnableCollider_ID = 0;
  bool DynamicEnableCollider_Status = false;
  int DynamicEnableEnemy_ID = 0;
  bool DynamicEnableEnemy_Status = false;
  int BossFenceId = 0, BossFenceSide = 0, DynamicAniView_ID = 0;
  ShootPreAniType DynamicAniView_Status{};
  bool DynamicAniView_Finish = false, LimitPlayer = false;
  int PlayObj_ID = 0;
  std::string PlayObjAni_Path;
  bool PlayObjAni_Enable = false;
  int RotaObj_ID = 0;
  engine::Vec3 RotaObjToRota;
  int MoveObj_ID = 0;
  engine::Vec3 MoveObjToPos;
  int GotoIndex = 0;
  std::vector<int> TaskIdList;
  std::string PanelName;
  int PanelParam = 0;
  std::string ClosePanelName;
  int ObjID = 0, AIPath = 0;
  ECamp CampType{};
  int DropEventId = 0, DropGroupId = 0, DropWeaponId = 0, TaskID = 0, MonsterGroupID = 0;
  bool MonsterGroupOpen = false;
  int TriggerEvent_ID = 0;
  EAudioLayer MusicType{};
  bool MusicPlay = false;
  std::string MusicPath;
  bool MusicLoop = false, ShowState = false;
  int StateID = 0, StateType = 0;
  engine::Vec3 StateOffset;
  int DelObj_ID = 0;
  bool Enable_AI = false;
  std::string ObjAnimControllerPath;
  bool BCamFollow = false;
  ECameraOperation CameraOperationType{};
  float CameraDuration = 0;
  engine::Vec3 CameraTargetPos, CameraTargetRota;
  float CameraTargetFov = 0;
  std::string MapTipsStr;
  engine::Vec3 BornPosition;
  engine::Vec2 PicSize;
  std::string MonsterName, MonsterIcon, MonsterDesc, BossName, BossSkill1, BossSkill2, BossSkill3;
  float CameraSpeed = 0;
  int EffectId = 0;
  AnimType BakeAnimType{};
  std::string slip() const;
  static constexpr engine::Limit limits[] = {
      {"Wait_Time", 0}, {"ShowProgressBar_Duration", 0}, {"CameraDuration", 0}};
  DESCRIBE_LONG(MapEventNodeConfig, (),
                (timeElapsed, doEvent, Wait_Time, WaitNode_Complete, Talk_ID, Bubble_ID,
                 Bubble_NPC_ID, Bubble_Direction, CollectWeapon_WeaponId, UpdateTaskProgress_TaskId,
                 UpdateTaskProgress_UpdateNum, CollectThings_ItemId, CollectThings_ItemNum,
                 LoseThings_ItemId, LoseThings_ItemNum, ShowProgressBar_Type, ShowProgressBar_ID,
                 ShowProgressBar_Duration, ShowProgressBar_Offset, DynamicEnableGroup_ID,
                 DynamicEnableGroup_Status, DynamicEnableObstacle_ID, DynamicEnableObstacle_Status,
                 DynamicEnableView_ID, DynamicEnableView_Status, DynamicEnableCollider_ID,
                 DynamicEnableCollider_Status, DynamicEnableEnemy_ID, DynamicEnableEnemy_Status,
                 BossFenceId, BossFenceSide, DynamicAniView_ID, DynamicAniView_Status,
                 DynamicAniView_Finish, LimitPlayer, PlayObj_ID, PlayObjAni_Path, PlayObjAni_Enable,
                 RotaObj_ID, RotaObjToRota, MoveObj_ID, MoveObjToPos, GotoIndex, TaskIdList),
                (PanelName, PanelParam, ClosePanelName, ObjID, AIPath, CampType, DropEventId,
                 DropGroupId, DropWeaponId, TaskID, MonsterGroupID, MonsterGroupOpen,
                 TriggerEvent_ID, MusicType, MusicPlay, MusicPath, MusicLoop, ShowState, StateID,
                 StateType, StateOffset, DelObj_ID, Enable_AI, ObjAnimControllerPath, BCamFollow,
                 CameraOperationType, CameraDuration, CameraTargetPos, CameraTargetRota,
                 CameraTargetFov, MapTipsStr, BornPosition, PicSize, MonsterName, MonsterIcon,
                 MonsterDesc, BossName, BossSkill1, BossSkill2, BossSkill3, CameraSpeed, EffectId,
                 BakeAnimType))
};

struct MapEventModelConfig {
  EMapEventRunType runType{};
  int weight = 0;
  std::string triggerImagePath, clickAudioPath;
  std::vector<MapEventNodeConfig> nodes;
  bool canInterrupt = false, canRepeat = false;
};
BOOST_DESCRIBE_STRUCT(MapEventModelConfig, (),
                      (runType, weight, triggerImagePath, clickAudioPath, nodes, canInterrupt,
                       canRepeat))

struct MapEventTriggerConfig {
  std::string eventName;
  bool Foldout = true, NodeFoldout = true;
  int eventId = 0;
  EMapEventTriggerType triggerType{};
  int ColliderEnter_ColliderId = 0, ColliderExit_ColliderId = 0, ColliderEnter_ObjId = 0,
      ColliderExit_ObjId = 0;
  int ObjKilled_ObjId = 0, EnemyGroupKilled_GroupId = 0, GetItem_ItemId = 0,
      CompleteTask_TaskId = 0, CompleteGuideStep_StepIndex = 0;
  MapEventModelConfig model;
  std::string slip() const;
};
BOOST_DESCRIBE_STRUCT(MapEventTriggerConfig, (),
                      (eventName, Foldout, NodeFoldout, eventId, triggerType,
                       ColliderEnter_ColliderId, ColliderExit_ColliderId, ColliderEnter_ObjId,
                       ColliderExit_ObjId, ObjKilled_ObjId, EnemyGroupKilled_GroupId,
                       GetItem_ItemId, CompleteTask_TaskId, CompleteGuideStep_StepIndex, model))

class MapEventTriggerScirptObj : public engine::Record {
 public:
  std::vector<MapEventTriggerConfig> triggers;
  BOOST_DESCRIBE_CLASS(MapEventTriggerScirptObj, (engine::Record), (triggers), (), ())
};

// The records below are those of a running script. They are made of the ones above when a level
// loads, and by code for things that lie on the ground.

// A step of an event. Whoever finishes the step, such as the rules, sets `isComplete`.
class MapEventNode : public Object {
 public:
  MapEventNode() = default;
  MapEventNode(EMapEventDoType doEvent, const Args& eveParams);
  void SetData(EMapEventDoType doType, const Args& params);

  EMapEventDoType doEvent{};
  bool isStart = false, isComplete = false;
  Args eveParams;
  BOOST_DESCRIBE_CLASS(MapEventNode, (Object), (doEvent, isStart, isComplete, eveParams), (), ())
};

class MapEventModel : public Object {
 public:
  MapEventModel() = default;
  MapEventModel(const std::vector<Ref<MapEventNode>>& nodes, int weight, EMapEventRunType runType,
                const std::string& triggerImagePath, bool canInterrupt, bool canRepeat,
                const std::string& clickAudioPath);
  void Reset();
  void ResetPartNodes(int start, int end);  // resets the nodes `start` to `end`, both included

  EMapEventRunType runType{};
  int weight = 0;  // the player is offered the heaviest of several events
  std::string triggerImagePath, clickAudioPath;
  Ref<LiveList<Ref<MapEventNode>>> nodes = New<LiveList<Ref<MapEventNode>>>();
  bool canInterrupt = false, canRepeat = false;
  BOOST_DESCRIBE_CLASS(MapEventModel, (Object),
                       (runType, weight, triggerImagePath, clickAudioPath, nodes, canInterrupt,
                        canRepeat),
                       (), ())
};

class MapEventTrigger : public Object {
 public:
  MapEventTrigger() = default;
  MapEventTrigger(int eventId, EMapEventTriggerType triggerType, const Ref<MapEventModel>& model);
  void SetTriggerParams(const Args& params);

  int eventId = 0;
  EMapEventTriggerType triggerType{};
  Args triggerParams;
  Ref<MapEventModel> model = New<MapEventModel>();
  bool autoRemove = false;
  BOOST_DESCRIBE_CLASS(MapEventTrigger, (Object),
                       (eventId, triggerType, triggerParams, model, autoRemove), (), ())
};

// Whom a scene has, by the ids that the script gives them. It may go on in events to which it leads.
struct SceneCast {
  std::set<int> stilled;  // whoever stands still for it, and would act without it
  std::set<int> tied;     // whoever stands still until a step of the script lets him act
  std::set<std::pair<int, std::string>> gestures;  // those under way
};

// An event of the script that is running.
class MapEventObj : public Object {
 public:
  MapEventObj() = default;
  MapEventObj(int eventId, const Ref<MapEventModel>& model);

  int eventId = 0;
  Ref<MapEventModel> model = New<MapEventModel>();
  float waitTime = 0, timeElapsed = 0;  // seconds of waiting, and since the event began
  int times = 0;
  float timeScale = 1;
  SceneCast cast;
  int next = 0;  // the event to which it has led last
  BOOST_DESCRIBE_CLASS(MapEventObj, (Object),
                       (eventId, model, waitTime, timeElapsed, times, timeScale), (), ())
};

}  // namespace client::Vorn::ShootingGame
