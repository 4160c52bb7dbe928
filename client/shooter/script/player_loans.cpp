/*
 * Keeps account of what running events have taken from the player, and of the characters that they
 * hold still or let perform. It has no state of its own: it reads the steps of the events, their
 * `cast`, and `loans` and `pastLoans` of MapEventManager. When an event is broken off, EndLoans
 * frees its characters and then gives back the camera, controls and battle, unless another running
 * event will do so. NoteLoan records each taking and giving back, LoansNow tells which loans still
 * hold, and TakeAgain takes those in `pastLoans` once more.
 */
#include "client/shooter/script/player_loans.h"

#include "client/shooter/characters/cha_state.h"
#include "client/shooter/characters/character_manager.h"
#include "client/shooter/characters/shoot_ai_manager.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/script/map_event_funs.h"
#include "client/shooter/script/map_event_manager.h"
#include "client/shooter/show/shoot_camera_manager.h"

namespace client::Vorn::ShootingGame {

using DoType = EMapEventDoType;

namespace {

// The order is fixed: `loans` and `pastLoans` use the same indexes, and LoansNow reads 0 as the
// camera, 1 as the controls and 2 as the pause.
constexpr DoType things[] = {DoType::SetCameraFollow, DoType::UpdatePlayerControlState,
                             DoType::PauseLogic};

// GamePause and PauseLogic count as the same loan, so either one settles what the other did.
DoType WhatOf(const MapEventNode& step) {
  return step.doEvent == DoType::GamePause ? DoType::PauseLogic : step.doEvent;
}
// The flag means opposite things: true gives back the camera or the controls, but for PauseLogic
// true takes the battle and false returns it. A step without parameters gives nothing back.
bool GivesBack(const MapEventNode& step) {
  if (step.eveParams.empty()) return false;
  switch (step.doEvent) {
    case DoType::SetCameraFollow:
    case DoType::UpdatePlayerControlState: return step.eveParams.Get<bool>(0);
    case DoType::PauseLogic: return !step.eveParams.Get<bool>(0);
    default: return false;
  }
}

// Whether the event's next step about this thing gives it back.
bool WillGiveBack(const MapEventObj& event, DoType what) {
  // Only the first unfinished step about the thing decides. If that one takes it again, the answer
  // is false even if a later step returns it.
  for (const auto& step : *event.model->nodes) {
    if (!step->isComplete && WhatOf(*step) == what) return GivesBack(*step);
  }
  return false;
}
// Whether the event's last step about this thing took it.
bool HasTaken(const MapEventObj& event, DoType what) {
  bool has = false;
  // Later steps overwrite earlier ones, so taken, returned and taken again ends as true.
  for (const auto& step : *event.model->nodes) {
    if (step->isComplete && WhatOf(*step) == what) has = !GivesBack(*step);
  }
  return has;
}

// Whether an event, or one that it leads to, will still give the thing back, or end the level.
bool WillGiveBack(int event, DoType what, int depth = 0) {
  constexpr int deepest = 10;  // events may start each other in a circle
  for (const auto& trigger : *MapEventManager::Instance()->allTriggerList) {
    // Depth starts at 0, so the search ends below the eleventh level of events.
    if (trigger->eventId != event || depth > deepest) continue;
    for (const auto& step : *trigger->model->nodes) {
      if (step->isComplete) continue;
      // The end of the level counts as giving back, whatever the thing is.
      if (step->doEvent == DoType::GameSuccess) return true;
      if (WhatOf(*step) == what && GivesBack(*step)) return true;
      // The int picks the overload that searches by event number and follows further triggers, not
      // the one that looks at a single event.
      if (step->doEvent == DoType::TriggerEventID &&
          WillGiveBack(step->eveParams.Get<int>(0), what, depth + 1))
        return true;
    }
  }
  return false;
}

// Events that run.
OrderedMap<int, Ref<MapEventObj>>& Running() { return MapEventManager::Instance()->runEventDict; }

bool IsInScene(int id) {
  for (const auto& [_, event] : Running()) {
    if (event->cast.stilled.contains(id)) return true;
  }
  return false;
}
bool IsInGesture(const std::pair<int, std::string>& gesture) {
  for (const auto& [_, event] : Running()) {
    if (event->cast.gestures.contains(gesture)) return true;
  }
  return false;
}

// The steps that a scene would still have done, also in the events to which it leads.
std::vector<Ref<MapEventNode>> StepsLeft(const MapEventObj& event) {
  std::vector<Ref<MapEventNode>> left;
  for (const auto& step : *event.model->nodes) {
    if (!step->isComplete) left.push_back(step);
  }
  std::set<int> known{event.eventId};
  // The list grows during the walk, so it goes by index; push_back would invalidate iterators.
  // Steps added here can lead to further events.
  for (size_t i = 0; i < left.size(); ++i) {
    if (left[i]->doEvent != DoType::TriggerEventID) continue;
    const int next = left[i]->eveParams.Get<int>(0);
    // A running event does its own steps, and `known` stops circles and repeats.
    if (Running().contains(next) || !known.insert(next).second) continue;
    for (const auto& trigger : *MapEventManager::Instance()->allTriggerList) {
      if (trigger->eventId != next) continue;
      for (const auto& step : *trigger->model->nodes) left.push_back(step);
    }
  }
  return left;
}

// Ends the gestures of a scene that was broken off, and lets those act whom it would have let act.
void LetGo(MapEventObj& event) {
  for (const auto& step : StepsLeft(event)) {
    if (step->doEvent != DoType::PlayObjAnim && step->doEvent != DoType::EnableAI) continue;
    const Args& set = step->eveParams;
    const int id = set.Get<int>(0);
    Ref<ChaState> one = CharacterManager::Instance()->GetChaStateByDialogId(id);
    if (!one) continue;
    if (step->doEvent == DoType::EnableAI) {
      // Only characters that this event stilled are freed, and only if no running event holds
      // them. The event must therefore have left runEventDict before, or IsInScene would find its
      // own cast.
      if (set.Get<bool>(1) && event.cast.stilled.contains(id) && !IsInScene(id)) LetAct(id, one);
      continue;
    }
    const std::pair gesture{id, set.Get<std::string>(1)};
    // A true flag begins a gesture, so there is nothing to end. The erase also makes sure that a
    // gesture is ended once, and only if this event had it.
    if (set.Get<bool>(2) || !event.cast.gestures.erase(gesture)) continue;
    if (!IsInGesture(gesture)) one->PlayEventAnim(gesture.second, false);
  }
  LetHeroAct(event);
}

}  // namespace

void Still(const Ref<MapEventObj>& event, int id, const Ref<ChaState>& one) {
  // Must come before the AI is switched off. A character who was idle already, and is in no scene,
  // isn't recorded, so the end of the scene won't set him going.
  if (event && (one->AIEnabled || IsInScene(id))) event->cast.stilled.insert(id);
  one->SetAIEnable(false);
}
void LetAct(int id, const Ref<ChaState>& one) {
  // Clears him from all running events, so that none of them still counts him as held.
  for (const auto& [_, event] : Running()) {
    event->cast.stilled.erase(id);
    event->cast.tied.erase(id);
  }
  const bool isAutomatic =
      ShootAIManager::Instance()->gameAutoBattleType() == GameAutoBattleType::Automatic;
  // The main player fights by himself only while the player wants that.
  one->SetAIEnable(isAutomatic || !one->IsMainPlayer());
}
void NoteGesture(const Ref<MapEventObj>& event, const std::pair<int, std::string>& gesture,
                 bool begins) {
  if (begins) {
    if (event) event->cast.gestures.insert(gesture);
  } else {
    // Whichever event ends a gesture, it ends for all that noted it.
    for (const auto& [_, other] : Running()) other->cast.gestures.erase(gesture);
  }
}
void HandOn(const MapEventObj& event) {
  const Ref<MapEventObj>* next = Running().find(event.next);  // the rules may let it begin later
  if (!next) return;
  (*next)->cast.stilled.insert(event.cast.stilled.begin(), event.cast.stilled.end());
  (*next)->cast.tied.insert(event.cast.tied.begin(), event.cast.tied.end());
  (*next)->cast.gestures.insert(event.cast.gestures.begin(), event.cast.gestures.end());
}
void LetHeroAct(const MapEventObj& event) {
  // LetAct erases from the casts of running events. IsInScene rules out that the set walked here
  // is one of those it would change.
  for (int id : event.cast.stilled) {
    Ref<ChaState> one = CharacterManager::Instance()->GetChaStateByDialogId(id);
    const bool performs = std::ranges::any_of(
        event.cast.gestures, [=](const auto& gesture) { return gesture.first == id; });
    if (one && one->IsMainPlayer() && !performs && !event.cast.tied.contains(id) && !IsInScene(id))
      LetAct(id, one);
  }
}

bool IsLentToOther(DoType what, const Ref<MapEventNode>& step) {
  for (const auto& [id, event] : MapEventManager::Instance()->runEventDict) {
    bool isOwn = false;
    // The step's own event is known by the identity of the node. A step made on the spot belongs
    // to none, so all running events count as others.
    for (const auto& one : *event->model->nodes) isOwn |= one == step;
    if (!isOwn && WillGiveBack(*event, what)) return true;
  }
  return false;
}
bool IsLeftToOther(const Ref<MapEventNode>& step) {
  return GivesBack(*step) && IsLentToOther(step->doEvent, step);
}

// Needs an event that has already left runEventDict; otherwise it would count as another one that
// gives the thing back, and nothing would be returned.
void EndLoans(const Ref<MapEventObj>& event) {
  engine::guarded("end of a scene", [&] { LetGo(*event); });
  for (DoType what : things) {
    // An event also settles a thing that it hasn't taken itself but was going to return, as when
    // an earlier event took it.
    if (!HasTaken(*event, what) && !WillGiveBack(*event, what)) continue;
    // Builds the step that gives back: true for camera and controls, false for PauseLogic, which
    // GivesBack turns round.
    auto step = New<MapEventNode>(what, Args{what != DoType::PauseLogic});
    if (IsLeftToOther(step)) continue;
    Delegate<void()> giveBack{MapEventManager::Instance(),
                              [=] {  // unless another event has taken the thing on the way
                                if (IsLeftToOther(step)) return;
                                MapEventFuns::functions().find(what)->act(event, step);
                                NoteLoan(*step);
                              }};
    constexpr float speed = 60;  // speed at which the camera goes home first
    if (what == DoType::SetCameraFollow)
      ShootCameraManager::Instance()->ResetFollowCameraPos(speed, giveBack);
    else
      giveBack();
  }
}

void NoteLoan(const MapEventNode& step) {
  // Steps of other kinds match nothing here and leave the loans as they are.
  for (size_t i = 0; i < std::size(things); ++i) {
    if (WhatOf(step) == things[i]) MapEventManager::Instance()->loans[i] = !GivesBack(step);
  }
}
std::vector<int> LoansNow() {
  const std::vector<int>& taken = MapEventManager::Instance()->loans;
  Ref<ChaState> player = ShootGameManager::Instance()->MainPlayer();
  // A loan counts only while its effect can still be seen, so each flag is checked against the
  // camera, the player or the battle.
  return {taken[0] && !ShootCameraManager::Instance()->IsFollowing(),
          taken[1] && player && player->timelineControlState != ChaControlState::origin,
          taken[2] && ShootGameManager::Instance()->IsPauseBattle()};
}
void TakeAgain() {
  auto events = MapEventManager::Instance();
  std::vector<int>& loans = events->pastLoans;
  for (size_t i = 0; i < loans.size(); ++i) {
    const bool isCamera = things[i] == DoType::SetCameraFollow;
    bool comesBack = isCamera;  // scenes bring it home themselves
    // Controls and pause are taken again only if a running event, or one that it leads to, will
    // return them. Otherwise the player would never get them back.
    for (const auto& [id, event] : events->runEventDict) comesBack |= WillGiveBack(id, things[i]);
    if (!loans[i] || !comesBack) continue;
    // Cleared before the step acts, so a further call doesn't take it twice. Loans skipped above
    // keep their flag for a later call.
    loans[i] = false;
    // The reverse of the step in EndLoans: false takes camera and controls, true pauses the
    // battle.
    auto step = New<MapEventNode>(things[i], Args{things[i] == DoType::PauseLogic});
    MapEventFuns::functions().find(things[i])->act(none, step);
    NoteLoan(*step);
    // Until a step moves the camera, it stays with the hero, who may be free to walk.
    if (isCamera) ShootCameraManager::Instance()->ResetFollowCameraPos(0, [] {});
  }
}

}  // namespace client::Vorn::ShootingGame
