#include "client/battle/armies/rarm.h"

namespace client {

LUA_EXPOSE(RArm);

}  // namespace client
