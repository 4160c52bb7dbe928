#pragma once
#include <set>
#include <string>

#include "client/shooter/layout/map_info.h"
#include "client/shooter/script/map_event_records.h"

namespace client::Vorn::ShootingGame {

// What the parts of a level name must be there, or an event never begins, a step never ends, a fence
// rises and no boss comes. These write an error line for each name that leads nowhere, and for each
// id that is given twice. `file` tells where the part is written.

// `seconds` are those after which the level is lost.
void CheckLayout(const std::string& file, const MapInfo& map, int seconds);
// Whether the player is born where somebody can walk, and his enemies where he or his weapons get, once the
// level has its ground. `reach` is how far these carry.
void CheckBirthplace(const std::string& file, const MapInfo& map, float reach);
// `others` are the events that the level has besides those of this script.
void CheckScript(const std::string& file, const MapEventTriggerScirptObj& script,
                 const MapInfo& map, const std::set<int>& others);

}  // namespace client::Vorn::ShootingGame
