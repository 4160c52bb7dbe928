#pragma once
#include "client/presentation/timelines/actions/role_node_action.h"
#include "engine/ui/ui_particles.h"

namespace client {

// Shows particles of the user interface, at the first two numbers, until the model goes over to another
// timeline. `bindBone` hides them then.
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
