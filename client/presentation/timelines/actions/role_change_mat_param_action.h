#pragma once
#include <optional>

#include "client/presentation/timelines/actions/role_base_skill_action.h"
#include "engine/graphics/renderer.h"

namespace client {

// Lets a colour and a number of the model's shaders follow their courses. It touches no
// material, only the renderers' own values.
class RoleChangeMatParamAction : public RoleBaseSkillAction {
 public:
  RoleChangeMatParamAction(const Ref<engine::Component>& owner, const Ref<skillActionData>& data,
                           float duration);

  void PreLoadRes() override;
  void DestoryRes() override;
  void PlayActionImmediate(bool bCross) override;
  void TickSkillAction(float escapleTime) override;
  void StopPlayAction() override;
  void CacheCurMat();
  BOOST_DESCRIBE_CLASS(RoleChangeMatParamAction, (RoleBaseSkillAction), (), (), ())

 private:
  template <class Change>
  void ChangeValues(Change change);

  std::optional<engine::ShaderName> colorKey_, curveKey_;
  std::vector<Weak<engine::SkinnedRenderer>> parts_;  // renderers whose values are being changed
  engine::ShaderValues values_;  // the values, on their way from a renderer and back
  float actionLastTime_ = 0;     // seconds that the action lasts
};

}  // namespace client
