#include "client/presentation/audio_listener_manager.h"

template class client::ManagerBase<client::AudioListenerManager>;
template class client::ModuleManager<client::AudioListenerManager>;
