#include <algorithm>

#include "client/core/logger.h"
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

Args SettingsOf(const MapEventNodeConfig& step) {
  const auto* action = MapEventFuns::functions().find(step.doEvent);
  return action ? action->settings(step) : Args();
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
// The area, or the group of enemies, for which it waits though the layout lacks it.
std::optional<int> AwaitedInVain(const MapEventTriggerConfig& event) {
  Ref<MapInfo> map = ShootGameManager::Instance()->mapInfo;
  auto missing = [](const auto& objects, auto which, int id) {
    for (const auto& object : *objects) {
      if ((*object).*which == id) return std::optional<int>();
    }
    return std::optional(id);
  };
  switch (event.triggerType) {
    case TriggerType::ColliderEnter:
    case TriggerType::TriggerHeal:
      return missing(map->colliderList, &MapDynamicCollider::id, event.ColliderEnter_ColliderId);
    case TriggerType::ColliderExit:
      return missing(map->colliderList, &MapDynamicCollider::id, event.ColliderExit_ColliderId);
    case TriggerType::EnemyGroupKilled:
      return missing(map->unitList, &MapDynamicUnit::unitGroupId, event.EnemyGroupKilled_GroupId);
    default: return {};
  }
}
void Check(const MapEventTriggerConfig& event) {
  if (auto id = AwaitedInVain(event)) {
    Logger::LogError("Event " + std::to_string(event.eventId) + " never begins: it waits for " +
                     std::to_string(*id) + ", which the layout lacks");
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
      nodes.push_back(New<MapEventNode>(node.doEvent, SettingsOf(node)));
      for (int id : {node.EffectId, node.BossFenceId}) {
        auto effects = ShootEffectManager::Instance();
        if (auto look = id > 0 ? effects->GetEffectInfoByConfigId(id) : none)
          effects->Prepare(look->prefabPath);  // the first one is seen at once
      }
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
