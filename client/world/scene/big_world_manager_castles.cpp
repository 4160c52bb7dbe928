#include "client/castles/castle_manager.h"
#include "client/world/scene/big_world_manager.h"

namespace client {

engine::Vec3 BigWorldManager::GetCastleWoldPos(int64_t castleId) {
  LUA_METHOD(GetCastleWoldPos, castleId);
  return CastleManager::Instance()->GetCastleWorldPos(castleId);
}

}  // namespace client
