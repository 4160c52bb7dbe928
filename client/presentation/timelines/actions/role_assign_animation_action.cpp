/*
 * Points the inherited clip playing at the clip player of the object that the record names. This
 * happens in the constructor, since loading later adds the clip to whichever player `animation`
 * holds by then.
 */
#include "client/presentation/timelines/actions/role_assign_animation_action.h"

#include "client/ui/panels/ui_helper.h"
#include "engine/scene/scene.h"

namespace client {

using engine::ClipPlayer;

RoleAssignAnimationAction::RoleAssignAnimationAction(const Ref<ClipPlayer>& animation,
                                                     const Ref<engine::Component>& owner,
                                                     const Ref<skillActionData>& data,
                                                     float duration)
    : RoleAnimationAction(animation, owner, data, duration) {
  LUA_CONSTRUCTOR(RoleAssignAnimationAction, animation, owner, data, duration);
  if (data->boneName.empty()) return;  // there are objects without a name, too
  Ref<engine::Transform> node = UIHelper::FindChild(data->boneName, owner->transform());
  // Nodes below the owner come first, then the whole scene. If neither has the name, the player
  // passed in stays.
  Ref<engine::SceneObject> object = node ? node->object() : engine::findObject(data->boneName);
  if (object) this->animation = object->getOrAdd<ClipPlayer>();
}

}  // namespace client
