#pragma once
#include "client/shooter/script/map_event_records.h"

namespace client::Vorn::ShootingGame {

// Events of a level take the camera, the controls and the battle from the player. One step takes
// it, and a later one gives it back: of the same event, or of one that follows it. While several
// events have the same thing, only the last of them gives it back. `what` is the kind of step:
// SetCameraFollow, UpdatePlayerControlState or PauseLogic.

// Whether another event than that of the step will give the same thing back.
bool IsLentToOther(EMapEventDoType what, const Ref<MapEventNode>& step);
// Whether the step gives something back that another event still needs.
bool IsLeftToOther(const Ref<MapEventNode>& step);
// Gives everything back at once that an event had when it was broken off.
void EndLoans(const Ref<MapEventObj>& event);

// Whoever returns to a level finds these things as he left them, though running events begin anew.

// Notes in `MapEventManager::takers` what the event has taken or given back by this step.
void NoteLoans(const MapEventObj& event, const MapEventNode& step);
// Whether another event had given back what this step takes before the player left.
bool IsSettled(const MapEventObj& event, const Ref<MapEventNode>& step);
// Takes again what the player hadn't got back, if a running event will give it back.
void TakeAgain();

}  // namespace client::Vorn::ShootingGame
