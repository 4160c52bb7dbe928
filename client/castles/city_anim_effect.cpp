#include "client/castles/city_anim_effect.h"

namespace client {

CityAnimEffect::CityAnimEffect() { LUA_CONSTRUCTOR(CityAnimEffect); }

}  // namespace client
