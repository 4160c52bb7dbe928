#include "client/presentation/timelines/actions/role_change_shader_action.h"

#include "client/assets/res_manager.h"

namespace client {

void RoleChangeShaderAction::PreLoadRes() {
  LUA_METHOD(PreLoadRes);
  if (bResOk || bResFail || std::exchange(loading_, true)) return;
  if (actionData->actionResName.empty()) return AssetLoadFinish(none);
  ResManager::Instance()->AsynLoadShader(actionData->actionResName, {this, WhenLoaded()});
}

void RoleChangeShaderAction::OnResPrepare(const Ref<engine::Entity>& asset) {
  LUA_METHOD(OnResPrepare, asset);
  replaceShader_ = Usable<engine::Shader>(asset);
}

void RoleChangeShaderAction::DestoryRes() {
  LUA_METHOD(DestoryRes);
  replaceShader_ = none;
  loading_ = false;
  RoleReplaceAction::DestoryRes();
}

void RoleChangeShaderAction::PlayActionImmediate(bool bCross) {
  LUA_METHOD(PlayActionImmediate, bCross);
  if (replaceShader_) Replace(replaceShader_);
}

void RoleChangeShaderAction::StopPlayAction() {
  LUA_METHOD(StopPlayAction);
  GiveBack();
}

}  // namespace client
