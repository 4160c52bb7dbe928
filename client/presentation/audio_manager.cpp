/*
 * Exposes AudioManager to Lua and instantiates its two manager templates here.
 */
#include "client/presentation/audio_manager.h"

#include "client/core/manager_bodies.h"

namespace client {

LUA_EXPOSE(AudioManager);

}  // namespace client

template class client::ManagerBase<client::AudioManager>;
template class client::ModuleManager<client::AudioManager>;
