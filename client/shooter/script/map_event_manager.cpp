/*
 * Drives a level's scripted events frame by frame. DoUpdate first runs the restores that loading
 * has queued, then asks the triggers which events may begin, then walks the running events through
 * their steps. A passive event begins as soon as its trigger holds, while another kind is merely
 * offered in currActiveEventTrigger until RunActiveMapEvent takes it up. Events that end normally
 * enter completeEventList, which together with written_ and runEventDict decides what
 * SaveEventData stores for the next visit. Triggers and running events share one model, so its
 * step marks must be reset before each new run.
 */
#include "client/shooter/script/map_event_manager.h"

#include <algorithm>

#include "client/assets/asset_reference.h"
#include "client/core/lua_event_manager.h"
#include "client/core/lua_manager.h"
#include "client/core/scene_singleton_bodies.h"
#include "client/shooter/characters/character_manager.h"
#include "client/shooter/layout/dynamic_collider_manager.h"
#include "client/shooter/layout/dynamic_obstacle_manager.h"
#include "client/shooter/layout/dynamic_unit_manager.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/level/shoot_local_data_manager.h"
#include "client/shooter/script/map_event_funs.h"
#include "client/shooter/script/map_event_show.h"
#include "client/shooter/script/player_loans.h"
#include "engine/base/turn.h"
#include "engine/frame/time.h"

namespace client::Vorn::ShootingGame {

using DoType = EMapEventDoType;
using TriggerType = EMapEventTriggerType;
using engine::Vec3;

namespace {

// A missing parameter reads as 0, which is why IsMet asks for id > 0 before it looks up groups and
// tasks.
int Param(const Args& params, size_t index) {
  return index < params.size() ? params.Get<int>(index) : 0;
}

void Report(int level, int event, int node, int seconds) {
  TellRules("ShootData.DceShootClientReportLog", {level, event, node, seconds});
}

// Whether the area of a trigger is in one of these states.
bool IsIn(const MapEventTrigger& trigger, std::initializer_list<EMapColliderState> states) {
  // The collider's id comes first in the parameters of both enter and exit triggers. An unknown
  // collider counts as being in none of the states.
  auto area = DynamicColliderManager::Instance()->GetColliderById(Param(trigger.triggerParams, 0));
  return area && std::ranges::count(states, area->colliderState);
}
bool IsEntered(const MapEventTrigger& trigger) {
  // Stay counts too, so the trigger holds for as long as the player stands there and not just in
  // the frame of entering.
  return IsIn(trigger, {EMapColliderState::Enter, EMapColliderState::Stay});
}

// A copy of the triggers, the latest first. They may change while they are asked.
std::vector<Ref<MapEventTrigger>> LatestFirst(const LiveList<Ref<MapEventTrigger>>& triggers) {
  std::vector<Ref<MapEventTrigger>> latest;
  // The test comes before the decrement, so the unsigned index stops at 0 instead of wrapping
  // round, and an empty list gives an empty copy.
  for (size_t i = triggers.size(); i-- > 0;) latest.push_back(triggers[i]);
  return latest;
}

// Whether all steps of an event are done, so that it only waits for its end.
bool IsDone(const MapEventObj& event) {
  // An event without steps is done at once and ends in the first Run that meets it.
  for (const auto& node : *event.model->nodes) {
    if (!node->isComplete) return false;
  }
  return true;
}

}  // namespace

// Reports of what the player has reached

void ReportEvent::SetReportEvent(int stageid, int eventid, int nodeid, int elapsedtm) {
  LUA_METHOD(SetReportEvent, stageid, eventid, nodeid, elapsedtm);
  this->stageid = stageid;
  this->eventid = eventid;
  this->nodeid = nodeid;
  this->elapsedtm = elapsedtm;
}
void ReportEvent::ReportShootEvent() {
  LUA_METHOD(ReportShootEvent);
  Report(stageid, eventid, nodeid, elapsedtm);
}
void ReportEvent::Destroy() { LUA_METHOD(Destroy); }

void MapEventManager::RecordShootEvent(int eventId, int nodeId) {
  LUA_METHOD(RecordShootEvent, eventId, nodeId);
  auto level = ShootGameManager::Instance();
  Report(level->LevelId, eventId, nodeId, engine::toInt(level->LevelTime()));
}
void MapEventManager::ReportShootEvent() {
  LUA_METHOD(ReportShootEvent);
  // Sends at most one waiting report in three frames: after a look at the list in frame 100 the
  // next one is in frame 103. The field holds a frame number, and it moves on even if the list was
  // empty.
  if (engine::Time::frame() - _lastReportCount < 3) return;
  _lastReportCount = engine::Time::frame();
  if (_reportList->empty()) return;
  Ref<ReportEvent> first = (*_reportList)[0];
  _reportList->erase(0);
  first->ReportShootEvent();
  if (first->IsInUse) _reportPool->Close(first);
}

// Start and end of the script, and what is saved of it

MapEventManager::MapEventManager() {
  LUA_CONSTRUCTOR(MapEventManager);
  _reportPool = New<ObjectPoolManager<ReportEvent>>(20);
}

void MapEventManager::StartEvent() {
  LUA_METHOD(StartEvent);
  _stop = false;
}
void MapEventManager::DoUpdate(float deltaTime) {
  LUA_METHOD(DoUpdate, deltaTime);
  // While stopped, the restores wait as well, so nothing of a former visit is redone before
  // StartEvent.
  if (_stop) return;
  // The list is emptied before the first restore runs, so none runs twice. They come before
  // Trigger, so that finished events have already done their work again when conditions are asked.
  for (const auto& restore : std::exchange(restores_, {})) engine::guarded("return", restore);
  // Triggers come before Run, so a passive event takes its first steps in the frame in which its
  // trigger holds.
  Trigger();
  Run(deltaTime);
}
void MapEventManager::Dispose() {
  LUA_METHOD(Dispose);
  _reportPool->Destroy();
  _reportList->clear();
  for (const auto& reference : std::exchange(assetReferences, {})) reference->Release();
}
int MapEventManager::GenerateEventId() {
  LUA_METHOD(GenerateEventId);
  // Loading raises _eventId to the highest id in the script, those of dropped items included, so
  // new ids lie above them: after 40 comes 41.
  return ++_eventId;
}
void MapEventManager::SaveEventData() {
  LUA_METHOD(SaveEventData);
  Ref<ShootLocalDataManager> saved = ShootLocalDataManager::Instance();
  if (!saved->CheckNeedSave()) return;
  // Events of dropped things aren't saved.
  for (int id : completeEventList) {
    if (written_.contains(id)) saved->SetFinishEventList(id);
  }
  std::vector<int> steps;
  const std::vector<int> taken = LoansNow();
  for (const auto& [id, event] : runEventDict) {
    if (!written_.contains(id)) continue;
    // What the player does until he moves on he can begin again when he is there.
    const bool isHis =
        event->model->runType == EMapEventRunType::Active && event->model->canInterrupt;
    if (isHis && !std::ranges::count(taken, 1)) continue;
    int number = 0;
    // A flat list of pairs, with steps counted from 1. The pair with 0 marks the event as running
    // even if no step is done. With steps 1 and 3 done, event 7 gives 7,0, 7,1, 7,3, from which
    // ReadLeft makes 1 and 3 again.
    steps.insert(steps.end(), {id, number});
    for (const auto& step : *event->model->nodes) {
      ++number;
      if (step->isComplete) steps.insert(steps.end(), {id, number});
    }
  }
  saved->SetRecord(saved->doneSteps, steps);
  // Must be stored along with the steps: ReadLeft takes an empty loans record as a sign of the
  // former format, in which the number was a count of steps.
  saved->SetRecord(saved->loans, taken);
  std::vector<int> beaten;
  auto nests = DynamicUnitManager::Instance();
  for (const auto& nest : *nests->dynamicUnits) {
    // Restore uses these ids to keep beaten enemies from being born again when a finished event
    // calls their nest once more.
    if (nest->isCreated() && nests->IsUnitDead(nest->id)) beaten.push_back(nest->id);
  }
  saved->SetRecord(saved->beatenNests, beaten);

  std::vector<int> open, place;
  Ref<ChaState> player = ShootGameManager::Instance()->MainPlayer();
  for (const auto& gate : *DynamicObstacleManager::Instance()->dynamicObstacles) {
    // A gate that is on is shut, so the open ones are those that are off.
    if (!gate->IsOn()) open.push_back(gate->id);
    if (!gate->IsOn() || !gate->wasOpen || !player || !player->transform) continue;
    // It may have shut behind him.
    place = {engine::toInt(PlaceOf(player).x * 100), engine::toInt(PlaceOf(player).z * 100)};
  }
  saved->SetRecord(saved->openGates, open);
  // Holds x and z in hundredths, so 12.5 becomes 1250, or nothing if no gate has shut again.
  // Restore takes a record that isn't empty to mean that the player was shut in.
  saved->SetRecord(saved->leftAt, place);
}

// Triggers, which start events

bool MapEventManager::IsMet(const MapEventTrigger& trigger) const {
  LUA_METHOD(IsMet, trigger);
  int id = Param(trigger.triggerParams, 0);
  switch (trigger.triggerType) {
    case TriggerType::None: return true;
    case TriggerType::ColliderEnter: return IsEntered(trigger);
    case TriggerType::ColliderExit: return IsIn(trigger, {EMapColliderState::Exit});
    case TriggerType::ObjKilled: return TriggerObjKilled(id);
    case TriggerType::GetItem: return TriggerGetItem(id);
    case TriggerType::EnemyGroupKilled:
      return id > 0 && DynamicUnitManager::Instance()->IsUnitGroupDead(id);
    case TriggerType::CompleteTask:
      return id > 0 && ShootTaskManager::Instance()->TaskIsComplete(id);
    case TriggerType::TriggerHeal:
      return IsEntered(trigger) && !CharacterManager::Instance()->CheckIsFullHp();
    case TriggerType::MulColliderEnter:
      return currActiveEventTrigger && IsEntered(trigger) &&
             currActiveEventTrigger->eventId == Param(trigger.triggerParams, 2);
    case TriggerType::FirstEnterLevel:
      return LuaManager::Instance()->CallLuaBoolFunc("ShootPlayerData.CheckCurFirstEnter");
    default: return false;
  }
}
bool MapEventManager::TriggerObjKilled(int id) const {
  LUA_METHOD(TriggerObjKilled, id);
  return false;
}
bool MapEventManager::TriggerGetItem(int id) const {
  LUA_METHOD(TriggerGetItem, id);
  return false;
}

void MapEventManager::Trigger() {
  LUA_METHOD(Trigger);
  bool heals = false;  // whoever needs more than one medicine takes the next one after this frame
  for (const auto& trigger : LatestFirst(*allTriggerList)) {
    engine::guarded({"trigger of event", trigger->eventId}, [&] {
      if (IsMet(*trigger)) {
        const bool isMedicine = trigger->triggerType == TriggerType::TriggerHeal &&
                                !written_.contains(trigger->eventId);  // it lies on the ground
        // The order of the tests matters: a medicine that may not run doesn't use up the frame's
        // one turn. Of two that could both begin, the latest passes and sets the flag, and the
        // other returns and is asked again next frame, when the player's health may be full.
        if (isMedicine && MayRun(*trigger) && std::exchange(heals, true)) return;
        TryAddRunMapEvent(trigger);
      } else if (currActiveEventTrigger == trigger) {  // another trigger may offer the same event
        currActiveEventTrigger = none;
      }
    });
  }
}
// Doesn't ask IsMet, so the caller answers for the condition having come true. MayRun and the
// weights still apply.
void MapEventManager::ActiveTrigger(EMapEventTriggerType type) {
  LUA_METHOD(ActiveTrigger, type);
  for (const auto& trigger : LatestFirst(*allTriggerList)) {
    if (trigger->triggerType == type) TryAddRunMapEvent(trigger);
  }
}

bool MapEventManager::MayRun(const MapEventTrigger& trigger) const {
  LUA_METHOD(MayRun, trigger);
  // Holds for repeating events as well: they may come again, but not twice at the same time.
  if (runEventDict.contains(trigger.eventId)) return false;
  return trigger.model->canRepeat || !std::ranges::count(completeEventList, trigger.eventId);
}

bool MapEventManager::TryAddRunMapEvent(const Ref<MapEventTrigger>& trigger) {
  LUA_METHOD(TryAddRunMapEvent, trigger);
  if (!MayRun(*trigger)) return false;
  if (trigger->model->runType == EMapEventRunType::passive) {
    AddRunMapEvent(trigger);
  } else if (!currActiveEventTrigger ||
             currActiveEventTrigger->model->weight < trigger->model->weight) {
    // The heavier event takes over the offer. At equal weight the one already there stays, so a 3
    // replaces a 2, but another 2 doesn't.
    currActiveEventTrigger = trigger;
  }
  return false;
}

bool MapEventManager::AddRunMapEvent(const Ref<MapEventTrigger>& trigger) {
  LUA_METHOD(AddRunMapEvent, trigger);
  if (runEventDict.contains(trigger->eventId)) return false;
  // Clears the marks of an earlier run, such as one that was broken off halfway. Otherwise Walk
  // would skip the steps already done.
  trigger->model->Reset();
  runEventDict[trigger->eventId] = New<MapEventObj>(trigger->eventId, trigger->model);
  MapEventShow::EventStart(trigger->eventId);
  RecordShootEvent(trigger->eventId, 0);
  return true;
}

bool MapEventManager::RunActiveMapEvent() {
  LUA_METHOD(RunActiveMapEvent);
  // AddRunMapEvent takes its trigger by reference, so this copy keeps it alive even if the offer
  // is withdrawn during the call.
  Ref<MapEventTrigger> offered = currActiveEventTrigger;
  return offered && AddRunMapEvent(offered);
}

// Begins an event by its id, whatever its trigger's condition or run type. The latest trigger with
// that id decides alone, and the result is false if there is none or the event may not run.
bool MapEventManager::TriggerWaitEvent(int eventId) {
  LUA_METHOD(TriggerWaitEvent, eventId);
  for (const auto& trigger : LatestFirst(*allTriggerList)) {
    if (trigger->eventId == eventId) return MayRun(*trigger) && AddRunMapEvent(trigger);
  }
  return false;
}

// Events that are running

void MapEventManager::BreakActiveEvent() {
  LUA_METHOD(BreakActiveEvent);
  bool any = false;
  for (const auto& [id, event] : runEventDict) {
    // An event whose steps are all done is left alone, since Run is about to end it as completed.
    if (!event->model->canInterrupt || IsDone(*event)) continue;
    Remove(id);
    any = true;
  }
  if (any) MapEventShow::NotifyBreakEvent();
}

// Takes an event out without completing it. Its trigger stays, so a broken event can begin again,
// unless the caller also calls End.
void MapEventManager::Remove(int id) {
  LUA_METHOD(Remove, id);
  const Ref<MapEventObj>* found = runEventDict.find(id);
  if (!found) return;
  // `found` points into the dictionary, so the event is held here before the entry goes, as
  // EndLoans still needs it.
  Ref<MapEventObj> event = *found;
  runEventDict.erase(id);
  EndLoans(event);
}

// Whether the player has moved or was healed since the last frame.
bool MapEventManager::IsDisturbed() {
  LUA_METHOD(IsDisturbed);
  Ref<ChaState> player = ShootGameManager::Instance()->MainPlayer();
  if (!player || !player->transform) return false;
  // Each exchange stores the present value and returns that of the last call, so this has to run
  // once per frame.
  int life = std::exchange(mainPlayerLife, player->resource->hp);
  Vec3 place = std::exchange(mainPlayerPosition, PlaceOf(player));
  Vec3 way = mainPlayerPosition - place;
  // Healing from 40 to 55 disturbs, a loss from 55 to 40 doesn't, and neither does a rise from
  // below 1. The distance is squared, so the limit is 0.01: a move of 0.005 gives 0.000025 and is
  // ignored, one of 0.02 gives 0.0004 and counts. A former place at the origin is taken as not
  // known yet.
  return (life >= 1 && life < mainPlayerLife) || (dot(way, way) > 0.0001f && place != Vec3());
}

void MapEventManager::Run(float deltaTime) {
  LUA_METHOD(Run, deltaTime);
  // Asked even when nothing runs. Otherwise the first frame of a new event would be compared with
  // an old place, and the event broken off for a walk made before it.
  bool isDisturbed = IsDisturbed();
  if (runEventDict.empty()) return;
  if (isDisturbed) BreakActiveEvent();
  std::vector<Ref<MapEventObj>> leading, ended;
  std::vector<int> over;
  for (const auto& [id, running] : runEventDict) {
    // Walk may take the event out of the dictionary, so a reference of its own keeps it alive.
    Ref<MapEventObj> event = running;
    event->timeElapsed += event->timeScale * deltaTime;
    bool fine =
        engine::guarded({"event", event->eventId}, [&] { Walk(event, deltaTime, leading); });
    if (!fine) {
      // Remove comes first because it finds the event, and ends its loans, only while it is in the
      // dictionary. End then drops its triggers, so that it doesn't fail again in every frame. It
      // isn't recorded as finished.
      Remove(event->eventId);
      End(event->eventId, false);
    } else if (IsDone(*event)) {
      over.push_back(event->eventId);
    }
  }
  for (int id : over) {
    const Ref<MapEventObj>* event = runEventDict.find(id);
    // Ending one event may have taken away another, so each is looked up again.
    if (!event) continue;
    ended.push_back(*event);
    completeEventList.push_back(id);
    Ref<MapEventModel> model = (*event)->model;
    if (model->canRepeat) model->Reset();
    End(id, model->canRepeat);
  }
  for (const auto& event : leading) {
    // Begun after the finished events have left the dictionary, so a repeating event may even lead
    // to itself: MayRun would refuse it while its old run was still listed. The new event takes
    // its first steps in the next Run.
    if (event->next <= 0) continue;
    TriggerWaitEvent(event->next);
    HandOn(*event);
  }
  for (const auto& event : ended) LetHeroAct(*event);
}

// Goes through an event's steps, up to the next one for which it has to wait. If it leads to another event, it
// is noted in `leading`, since that one waits until all events have had their turn.
void MapEventManager::Walk(const Ref<MapEventObj>& running, float deltaTime,
                           std::vector<Ref<MapEventObj>>& leading) {
  LUA_METHOD(Walk, running, deltaTime, leading);
  MapEventObj& event = *running;
  std::vector<Ref<MapEventNode>> nodes;
  // A copy, since an action may change the model's list while it is being walked.
  for (const auto& node : *event.model->nodes) nodes.push_back(node);
  // The rules may end the level in each step.
  for (size_t i = 0; i < nodes.size() && !ShootGameManager::Instance()->IsOver(); ++i) {
    MapEventNode& node = *nodes[i];
    if (node.isComplete) continue;
    switch (node.doEvent) {
      case DoType::WaitTime:
        event.timeScale = ShootGameManager::Instance()->GetTimeScale();
        // Counts in the level's time: at a scale of 0.5, a wait of 2 seconds takes 4. The sum
        // belongs to the event, not the step, so it goes back to 0 for the next wait.
        event.waitTime += event.timeScale * deltaTime;
        if (event.waitTime < node.eveParams.Get<float>(0)) return;
        event.waitTime = 0;
        node.isComplete = true;
        return;
      case DoType::WaitEventNodeComplete: {
        // The index counts from 0. A negative one becomes a huge number in the cast and so takes
        // the same way out as one past the end.
        const auto awaited = static_cast<size_t>(Param(node.eveParams, 0));
        if (awaited < nodes.size()) {
          node.isComplete = nodes[awaited]->isComplete;
          return;
        }
        // The event would never end. Its author was told when the script was read.
        Remove(event.eventId);
        return End(event.eventId, false);
      }
      case DoType::GotoNode:
        // The range ends just before this step: at index 4 with target 1 it is 1 to 3. The step
        // itself isn't marked done, so the event stays running and the jump is met again after
        // each round.
        return event.model->ResetPartNodes(Param(node.eveParams, 0), static_cast<int>(i) - 1);
      case DoType::TriggerEventID:
        event.next = Param(node.eveParams, 0);
        leading.push_back(running);
        node.isComplete = true;
        return;
      default: break;
    }
    // A step that has begun but isn't complete doesn't hold up those after it. Steps therefore run
    // side by side until a wait, a jump or a lead to another event returns from the loop.
    if (std::exchange(node.isStart, true)) continue;
    if (IsLeftToOther(nodes[i])) {
      node.isComplete = true;
      continue;
    }
    const auto* action = MapEventFuns::functions().find(node.doEvent);
    if (!action || !action->act) {
      engine::Log::error("event " + std::to_string(event.eventId) + ": nothing does " +
                         engine::enumName(node.doEvent));
      // Marked as done in spite of the error, since IsDone would otherwise never hold for this
      // event.
      node.isComplete = true;
      continue;
    }
    bool fine = engine::guarded(
        "event " + std::to_string(event.eventId) + ", " + engine::enumName(node.doEvent), [&] {
          engine::OwnTurn turn;  // the rules hear of each step before the next one
          action->act(running, nodes[i]);
        });
    // A failed action costs just its own step and the event goes on. An action that succeeds isn't
    // marked here, since it may need more frames to complete.
    if (!fine) node.isComplete = true;
    NoteLoan(node);
  }
}

void MapEventManager::End(int id, bool mayRepeat) {
  LUA_METHOD(End, id, mayRepeat);
  // Goes backwards because erasing moves the later entries, which have been seen by then. There
  // may be several triggers for one event, and all of them go.
  for (size_t i = allTriggerList->size(); i-- > 0;) {
    if (!mayRepeat && (*allTriggerList)[i]->eventId == id) allTriggerList->erase(i);
  }
  if (currActiveEventTrigger && currActiveEventTrigger->eventId == id)
    currActiveEventTrigger = none;
  runEventDict.erase(id);
}

}  // namespace client::Vorn::ShootingGame

// Explicit instantiations have to stand in a namespace that encloses the template, so these come
// after the inner namespace is closed.
template class client::SceneSingleton<client::Vorn::ShootingGame::MapEventManager>;
template class client::CallablePool<client::Vorn::ShootingGame::ReportEvent>;
template class client::ObjectPoolManager<client::Vorn::ShootingGame::ReportEvent>;
