#include "client/world/environment/environment_time_ctrl.h"

#include "client/assets/res_manager.h"
#include "client/world/environment/enviroment_time_manager.h"
#include "engine/base/record.h"

namespace client {

EnvironmentTimeCtrl::EnvironmentTimeCtrl() { LUA_CONSTRUCTOR(EnvironmentTimeCtrl); }

void EnvironmentTimeCtrl::onEnable() {
  LUA_METHOD(onEnable);
  if (reference_) return;
  Ref<Vorn::Res::AssetOperationHandle> handle;
  reference_ = ResManager::Instance()->LoadSync("Asset/ETParams", handle, false, false);
  auto param = handle ? refCast<client::ETParam>(handle->AssetObject()) : none;
  if (!param) return;
  ETParam = param;
  EnviromentTimeManager::Instance()->Init(param);
}

void EnvironmentTimeCtrl::onDestroy() {
  LUA_METHOD(onDestroy);
  if (reference_) std::exchange(reference_, none)->Release();
}

REGISTER_TYPE(EnvironmentTimeCtrl);

}  // namespace client
