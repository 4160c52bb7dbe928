#include "client/castles/rcastle.h"

namespace client {

RCastle::RCastle() { LUA_CONSTRUCTOR(RCastle); }

}  // namespace client
