#include <algorithm>

#include "client/core/logger.h"
#include "client/shooter/level/shoot_local_data_manager.h"
#include "client/shooter/script/map_event_manager.h"

namespace client::Vorn::ShootingGame {

using DoType = EMapEventDoType;
using TriggerType = EMapEventTriggerType;

namespace {

// Which settings each kind of node gets, in the order in which its action reads them.
Args ParamsOf(const MapEventNodeConfig& c) {
  switch (c.doEvent) {
    case DoType::WaitTime: return {c.Wait_Time};
    case DoType::WaitEventNodeComplete: return {c.WaitNode_Complete};
    case DoType::Talk: return {c.Talk_ID};
    case DoType::Bubble: return {c.Bubble_ID, c.Bubble_NPC_ID, c.Bubble_Direction, c.StateOffset};
    case DoType::CollectWeapon: return {c.CollectWeapon_WeaponId};
    case DoType::UpdateTaskProgress:
      return {c.UpdateTaskProgress_TaskId, c.UpdateTaskProgress_UpdateNum};
    case DoType::CollectThings: return {c.CollectThings_ItemId, c.CollectThings_ItemNum};
    case DoType::LoseThings: return {c.LoseThings_ItemId, c.LoseThings_ItemNum};
    case DoType::ShowProgressBar:
      return {c.ShowProgressBar_Type, c.ShowProgressBar_ID, c.ShowProgressBar_Duration,
              c.ShowProgressBar_Offset};
    case DoType::UpdateMapDynamicGroupEnable:
      return {c.DynamicEnableGroup_ID, c.DynamicEnableGroup_Status};
    case DoType::UpdateMapDynamicObstacleEnable:
      return {c.DynamicEnableObstacle_ID, c.DynamicEnableObstacle_Status};
    case DoType::UpdateMapDynamicViewEnable:
      return {c.DynamicEnableView_ID, c.DynamicEnableView_Status};
    case DoType::UpdateMapDynamicColliderEnable:
      return {c.DynamicEnableCollider_ID, c.DynamicEnableCollider_Status};
    case DoType::UpdateMapDynamicEnemyEnable:
      return {c.DynamicEnableEnemy_ID, c.DynamicEnableEnemy_Status};
    case DoType::PlayDynamicViewAnim:
      return {c.DynamicAniView_ID, c.DynamicAniView_Status, c.DynamicAniView_Finish};
    case DoType::UpdatePlayerControlState: return {c.LimitPlayer};
    case DoType::PlayObjAnim: return {c.PlayObj_ID, c.PlayObjAni_Path, c.PlayObjAni_Enable};
    case DoType::UpdateObjPosition: return {c.RotaObj_ID, c.RotaObjToRota};
    case DoType::UpdateObjMoveTarget: return {c.MoveObj_ID, c.MoveObjToPos};
    case DoType::GotoNode: return {c.GotoIndex};
    case DoType::ChangeTaskList: return {c.TaskIdList};
    case DoType::OpenPanel: return {c.PanelName, c.PanelParam};
    case DoType::ClosePanel: return {c.ClosePanelName};
    case DoType::DropItem: return {c.DropEventId, c.DropGroupId, c.DropWeaponId};
    case DoType::SwitchAI: return {c.ObjID, c.AIPath, c.CampType};
    case DoType::StartNewTask: return {c.TaskID};
    case DoType::CreateMonsterGroup: return {c.MonsterGroupID, c.MonsterGroupOpen};
    case DoType::TriggerEventID: return {c.TriggerEvent_ID};
    case DoType::PlayMusic: return {c.MusicType, c.MusicPlay, c.MusicPath, c.MusicLoop};
    case DoType::HeadState: return {c.ShowState, c.StateID, c.StateType, c.StateOffset};
    case DoType::MapTips: return {c.MapTipsStr};
    case DoType::GameSuccess: return {};
    case DoType::DeleteObj: return {c.DelObj_ID, c.CameraDuration};
    case DoType::ChangeObjCamp: return {c.DelObj_ID, c.CampType};
    case DoType::SetObjAnimController: return {c.DelObj_ID, c.ObjAnimControllerPath};
    case DoType::SetCameraFollow: return {c.BCamFollow};
    case DoType::SetCameraMove:
      return {c.CameraOperationType, c.CameraDuration, c.CameraTargetPos, c.CameraTargetRota,
              c.CameraTargetFov};
    case DoType::EnableAI: return {c.DelObj_ID, c.Enable_AI};
    case DoType::ChangePanelShow: return {c.PanelName, c.PanelParam};
    case DoType::SaveBornPosition: return {c.BornPosition};
    case DoType::ShowClickArea: return {c.StateID, c.StateOffset, c.PicSize, c.TriggerEvent_ID};
    case DoType::GamePause: return {};
    case DoType::PlaySound: return {c.MusicPath};
    case DoType::ResetFollowPos: return {c.CameraSpeed};
    case DoType::ShowWeaponInfo:
      return {c.StateID, c.StateOffset, engine::Vec3{c.PicSize.x, c.PicSize.y, 0},
              c.TriggerEvent_ID, c.CollectWeapon_WeaponId};
    case DoType::ShowMonsterInfo: return {c.MonsterName, c.MonsterIcon, c.MonsterDesc};
    case DoType::ShowBossFeature:
      return {c.CameraSpeed,
              c.CameraTargetPos,
              c.CameraTargetRota,
              c.CameraDuration,
              c.DynamicEnableGroup_ID,
              c.BossName,
              c.BossSkill1,
              c.BossSkill2,
              c.BossSkill3};
    case DoType::PauseLogic: return {c.MonsterGroupOpen};
    case DoType::EffectFly: return {c.PanelName, c.BossName, c.BornPosition, c.StateType};
    case DoType::CreatEffectById: return {c.DelObj_ID, c.EffectId, c.StateOffset, c.MusicPath};
    case DoType::PlayBakeViewAnim: return {c.DynamicAniView_ID, c.BakeAnimType};
    case DoType::ReportEventPoint: return {c.MonsterName};
    case DoType::KillAllEnemy: return {};
    case DoType::CreateBossEnemy: return {c.DynamicEnableEnemy_ID, c.BossFenceId, c.BossFenceSide};
    case DoType::SceneItem: return {c.DelObj_ID, c.MoveObjToPos};
    case DoType::EnterCollider: break;  // only code makes these
  }
  return {};
}

Args ParamsOf(const MapEventTriggerConfig& c) {
  switch (c.triggerType) {
    case TriggerType::ColliderEnter:
    case TriggerType::TriggerHeal: return {c.ColliderEnter_ColliderId, c.ColliderEnter_ObjId};
    case TriggerType::ColliderExit: return {c.ColliderExit_ColliderId, c.ColliderExit_ObjId};
    case TriggerType::ObjKilled: return {c.ObjKilled_ObjId};
    case TriggerType::EnemyGroupKilled: return {c.EnemyGroupKilled_GroupId};
    case TriggerType::GetItem: return {c.GetItem_ItemId};
    case TriggerType::CompleteTask: return {c.CompleteTask_TaskId};
    case TriggerType::CompleteGuideStep: return {c.CompleteGuideStep_StepIndex};
    default: return {};
  }
}

// Why this step can never be done; empty for a good one.
std::string FaultOf(const MapEventNodeConfig& step, int place) {
  switch (step.doEvent) {
    case DoType::WaitEventNodeComplete:
      return step.WaitNode_Complete < 0 || step.WaitNode_Complete >= place
                 ? "waits for step " + std::to_string(step.WaitNode_Complete) +
                       ", which doesn't come before it"
                 : "";
    case DoType::GotoNode:
      return step.GotoIndex >= place ? "goes on at a later step, where it never gets" : "";
    case DoType::CreateBossEnemy: return step.BossFenceId == 0 ? "has a boss without a fence" : "";
    default: return "";
  }
}
void Check(const MapEventTriggerConfig& event) {
  for (int place = 0; place < std::ssize(event.model.nodes); ++place) {
    std::string fault = FaultOf(event.model.nodes[place], place);
    if (fault.empty()) continue;
    Logger::LogError("Event " + std::to_string(event.eventId) + " never ends: its step " +
                     std::to_string(place) + " " + fault);
  }
}

}  // namespace

void MapEventManager::LoadMapEvent(const Ref<MapEventTriggerScirptObj>& script) {
  LUA_METHOD(LoadMapEvent, script);
  currActiveEventTrigger = none;
  Ref<ShootLocalDataManager> saved = ShootLocalDataManager::Instance();
  std::vector<int> finished =
      saved->CheckNeedSave() ? saved->GetFinishEventList() : std::vector<int>();
  for (const MapEventTriggerConfig& config : script->triggers) {
    written_.insert(config.eventId);
    _eventId = std::max(_eventId, config.eventId);
    if (!config.model.canRepeat && std::ranges::count(finished, config.eventId)) continue;
    Check(config);
    const MapEventModelConfig& event = config.model;
    std::vector<Ref<MapEventNode>> nodes;
    for (const MapEventNodeConfig& node : event.nodes) {
      nodes.push_back(New<MapEventNode>(node.doEvent, ParamsOf(node)));
      if (node.doEvent == DoType::DropItem) _eventId = std::max(_eventId, node.DropEventId);
    }
    auto model = New<MapEventModel>(nodes, event.weight, event.runType, event.triggerImagePath,
                                    event.canInterrupt, event.canRepeat, event.clickAudioPath);
    auto trigger = New<MapEventTrigger>(config.eventId, config.triggerType, model);
    trigger->SetTriggerParams(ParamsOf(config));
    allTriggerList->push_back(trigger);
  }
  loadComplete = true;
}

}  // namespace client::Vorn::ShootingGame
