#include "client/world/map/pages/map_vt_config.h"

namespace client {

void MapVTConfig::Init() { LUA_METHOD(Init); }

REGISTER_TYPE(MapVTConfig);

}  // namespace client
