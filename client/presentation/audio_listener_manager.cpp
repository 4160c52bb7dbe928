/*
 * Instantiates the two manager templates for AudioListenerManager in this source file.
 */
#include "client/presentation/audio_listener_manager.h"

#include "client/core/manager_bodies.h"

template class client::ManagerBase<client::AudioListenerManager>;
template class client::ModuleManager<client::AudioListenerManager>;
