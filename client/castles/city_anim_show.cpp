/*
 * Exposes both classes to Lua and registers CityAnimShow as a type.
 */
#include "client/castles/city_anim_show.h"

#include "engine/base/record.h"

namespace client {

LUA_EXPOSE(CityItem);
LUA_EXPOSE(CityAnimShow);

REGISTER_TYPE(CityAnimShow);

}  // namespace client
