#include "client/presentation/audio_manager.h"

template class client::ManagerBase<client::AudioManager>;
template class client::ModuleManager<client::AudioManager>;
