#pragma once
#include "client/presentation/timelines/actions/role_node_action.h"
#include "engine/ui/ui_particles.h"

namespace client {

// Shows particles of the user interface until the model goes over to another timeline.
// Their place is x and y of `vec3Param1`. `bindBone` hides them in the end.
class PlayUIParticleAction : public RoleNodeAction {
 public:
  PlayUIParticleAction(const Ref<engine::Component>& owner, const Ref<skillActionData>& data,
                       float duration);

  void PlayActionImmediate(bool bCross) override;
  void ExitAction() override;
  BOOST_DESCRIBE_CLASS(PlayUIParticleAction, (RoleNodeAction), (), (), ())

 private:
  Weak<engine::UiParticles> uiParticle_;
};

}  // namespace client
