#pragma once
#include "client/presentation/timelines/actions/role_replace_action.h"

namespace client {

// Draws the materials of the model, or of one of its nodes, with another shader.
class RoleChangeShaderAction : public RoleReplaceAction {
 public:
  using RoleReplaceAction::RoleReplaceAction;

  void PreLoadRes() override;
  void OnResPrepare(const Ref<engine::Entity>& asset) override;
  void DestoryRes() override;
  void PlayActionImmediate(bool bCross) override;
  void StopPlayAction() override;
  BOOST_DESCRIBE_CLASS(RoleChangeShaderAction, (RoleReplaceAction), (), (), ())

 private:
  Ref<engine::Shader> replaceShader_;
  bool loading_ = false;
};

}  // namespace client
