#pragma once
#include "client/shooter/script/map_event_records.h"

namespace client::Vorn::ShootingGame {

// Events of a level take the camera, the controls and the battle from the player. One step takes it, and a later one
// gives it back: of the same event, or of one that follows it. While other events will do so, too, it is left to the
// last of them. `what` is the kind of step: SetCameraFollow, UpdatePlayerControlState or PauseLogic.

// Whether it will be given back by another event than that of the step.
bool IsLentToOther(EMapEventDoType what, const Ref<MapEventNode>& step);
// Whether the step gives something back that is lent to another event, too.
bool IsLeftToOther(const Ref<MapEventNode>& step);
// The event has been broken off: what it had goes back at once.
void EndLoans(const Ref<MapEventObj>& event);

}  // namespace client::Vorn::ShootingGame
