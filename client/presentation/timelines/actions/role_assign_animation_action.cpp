#include "client/presentation/timelines/actions/role_assign_animation_action.h"

#include "engine/scene/scene.h"

namespace client {

using engine::ClipPlayer;

RoleAssignAnimationAction::RoleAssignAnimationAction(const Ref<ClipPlayer>& animation,
                                                     const Ref<engine::Component>& owner,
                                                     const Ref<skillActionData>& data,
                                                     float duration)
    : RoleAnimationAction(animation, owner, data, duration) {
  LUA_CONSTRUCTOR(RoleAssignAnimationAction, animation, owner, data, duration);
  Ref<engine::Transform> node = Node();
  Ref<engine::SceneObject> object = node ? node->object() : engine::findObject(data->boneName);
  if (object) this->animation = object->getOrAdd<ClipPlayer>();
}

}  // namespace client
