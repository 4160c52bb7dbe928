#pragma once
#include "client/shooter/script/map_event_records.h"

namespace client::Vorn::ShootingGame {

class ChaState;

// Events of a level take the camera, the controls and the battle from the player. One step takes
// it, and a later one gives it back: of the same event, or of one that follows it. While several
// events have the same thing, only the last of them gives it back. `what` is the kind of step:
// SetCameraFollow, UpdatePlayerControlState or PauseLogic.

// Whether another event than that of the step will give the same thing back.
bool IsLentToOther(EMapEventDoType what, const Ref<MapEventNode>& step);
// Whether the step gives something back that another event still needs.
bool IsLeftToOther(const Ref<MapEventNode>& step);
// Gives everything back at once that an event had when it was broken off, and lets characters go.
void EndLoans(const Ref<MapEventObj>& event);

// Scenes let characters perform, or stand still. `id` is by what the script knows the character.

void Still(const Ref<MapEventObj>& event, int id, const Ref<ChaState>& one);
void LetAct(int id, const Ref<ChaState>& one);
void NoteGesture(const Ref<MapEventObj>& event, const std::pair<int, std::string>& gesture,
                 bool begins);
// The scene of an event goes on in the one to which it has led.
void HandOn(const MapEventObj& event);
// Lets a hero who fought by himself go on when a scene is over. Scripts let others act again by a step of their
// own, but know nothing of him.
void LetHeroAct(const MapEventObj& event);

// Whoever returns to a level finds these things as he left them.

void NoteLoan(const MapEventNode& step);  // in `MapEventManager::loans`
std::vector<int> LoansNow();              // without those that were given back in another way
void TakeAgain();                         // what the player hadn't when he left

}  // namespace client::Vorn::ShootingGame
