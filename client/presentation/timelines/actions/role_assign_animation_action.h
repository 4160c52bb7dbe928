#pragma once
#include "client/presentation/timelines/actions/role_animation_action.h"

namespace client {

// Plays a clip on the named node, which may stand anywhere in the scene.
class RoleAssignAnimationAction : public RoleAnimationAction {
 public:
  RoleAssignAnimationAction(const Ref<engine::ClipPlayer>& animation,
                            const Ref<engine::Component>& owner, const Ref<skillActionData>& data,
                            float duration);
  BOOST_DESCRIBE_CLASS(RoleAssignAnimationAction, (RoleAnimationAction), (), (), ())
};

}  // namespace client
