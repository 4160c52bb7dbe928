#pragma once
#include "client/presentation/timelines/actions/role_base_skill_action.h"
#include "client/presentation/timelines/role_skill_config.h"

namespace client {

// A timeline on one model, with an object for each of its actions. It can be played
// again and again.
class RoleSkill : public Object {
 public:
  RoleSkill(const Ref<engine::ClipPlayer>& animation, const Ref<engine::Component>& owner,
            const Ref<RoleSkillData>& data);

  void PrePareLoadRes();
  bool skillResIsOk() const;  // whether all loads have ended; failed ones count, too
  void PlaySkill();
  void RunSkill(float escapleTime);
  float GetDurcation() const;
  void ExitSkill();  // the model goes over to another timeline
  void Destory();    // drops the resources; the next play loads them again
  void SetRunSpeed(float speed);

  const Ref<RoleSkillData> skillData;
  std::vector<Ref<RoleBaseSkillAction>> skillActions;
  BOOST_DESCRIBE_CLASS(RoleSkill, (Object), (skillData, skillActions), (), ())

 private:
  template <class Call>
  void ForActions(Call call);
  template <class Call>
  void Step(Call call);

  int exits_ = 0;
};

}  // namespace client
