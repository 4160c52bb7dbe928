#include "client/presentation/timelines/actions/role_change_mat_action.h"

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
  if (replaceMat_) Replace(replaceMat_);
}

void RoleChangeMatAction::StopPlayAction() {
  LUA_METHOD(StopPlayAction);
  for (const Part& part : parts_) {
    if (part.look) part.look->isExchanged = true;  // also by the rules, before this has begun
  }
  GiveBack();
}

}  // namespace client
