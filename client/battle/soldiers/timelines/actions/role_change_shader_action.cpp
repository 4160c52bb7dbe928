/*
 * Gives the parts' materials another shader while the action plays. PreLoadRes asks for it,
 * OnResPrepare keeps it, and the stop puts back the shader that the base's EnterAction noted.
 */
#include "client/battle/soldiers/timelines/actions/role_change_shader_action.h"

#include "client/assets/res_manager.h"

namespace client {

using engine::Material;
using engine::Shader;

void RoleChangeShaderAction::PreLoadRes() {
  LUA_METHOD(PreLoadRes);
  // The exchange marks the load as begun, so further calls don't start a second one until
  // DestoryRes resets it.
  if (bResOk || bResFail || std::exchange(loading_, true)) return;
  if (actionData->actionResName.empty()) return AssetLoadFinish(none);
  ResManager::Instance()->AsynLoadShader(actionData->actionResName, {this, WhenLoaded()});
}

void RoleChangeShaderAction::OnResPrepare(const Ref<engine::Entity>& asset) {
  LUA_METHOD(OnResPrepare, asset);
  replaceShader_ = Usable<Shader>(asset);
}

void RoleChangeShaderAction::DestoryRes() {
  LUA_METHOD(DestoryRes);
  replaceShader_ = none;
  loading_ = false;
  RoleReplaceAction::DestoryRes();
}

void RoleChangeShaderAction::PlayActionImmediate(bool bCross) {
  LUA_METHOD(PlayActionImmediate, bCross);
  if (!replaceShader_) return;
  for (const Part& part : parts_) {
    // Without a noted material there would be no shader to put back.
    if (!part.renderer || !part.own || !part.own->material) continue;
    part.renderer->material()->setShader(replaceShader_);
  }
}

void RoleChangeShaderAction::StopPlayAction() {
  LUA_METHOD(StopPlayAction);
  for (Part& part : parts_) {
    auto own = std::exchange(part.own, nullptr);
    if (!own || !own->shader || actionData->bSaveChange) continue;
    Ref<Material> present = part.renderer ? part.renderer->sharedMaterial() : none;
    // Leaves the renderer alone if it already shows its own shader.
    if (present && present->shader() != own->shader) {
      part.renderer->material()->setShader(own->shader);
    }
  }
}

}  // namespace client
