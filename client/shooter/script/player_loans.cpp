#include "client/shooter/script/player_loans.h"

#include <algorithm>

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

// Whether the player gets the thing back by this step, or by what it shows him.
bool LeadsBack(const MapEventNode& step, DoType what) {
  switch (step.doEvent) {
    case DoType::ShowBossFeature: return what != DoType::UpdatePlayerControlState;
    case DoType::ResetFollowPos: return what == DoType::SetCameraFollow;
    default: return WhatOf(step) == what && GivesBack(step);
  }
}

int& TakerOf(DoType what) {
  std::vector<int>& takers = MapEventManager::Instance()->takers;
  takers.resize(std::size(things));  // it begins empty
  return takers[std::ranges::find(things, what) - things];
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

void EndLoans(const Ref<MapEventObj>& event) {
  for (DoType what : things) {
    if (!HasTaken(*event, what) && !WillGiveBack(*event, what)) continue;
    auto step = New<MapEventNode>(what, Args{what != DoType::PauseLogic});
    if (IsLeftToOther(step)) continue;
    Delegate<void()> giveBack{MapEventManager::Instance(),
                              [=] {  // unless another event has taken the thing on the way
                                if (!IsLeftToOther(step))
                                  MapEventFuns::functions().find(what)->act(event, step);
                              }};
    constexpr float speed = 60;  // speed at which the camera goes home first
    if (what == DoType::SetCameraFollow)
      ShootCameraManager::Instance()->ResetFollowCameraPos(speed, giveBack);
    else
      giveBack();
  }
}

void NoteLoans(const MapEventObj& event, const MapEventNode& step) {
  for (DoType what : things) {
    if (LeadsBack(step, what))
      TakerOf(what) = 0;
    else if (WhatOf(step) == what)
      TakerOf(what) = event.eventId;
  }
}

bool IsSettled(const MapEventObj& event, const Ref<MapEventNode>& step) {
  const bool movesCamera = step->doEvent == DoType::SetCameraMove;
  const DoType what = movesCamera ? DoType::SetCameraFollow : WhatOf(*step);
  if (!std::ranges::count(things, what) || TakerOf(what) == event.eventId) return false;
  bool isLater = false;
  for (const auto& one : *event.model->nodes) {
    isLater |= one == step;
    if (isLater && LeadsBack(*one, what)) return false;  // the event does it again itself
  }
  return true;
}

void TakeAgain() {
  for (DoType what : things) {
    int& taker = TakerOf(what);
    if (taker != 0 && IsLentToOther(what, none)) {
      auto step = New<MapEventNode>(what, Args{what == DoType::PauseLogic});
      MapEventFuns::functions().find(what)->act(none, step);
    } else {
      taker = 0;
    }
  }
}

}  // namespace client::Vorn::ShootingGame
