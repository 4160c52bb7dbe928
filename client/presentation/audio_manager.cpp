#include "client/presentation/audio_manager.h"

#include "client/core/manager_bodies.h"

template class client::ManagerBase<client::AudioManager>;
template class client::ModuleManager<client::AudioManager>;
