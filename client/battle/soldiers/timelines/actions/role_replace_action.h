#pragma once
#include <memory>

#include "client/battle/soldiers/timelines/actions/role_base_skill_action.h"
#include "engine/graphics/renderer.h"

namespace client {

// How a renderer is drawn when no timeline changes it.
struct OwnLook {
  Ref<engine::Material> material;
  Ref<engine::Shader> shader;
};

// Base of what exchanges how the model, or one of its nodes, is drawn. It remembers the look before each
// play, when the last timeline has given its own changes back, and until it has given back its own.
class RoleReplaceAction : public RoleBaseSkillAction {
 public:
  RoleReplaceAction(const Ref<engine::Component>& owner, const Ref<skillActionData>& data,
                    float duration);

  void DestoryRes() override;
  void EnterAction() override;
  BOOST_DESCRIBE_CLASS(RoleReplaceAction, (RoleBaseSkillAction), (), (), ())

 protected:
  struct Part {
    Weak<engine::Renderer> renderer;
    std::shared_ptr<const OwnLook> own;  // the same for all actions that change it at a time
  };
  std::vector<Part> parts_;

 private:
  void FindParts();
};

}  // namespace client
