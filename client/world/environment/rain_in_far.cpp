#include "client/world/environment/rain_in_far.h"

namespace client {

void RainInFar::Enter(const Ref<RainManager>& rain) { LUA_METHOD(Enter, rain); }
void RainInFar::Exit(const Ref<RainManager>& rain) { LUA_METHOD(Exit, rain); }
void RainInFar::Tick(const Ref<RainManager>& rain, float deltaTime) {
  LUA_METHOD(Tick, rain, deltaTime);
}

}  // namespace client
