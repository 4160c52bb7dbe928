#include "client/battle/armies/larm.h"

namespace client {

LUA_EXPOSE(LArm);

}  // namespace client
