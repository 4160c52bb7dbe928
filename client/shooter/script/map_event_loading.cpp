#include <algorithm>

#include "client/core/threads/loom.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/level/shoot_local_data_manager.h"
#include "client/shooter/script/level_names.h"
#include "client/shooter/script/map_event_funs.h"
#include "client/shooter/script/map_event_manager.h"
#include "client/shooter/show/shoot_effect_manager.h"
#include "engine/frame/routine.h"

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

bool IsSwitch(const MapEventNodeConfig& step) {
  switch (step.doEvent) {
    case DoType::UpdateMapDynamicGroupEnable:
    case DoType::UpdateMapDynamicObstacleEnable:
    case DoType::UpdateMapDynamicViewEnable:
    case DoType::UpdateMapDynamicColliderEnable:
    case DoType::UpdateMapDynamicEnemyEnable:
    case DoType::CreateMonsterGroup: return true;
    default: return false;
  }
}

// The steps with which finished events have switched parts of the layout, in the order in which those
// have finished.
std::vector<MapEventNodeConfig> SwitchesOf(const std::vector<MapEventTriggerConfig>& events,
                                           const std::vector<int>& finished) {
  std::vector<MapEventNodeConfig> switches;
  for (int id : finished) {
    auto event = std::ranges::find(events, id, &MapEventTriggerConfig::eventId);
    if (event == events.end() || event->model.canRepeat) continue;
    std::ranges::copy_if(event->model.nodes, std::back_inserter(switches), IsSwitch);
  }
  return switches;
}

// Switches the layout as it was when the player left, once the script begins. Those events don't come
// again, and he would stand before a gate that nothing opens any more. Enemies whom they had called come
// again, too, unless he has beaten them.
engine::Routine Restore(std::vector<MapEventNodeConfig> switches, std::function<bool()> hasBegun) {
  co_await hasBegun;
  std::vector<Ref<MapDynamicUnit>> uncalled;
  for (const auto& nest : *ShootGameManager::Instance()->mapInfo->unitList) {
    if (!nest->IsOn()) uncalled.push_back(nest);
  }
  for (const MapEventNodeConfig& step : switches) {
    const auto& action = *MapEventFuns::functions().find(step.doEvent);
    engine::guarded("finished event", [&] {
      action.act(none, New<MapEventNode>(step.doEvent, action.settings(step)));
    });
  }
  const std::vector<int> unbeaten = ShootLocalDataManager::Instance()->GetUnbeatenNests();
  for (const auto& nest : uncalled) {
    if (!nest->IsOn() || std::ranges::count(unbeaten, nest->id)) continue;
    // Its enemies have all been born and gone, so an event that waits for their defeat begins.
    for (int place = 0; place < std::ssize(nest->posList); ++place)
      nest->births.push_back({.who = {}, .place = place});
  }
}

}  // namespace

void MapEventManager::LoadMapEvent(const Ref<MapEventTriggerScirptObj>& script) {
  LUA_METHOD(LoadMapEvent, script);
  currActiveEventTrigger = none;
  Ref<ShootLocalDataManager> saved = ShootLocalDataManager::Instance();
  std::vector<int> finished =
      saved->CheckNeedSave() ? saved->GetFinishEventList() : std::vector<int>();
  auto check = [this, script] {
    std::set<int> others = written_;
    for (const auto& trigger : *allTriggerList) others.insert(trigger->eventId);
    const std::string& file = script->name();
    CheckScript(file.empty() ? "The level's script" : file, *script,
                *ShootGameManager::Instance()->mapInfo, others);
  };
  // The rules may load theirs in parts, all of which are there in the next frame.
  script->name().empty() ? Loom::QueueOnMainThread({this, check}) : check();
  for (const MapEventTriggerConfig& config : script->triggers) {
    written_.insert(config.eventId);
    _eventId = std::max(_eventId, config.eventId);
    if (!config.model.canRepeat && std::ranges::count(finished, config.eventId)) continue;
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
  if (auto switches = SwitchesOf(script->triggers, finished); !switches.empty())
    engine::start(*this, Restore(std::move(switches), [this] { return !_stop; }));
  loadComplete = true;
}

}  // namespace client::Vorn::ShootingGame
