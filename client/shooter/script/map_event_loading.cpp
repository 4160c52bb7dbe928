#include <algorithm>

#include "client/core/threads/loom.h"
#include "client/shooter/layout/dynamic_objects.h"
#include "client/shooter/layout/dynamic_obstacle_manager.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/level/shoot_local_data_manager.h"
#include "client/shooter/script/level_names.h"
#include "client/shooter/script/map_event_funs.h"
#include "client/shooter/script/map_event_manager.h"
#include "client/shooter/script/player_loans.h"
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

bool IsSwitch(DoType step) {
  switch (step) {
    case DoType::UpdateMapDynamicGroupEnable:
    case DoType::UpdateMapDynamicObstacleEnable:
    case DoType::UpdateMapDynamicViewEnable:
    case DoType::UpdateMapDynamicColliderEnable:
    case DoType::UpdateMapDynamicEnemyEnable:
    case DoType::CreateMonsterGroup: return true;
    default: return false;
  }
}

// Switches a boss's nest on, without his introduction.
void Call(const Ref<MapDynamicUnit>& nest) {
  if (nest) nest->isEnable = nest->isActivie = true;
}

// What a script's events had done to the level when the player left.
struct Past {
  Ref<MapEventTriggerScirptObj> script;
  std::vector<int> finished;
  std::vector<Ref<MapDynamicUnit>> beaten = {};  // nests that events had called

  // Does it again for a finished event. Those that it had started and that may repeat belong to it.
  void Redo(int id, int depth = 0) const {
    auto event = std::ranges::find(script->triggers, id, &MapEventTriggerConfig::eventId);
    if (event == script->triggers.end() || event->model.canRepeat != (depth > 0)) return;
    for (const MapEventNodeConfig& step : event->model.nodes) {
      engine::guarded("finished event", [&] { Redo(step, depth); });
      EmptyCalled();
    }
  }
  void Redo(const MapEventNodeConfig& step, int depth) const {
    const auto& nests = ShootGameManager::Instance()->mapInfo->unitList;
    switch (step.doEvent) {
      case DoType::CreateBossEnemy: return Call(FirstWithId(nests, step.DynamicEnableEnemy_ID));
      case DoType::ShowBossFeature:
        return Call(FirstWithId(nests, step.DynamicEnableGroup_ID, &MapDynamicObject::groupId));
      case DoType::ShowClickArea:  // the rules have started the event when the player clicked
      case DoType::TriggerEventID: return GoOn(step.TriggerEvent_ID, depth + 1);
      default:
        if (!IsSwitch(step.doEvent)) return;
        const auto& action = *MapEventFuns::functions().find(step.doEvent);
        action.act(none, New<MapEventNode>(step.doEvent, action.settings(step)));
    }
  }
  // Once a beaten nest is called, its enemies have all been born and gone, so an event that waits for
  // their defeat begins. A later step may shut it again.
  void EmptyCalled() const {
    for (const auto& nest : beaten) {
      if (!nest->IsOn() || nest->isCreated()) continue;
      for (int place = 0; place < std::ssize(nest->posList); ++place)
        nest->births.push_back({.who = {}, .place = place});
    }
  }
  // Whether a running event has to do the step again, since nothing stores what it did.
  bool IsForgotten(const MapEventNodeConfig& step) const {
    switch (step.doEvent) {
      case DoType::CreateBossEnemy:  // with his fence
        return !std::ranges::count(beaten, step.DynamicEnableEnemy_ID, &MapDynamicUnit::id);
      case DoType::CollectWeapon:
      case DoType::DropItem:
      case DoType::SceneItem:
      case DoType::DeleteObj:
      case DoType::UpdateObjPosition:
      case DoType::UpdateObjMoveTarget:
      case DoType::SetObjAnimController:
      case DoType::ChangeObjCamp:
      case DoType::SwitchAI:
      case DoType::EnableAI:
      case DoType::PlayMusic: return true;
      default: return false;
    }
  }
  // Goes on with an event, or begins it if a finished one had just started it.
  void GoOn(int id, int depth) const {
    constexpr int deepest = 10;  // events may start each other in a circle
    auto events = MapEventManager::Instance();
    if (depth > deepest || events->runEventDict.contains(id)) return;
    const auto event = std::ranges::find(script->triggers, id, &MapEventTriggerConfig::eventId);
    std::vector<int> done;
    if (std::vector<int>* steps = events->left.find(id)) {
      if (event == script->triggers.end()) return;  // it belongs to another part of the script
      done = std::move(*steps);
      events->left.erase(id);
    } else if (std::ranges::count(finished, id)) {
      return Redo(id, depth);
    }
    // The rules may hold it back.
    if (!events->TriggerWaitEvent(id) || !events->runEventDict.contains(id)) return;
    const Ref<MapEventModel> running = (*events->runEventDict.find(id))->model;
    for (size_t number : done) {
      if (number > std::min(event->model.nodes.size(), running->nodes->size())) return;
      const MapEventNodeConfig& step = event->model.nodes[number - 1];
      (*running->nodes)[number - 1]->isComplete = !IsForgotten(step);
      engine::guarded("finished step", [&] { Redo(step, depth); });
      EmptyCalled();
    }
  }
};

// Makes the level what it was when the player left, before its script begins. Finished events don't come
// again, and he would stand before a gate that nothing opens any more. Enemies whom they had called come
// again, too, unless he has beaten them.
void Restore(Past past) {
  Ref<ShootLocalDataManager> saved = ShootLocalDataManager::Instance();
  const std::vector<int> beaten = saved->GetRecord(saved->beatenNests);
  for (const auto& nest : *ShootGameManager::Instance()->mapInfo->unitList) {
    if (!nest->IsOn() && std::ranges::count(beaten, nest->id)) past.beaten.push_back(nest);
  }
  auto events = MapEventManager::Instance();
  for (int id : past.finished) past.Redo(id);
  for (const auto& [id, steps] : events->left) past.GoOn(id, 0);
  // A finished event may have opened a gate that a running one had shut before.
  const std::vector<int> open = saved->GetRecord(saved->openGates);
  const bool isShutIn = !saved->GetRecord(saved->leftAt).empty();
  for (const auto& gate : *ShootGameManager::Instance()->mapInfo->obstacleList) {
    gate->wasOpen |= isShutIn;  // it may still be shut when the level is stored again
    if (gate->IsOn() && std::ranges::count(open, gate->id))
      DynamicObstacleManager::Instance()->SetObstacleEnable(gate->id, false);
  }
  TakeAgain();
}

}  // namespace

void MapEventManager::ReadLeft() {
  LUA_METHOD(ReadLeft);
  Ref<ShootLocalDataManager> saved = ShootLocalDataManager::Instance();
  pastLoans = saved->GetRecord(saved->loans);
  const std::vector<int> steps = saved->GetRecord(saved->doneSteps);
  for (size_t i = 0; i + 1 < steps.size(); i += 2) {
    std::vector<int>& done = left[steps[i]];
    const int number = steps[i + 1];
    // Former clients stored no loans, and how many steps had begun.
    for (int step = 1; pastLoans.empty() && step <= number; ++step) done.push_back(step);
    if (!pastLoans.empty() && number > 0) done.push_back(number);
  }
  if (pastLoans.empty() && !left.empty()) pastLoans = {true, true, true};
}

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
  if (saved->CheckNeedSave()) {
    if (!loadComplete) ReadLeft();
    restores_.push_back([past = Past{script, std::move(finished)}] { Restore(past); });
  }
  loadComplete = true;
}

}  // namespace client::Vorn::ShootingGame
