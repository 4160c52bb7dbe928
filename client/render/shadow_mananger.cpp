/*
 * Keeps two flags that tell how the main light's shadow is to be redrawn; switching the frequency
 * either way also asks for a redraw at once.
 */
#include "client/render/shadow_mananger.h"

#include "client/core/manager_bodies.h"

namespace client {

void ShadowMananger::EnableShadowLowFrequency(bool enable) {
  LUA_METHOD(EnableShadowLowFrequency, enable);
  immediately = true;
  dynamicPass = !enable;
}

void ShadowMananger::ForceUpdateShadowProxy(bool refreshStaticShadowMap) {
  LUA_METHOD(ForceUpdateShadowProxy, refreshStaticShadowMap);
  immediately = true;
}

}  // namespace client

template class client::ManagerBase<client::ShadowMananger>;
template class client::ModuleManager<client::ShadowMananger>;
