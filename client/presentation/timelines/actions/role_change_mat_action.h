#pragma once
#include "client/presentation/timelines/actions/role_replace_action.h"

namespace client {

// Gives the model, or one of its nodes, another material.
class RoleChangeMatAction : public RoleReplaceAction {
 public:
  using RoleReplaceAction::RoleReplaceAction;

  void OnResPrepare(const Ref<engine::Entity>& asset) override;
  void DestoryRes() override;
  void PlayActionImmediate(bool bCross) override;
  void StopPlayAction() override;
  BOOST_DESCRIBE_CLASS(RoleChangeMatAction, (RoleReplaceAction), (), (), ())

 private:
  Ref<engine::Material> replaceMat_;
};

}  // namespace client
