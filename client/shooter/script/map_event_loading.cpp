#include <algorithm>

#include "client/core/slips.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/level/shoot_local_data_manager.h"
#include "client/shooter/script/level_names.h"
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

// The settings of a step that its action doesn't take, since they belong to another one.
std::string UselessIn(const MapEventNodeConfig& step, const MapEventFuns::Action& action) {
  const MapEventNodeConfig plain;
  std::string names;
  boost::mp11::mp_for_each<engine::Fields<MapEventNodeConfig>>([&](auto field) {
    if (step.*field.pointer == plain.*field.pointer) return;
    MapEventNodeConfig one;
    one.*field.pointer = step.*field.pointer;
    const bool isTaken =
        one.doEvent != plain.doEvent || action.settings(one) != action.settings(plain);
    if (!isTaken) names += (names.empty() ? "" : ", ") + std::string(field.name);
  });
  return names;
}

}  // namespace

void MapEventManager::LoadMapEvent(const Ref<MapEventTriggerScirptObj>& script) {
  LUA_METHOD(LoadMapEvent, script);
  currActiveEventTrigger = none;
  Ref<ShootLocalDataManager> saved = ShootLocalDataManager::Instance();
  std::vector<int> finished =
      saved->CheckNeedSave() ? saved->GetFinishEventList() : std::vector<int>();
  std::set<int> others = written_;
  for (const auto& trigger : *allTriggerList) others.insert(trigger->eventId);
  const std::string& file = script->name();
  CheckScript(file.empty() ? "The level's script" : file, *script,
              *ShootGameManager::Instance()->mapInfo, others);
  for (const MapEventTriggerConfig& config : script->triggers) {
    written_.insert(config.eventId);
    _eventId = std::max(_eventId, config.eventId);
    if (!config.model.canRepeat && std::ranges::count(finished, config.eventId)) continue;
    const MapEventModelConfig& event = config.model;
    std::vector<Ref<MapEventNode>> nodes;
    for (const MapEventNodeConfig& node : event.nodes) {
      const auto* action = MapEventFuns::functions().find(node.doEvent);
      nodes.push_back(New<MapEventNode>(node.doEvent, action ? action->settings(node) : Args()));
      if (const std::string names = action ? UselessIn(node, *action) : ""; !names.empty())
        TellDoubt(file + ", event " + std::to_string(config.eventId) + ": " +
                  engine::enumName(node.doEvent) + " doesn't take " + names);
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
