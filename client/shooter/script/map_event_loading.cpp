#include <algorithm>

#include "client/core/logger.h"
#include "client/shooter/layout/dynamic_objects.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/level/shoot_local_data_manager.h"
#include "client/shooter/script/map_event_funs.h"
#include "client/shooter/script/map_event_manager.h"
#include "client/shooter/show/shoot_effect_manager.h"

namespace client::Vorn::ShootingGame {

using DoType = EMapEventDoType;
using TriggerType = EMapEventTriggerType;

namespace {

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

// Why a step of a script can never be done; empty for a good one.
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
// Whether a trigger waits for an area or a group of enemies that the layout lacks.
bool WaitsInVain(TriggerType type, int id) {
  Ref<MapInfo> map = ShootGameManager::Instance()->mapInfo;
  switch (type) {
    case TriggerType::ColliderEnter:
    case TriggerType::ColliderExit:
    case TriggerType::TriggerHeal: return !FirstWithId(map->colliderList, id);
    case TriggerType::EnemyGroupKilled:
      return !FirstWithId(map->unitList, id, &MapDynamicUnit::unitGroupId);
    default: return false;
  }
}
void Check(const MapEventTriggerConfig& event) {
  Args params = ParamsOf(event);
  if (!params.empty() && WaitsInVain(event.triggerType, params.Get<int>(0))) {
    Logger::LogError("Event " + std::to_string(event.eventId) + " never begins: it waits for " +
                     std::to_string(params.Get<int>(0)) + ", which the layout lacks");
  }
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
      const auto* action = MapEventFuns::functions().find(node.doEvent);
      nodes.push_back(New<MapEventNode>(node.doEvent, action ? action->settings(node) : Args()));
      ShootEffectManager::Instance()->PrepareByIds({node.EffectId, node.BossFenceId});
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
