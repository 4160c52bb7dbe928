#include "client/render/shadows/shadow_mananger.h"

#include "client/core/lua_manager.h"
#include "client/core/manager_bodies.h"
#include "client/render/shadows/kmix_direction_shadow_feature_render.h"
#include "engine/frame/time.h"

namespace client {
namespace {

Vorn::Rendering::KMixDirectionShadowParams& params() {
  return Vorn::Rendering::KMixDirectionShadowFeatureRender::K_Params();
}

}  // namespace

void ShadowMananger::RenderShadow(bool isRender) {
  LUA_METHOD(RenderShadow, isRender);
  EnableShadowPass();
  isRenderShadow_ = isRender;
  if (!closed_) params().supportsMainLightShadows = isRender;
}

void ShadowMananger::SetShadowCameraVisible(bool visible) {
  LUA_METHOD(SetShadowCameraVisible, visible);
  closed_ = !visible;
  ForceUpdateShadowProxy(true);
  params().supportsMainLightShadows = visible;
}

void ShadowMananger::EnableShadowLowFrequency(bool enable) {
  LUA_METHOD(EnableShadowLowFrequency, enable);
  EnableShadowPass();
  EnableDynamicShadowPass(!enable);
}

void ShadowMananger::EnableDynamicShadowPass(bool enable) {
  LUA_METHOD(EnableDynamicShadowPass, enable);
  params().EnableDynamicPass = enable;
  IsDeferShadow = !enable;
}

void ShadowMananger::EnableShadowPass() {
  LUA_METHOD(EnableShadowPass);
  params().immediately = true;
}

void ShadowMananger::ForceUpdateShadowProxy(bool refreshStaticShadowMap) {
  LUA_METHOD(ForceUpdateShadowProxy, refreshStaticShadowMap);
  EnableShadowPass();
}

void ShadowMananger::UpdatePreivewShadow(const Ref<IMessage>& message) {
  LUA_METHOD(UpdatePreivewShadow, message);
  updateWaits_ = true;
}

void ShadowMananger::SetLOD(int lod) {
  LUA_METHOD(SetLOD, lod);
  if (lod == 0) lodTime_ = engine::Time::now();
}

void ShadowMananger::DisablePipelineReceiveShadows(const LodData& band) {
  LUA_METHOD(DisablePipelineReceiveShadows, band);
  Ref<LuaManager> rules = LuaManager::Instance();
  if (auto quality = rules->GetLuaGlobalTable<LuaTable>("QualityConfig")) {
    auto disable = quality.Get<Delegate<void(int, int)>>("DisableReceiveShadow");
    disable(static_cast<int>(band.ShadowOpVal), band.Id);
  }
}

}  // namespace client

template class client::ManagerBase<client::ShadowMananger>;
template class client::ModuleManager<client::ShadowMananger>;
