/*
 * Requests the replacement shader by name, at most once until the resources are dropped; an empty
 * name is answered at once with none.
 */
#include "client/presentation/timelines/actions/role_change_shader_action.h"

#include "client/assets/res_manager.h"

namespace client {

void RoleChangeShaderAction::PreLoadRes() {
  LUA_METHOD(PreLoadRes);
  if (bResOk || bResFail || std::exchange(loading_, true)) return;
  if (actionData->actionResName.empty()) return AssetLoadFinish(none);
  ResManager::Instance()->AsynLoadShader(actionData->actionResName, {this, WhenLoaded()});
}

void RoleChangeShaderAction::DestoryRes() {
  LUA_METHOD(DestoryRes);
  // Without this reset the next preload would return early and request nothing.
  loading_ = false;
  RoleReplaceWithAction::DestoryRes();
}

}  // namespace client
