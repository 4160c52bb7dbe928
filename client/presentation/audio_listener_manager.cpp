#include "client/presentation/audio_listener_manager.h"

namespace client {

LUA_EXPOSE(AudioListenerManager);

}  // namespace client

template class client::ManagerBase<client::AudioListenerManager>;
template class client::ModuleManager<client::AudioListenerManager>;
