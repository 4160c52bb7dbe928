#include "client/battle/armies/larm.h"

namespace client {

LArm::LArm() { LUA_CONSTRUCTOR(LArm); }

void LArm::JumpTouchBegin() { LUA_METHOD(JumpTouchBegin); }

}  // namespace client
