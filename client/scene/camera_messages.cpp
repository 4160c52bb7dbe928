#include "client/scene/camera_messages.h"

#include "engine/base/describe.h"
#include "engine/base/log.h"

namespace client {

LUA_EXPOSE(LodIdChange);
LUA_EXPOSE(LodChangeMessage);
LUA_EXPOSE(LodDiveMsg);
LUA_EXPOSE(LongMovMsg);

void PostGuarded(EEventType event, const Ref<IMessage>& message) {
  engine::guarded(std::string("listener of ") + engine::enumName(event),
                  [&] { EventManager::Instance()->PostMessage(event, message); });
}

}  // namespace client
