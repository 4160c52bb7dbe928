#include "client/render/quality/dynamic_resolution.h"

#include "client/core/manager_bodies.h"

namespace client::Vorn::Quality {

void DynamicResolution::Init() { LUA_METHOD(Init); }

}  // namespace client::Vorn::Quality

template class client::ManagerBase<client::Vorn::Quality::DynamicResolution>;
