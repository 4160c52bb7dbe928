#pragma once
#include "client/presentation/timelines/actions/role_replace_action.h"

namespace client {

// Gives the model, or one of its nodes, another material.
class RoleChangeMatAction : public RoleReplaceWithAction<engine::Material> {
 public:
  using RoleReplaceWithAction::RoleReplaceWithAction;

  void StopPlayAction() override;
  BOOST_DESCRIBE_CLASS(RoleChangeMatAction, (RoleReplaceWithAction), (), (), ())
};

}  // namespace client
