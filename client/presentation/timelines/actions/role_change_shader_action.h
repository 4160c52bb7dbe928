#pragma once
#include "client/presentation/timelines/actions/role_replace_action.h"

namespace client {

// Draws the materials of the model, or of one of its nodes, with another shader.
class RoleChangeShaderAction : public RoleReplaceWithAction<engine::Shader> {
 public:
  using RoleReplaceWithAction::RoleReplaceWithAction;

  void PreLoadRes() override;
  void DestoryRes() override;
  BOOST_DESCRIBE_CLASS(RoleChangeShaderAction, (RoleReplaceWithAction), (), (), ())

 private:
  bool loading_ = false;
};

}  // namespace client
