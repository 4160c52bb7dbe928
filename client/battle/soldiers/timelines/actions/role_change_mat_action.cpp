/*
 * Puts one loaded material on the parts while the action plays and gives back the noted ones on
 * stop. EnterAction of the base must run before each play, since it notes the material to return.
 */
#include "client/battle/soldiers/timelines/actions/role_change_mat_action.h"

namespace client {

using engine::Material;

void RoleChangeMatAction::OnResPrepare(const Ref<engine::Entity>& asset) {
  LUA_METHOD(OnResPrepare, asset);
  replaceMat_ = Usable<Material>(asset);
}

void RoleChangeMatAction::DestoryRes() {
  LUA_METHOD(DestoryRes);
  replaceMat_ = none;
  RoleReplaceAction::DestoryRes();
}

void RoleChangeMatAction::PlayActionImmediate(bool bCross) {
  LUA_METHOD(PlayActionImmediate, bCross);
  if (!replaceMat_) return;
  for (const Part& part : parts_) {
    if (part.renderer) part.renderer->setSharedMaterial(replaceMat_);
  }
}

void RoleChangeMatAction::StopPlayAction() {
  LUA_METHOD(StopPlayAction);
  for (Part& part : parts_) {
    // Emptied even when the change is saved, so a second stop changes nothing.
    auto own = std::exchange(part.own, nullptr);
    if (!own || !own->material || !part.renderer || actionData->bSaveChange) continue;
    part.renderer->setSharedMaterial(own->material);
  }
}

}  // namespace client
