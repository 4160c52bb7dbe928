// Private fields that the rules know by name.

#include "client/core/lua/working_field.h"
#include "client/world/fog/bigworld_fog_manager.h"
#include "client/world/fog/fog_anim_actor.h"
#include "client/world/fog/fog_simulate_manager.h"
#include "client/world/fog/union_fake_fog_manager.h"
#include "client/world/fog/world_fog_data.h"

LUA_FIELD(client::BigworldFogManager, _isInit, isInit_);
LUA_FIELD(client::BigworldFogManager, _isRun, isRun_);
LUA_FIELD(client::BigworldFogManager, _isThreadProcessing, isThreadProcessing_);
LUA_FIELD(client::BigworldFogManager, _lastUncoverFog, lastUncoverFog_);
LUA_FIELD(client::BigworldFogManager, _isNeedToUpdateViewLandBake, isNeedToUpdateViewLandBake_);
LUA_FIELD(client::BigworldFogManager, _worldFogData, worldFogData_);
LUA_FIELD(client::BigworldFogManager, _localFogSimualteService, localFogSimualteService_);
LUA_FIELD(client::BigworldFogManager, _unionFogManager, unionFogManager_);

LUA_FIELD(client::FogAnimActor, _isRunning, isRunning_);
LUA_FIELD(client::FogAnimActor, _lastDeltaTime, lastDeltaTime_);

LUA_FIELD(client::FogSimulateManager, _fogData, fogData_);
LUA_FIELD(client::FogSimulateManager, worldServerFactor, worldServerFactor_);
