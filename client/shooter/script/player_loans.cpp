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
bool WillGiveBack(const MapEventModel& event, DoType what) {
  for (const auto& step : *event.nodes) {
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

}  // namespace

bool IsLentToOther(DoType what, const Ref<MapEventNode>& step) {
  for (const auto& [id, event] : MapEventManager::Instance()->runEventDict) {
    bool isOwn = false;
    for (const auto& one : *event->model->nodes) isOwn |= one == step;
    if (!isOwn && WillGiveBack(*event->model, what)) return true;
  }
  return false;
}
bool IsLeftToOther(const Ref<MapEventNode>& step) {
  return GivesBack(*step) && IsLentToOther(step->doEvent, step);
}

bool IsTakenForGood(const Ref<MapEventNode>& step) {
  const DoType what = WhatOf(*step);
  if (!std::ranges::count(things, what) || GivesBack(*step)) return false;
  for (const auto& trigger : *MapEventManager::Instance()->allTriggerList) {
    if (WillGiveBack(*trigger->model, what)) return false;
  }
  return true;
}

void EndLoans(const Ref<MapEventObj>& event) {
  for (DoType what : things) {
    if (!HasTaken(*event, what) && !WillGiveBack(*event->model, what)) continue;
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

}  // namespace client::Vorn::ShootingGame
