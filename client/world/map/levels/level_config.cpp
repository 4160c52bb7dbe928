/*
 * Exposes the level records and the demo actor to Lua and registers their types; it holds no
 * logic.
 */
#include "client/world/map/levels/level_config.h"

namespace client {

LUA_EXPOSE(LevelConfig);
LUA_EXPOSE(LevelActorConfig);
LUA_EXPOSE(LevelEditorConfig);
LUA_EXPOSE(LevelPropertyDefineConfig);
LUA_EXPOSE(DemoActor);
REGISTER_TYPE(LevelConfig);
REGISTER_TYPE(LevelActorConfig);
REGISTER_TYPE(LevelEditorConfig);
REGISTER_TYPE(LevelPropertyDefineConfig);
REGISTER_TYPE(DemoActor);

}  // namespace client
