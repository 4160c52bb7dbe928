#include "client/shooter/script/player_loans.h"

#include <optional>
#include <set>

#include "client/shooter/characters/cha_state.h"
#include "client/shooter/characters/character_manager.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/script/map_event_funs.h"
#include "client/shooter/script/map_event_manager.h"
#include "client/shooter/show/shoot_camera_manager.h"

namespace client::Vorn::ShootingGame {

using DoType = EMapEventDoType;

namespace {

constexpr DoType things[] = {DoType::SetCameraFollow, DoType::UpdatePlayerControlState,
                             DoType::PauseLogic};

DoType WhatOf(const MapEventNode& step) {
  return step.doEvent == DoType::GamePause ? DoType::PauseLogic : step.doEvent;
}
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
  for (const auto& step : *event.model->nodes) {
    if (!step->isComplete && WhatOf(*step) == what) return GivesBack(*step);
  }
  return false;
}
// Whether the event's last step about this thing took it.
bool HasTaken(const MapEventObj& event, DoType what) {
  bool has = false;
  for (const auto& step : *event.model->nodes) {
    if (step->isComplete && WhatOf(*step) == what) has = !GivesBack(*step);
  }
  return has;
}

// Whether an event, or one that it leads to, will still do such a step, or end the level.
template <class Fits>
bool Will(int event, const Fits& fits, int depth = 0) {
  constexpr int deepest = 10;  // events may start each other in a circle
  for (const auto& trigger : *MapEventManager::Instance()->allTriggerList) {
    if (trigger->eventId != event || depth > deepest) continue;
    for (const auto& step : *trigger->model->nodes) {
      if (step->isComplete) continue;
      if (step->doEvent == DoType::GameSuccess) return true;
      if (fits(*step)) return true;
      if (step->doEvent == DoType::TriggerEventID &&
          Will(step->eveParams.Get<int>(0), fits, depth + 1))
        return true;
    }
  }
  return false;
}
bool WillGiveBack(int event, DoType what) {
  return Will(event,
              [=](const MapEventNode& step) { return WhatOf(step) == what && GivesBack(step); });
}

bool LetsAct(const MapEventNode& step, int who) {
  return step.doEvent == DoType::EnableAI && step.eveParams.Get<int>(0) == who &&
         step.eveParams.Get<bool>(1);
}
// Whether the event has led to another one, by which its scene goes on and lets the character act.
bool LetsActLater(const MapEventObj& event, int who) {
  const auto lets = [=](const MapEventNode& step) { return LetsAct(step, who); };
  for (const auto& step : *event.model->nodes) {
    if (step->doEvent == DoType::TriggerEventID && step->isComplete &&
        Will(step->eveParams.Get<int>(0), lets))
      return true;
  }
  return false;
}
// Whether another event that runs has this character: it has let him perform, or stand still, and hasn't let
// him act since.
bool IsWithOther(const MapEventObj& event, int who) {
  for (const auto& [id, other] : MapEventManager::Instance()->runEventDict) {
    bool has = false;
    for (const auto& step : *other->model->nodes) {
      const DoType what = step->doEvent;
      if (what != DoType::PlayObjAnim && what != DoType::EnableAI) continue;
      if (step->isComplete && step->eveParams.Get<int>(0) == who) has = !LetsAct(*step, who);
    }
    if (has && id != event.eventId) return true;
  }
  return false;
}

// Lets the characters go whom an event had taken: does its remaining steps that end its gestures, or let
// those act again who stood still for it.
void LetGo(const Ref<MapEventObj>& event) {
  std::set<std::pair<int, std::string>> gestures;
  std::vector<Ref<MapEventNode>> steps;
  for (const auto& step : *event->model->nodes) {
    const Args& set = step->eveParams;
    if (step->doEvent != DoType::PlayObjAnim && step->doEvent != DoType::EnableAI) continue;
    if (IsWithOther(*event, set.Get<int>(0))) continue;
    if (step->doEvent == DoType::PlayObjAnim) {
      const std::pair gesture{set.Get<int>(0), set.Get<std::string>(1)};
      const bool begins = set.Get<bool>(2);
      if (step->isComplete && begins) gestures.insert(gesture);
      if (!step->isComplete && !begins && gestures.contains(gesture)) steps.push_back(step);
    } else if (!step->isComplete && set.Get<bool>(1) && event->stilled.contains(set.Get<int>(0))) {
      steps.push_back(step);
    }
  }
  for (const auto& step : steps) MapEventFuns::functions().find(step->doEvent)->act(event, step);
}

}  // namespace

bool IsLentToOther(DoType what, const Ref<MapEventNode>& step) {
  for (const auto& [id, event] : MapEventManager::Instance()->runEventDict) {
    bool isOwn = false;
    for (const auto& one : *event->model->nodes) isOwn |= one == step;
    if (!isOwn && WillGiveBack(*event, what)) return true;
  }
  return false;
}
bool IsLeftToOther(const Ref<MapEventNode>& step) {
  return GivesBack(*step) && IsLentToOther(step->doEvent, step);
}

void LetHeroFight(const Ref<MapEventObj>& event) {
  Ref<ChaState> hero = ShootGameManager::Instance()->MainPlayer();
  if (!hero || !hero->fightsAfterGesture) return;
  std::optional<int> who;  // the hero, once the event has ended his gesture
  for (const auto& step : *event->model->nodes) {
    if (step->doEvent != DoType::PlayObjAnim || !step->isComplete) continue;
    const int id = step->eveParams.Get<int>(0);
    if (CharacterManager::Instance()->GetChaStateByDialogId(id) != hero) continue;
    who = step->eveParams.Get<bool>(2) ? std::nullopt : std::optional(id);
  }
  if (!who || IsWithOther(*event, *who) || LetsActLater(*event, *who)) return;
  MapEventFuns::EnableAI(event, New<MapEventNode>(DoType::EnableAI, Args{*who, true}));
}

void EndLoans(const Ref<MapEventObj>& event) {
  engine::guarded("end of a scene", [&] {
    LetGo(event);
    LetHeroFight(event);
  });
  for (DoType what : things) {
    if (!HasTaken(*event, what) && !WillGiveBack(*event, what)) continue;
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
  for (size_t i = 0; i < std::size(things); ++i) {
    if (WhatOf(step) == things[i]) MapEventManager::Instance()->loans[i] = !GivesBack(step);
  }
}
std::vector<int> LoansNow() {
  const std::vector<int>& taken = MapEventManager::Instance()->loans;
  Ref<ChaState> player = ShootGameManager::Instance()->MainPlayer();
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
    for (const auto& [id, event] : events->runEventDict) comesBack |= WillGiveBack(id, things[i]);
    if (!loans[i] || !comesBack) continue;
    loans[i] = false;
    auto step = New<MapEventNode>(things[i], Args{things[i] == DoType::PauseLogic});
    MapEventFuns::functions().find(things[i])->act(none, step);
    NoteLoan(*step);
    // Until a step moves the camera, it stays with the hero, who may be free to walk.
    if (isCamera) ShootCameraManager::Instance()->ResetFollowCameraPos(0, [] {});
  }
}

}  // namespace client::Vorn::ShootingGame
