// Private fields that the rules know by name.

#include "client/core/lua/working_field.h"
#include "client/world/fog/bigworld_fog_manager.h"
#include "client/world/fog/fog_anim_actor.h"
#include "client/world/fog/fog_simulate_manager.h"
#include "client/world/fog/union_fake_fog_manager.h"
#include "client/world/fog/world_fog_data.h"

// The rules find these fields by the members' own names, so renaming a member here also changes
// what the rules must ask for.
LUA_FIELDS(client::BigworldFogManager, isInit, isRun, isThreadProcessing, lastUncoverFog,
           isNeedToUpdateViewLandBake, worldFogData, localFogSimualteService, unionFogManager);

LUA_FIELDS(client::FogAnimActor, isRunning, lastDeltaTime);

// These members end in an underscore, so the name for the rules is given separately.
LUA_FIELD(client::FogSimulateManager, _fogData, fogData_);
LUA_FIELD(client::FogSimulateManager, worldServerFactor, worldServerFactor_);
