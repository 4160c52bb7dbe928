#pragma once
#include <map>
#include <optional>

#include "client/core/lua/value.h"
#include "client/presentation/timelines/role_skill_config.h"
#include "engine/frame/routine.h"
#include "engine/motion/animation.h"

namespace client {

class RoleSkill;

// Plays the timelines of one part of a model, one at a time. What it does is asked for by a number, whose
// meaning is the manager's; 0 is what it does when it has no timeline for another one.
class ModelSkillPlayer : public Object {
 public:
  static constexpr int kinds = 13;
  using FinishCallback = Delegate<void(Ref<ModelSkillPlayer>)>;

  // The owner stands on the model's root.
  void Initilize(const Ref<engine::Component>& owner);
  void InitSkillData();

  // Begins as soon as the timeline's resources are there; until then the last one stays as it is. Without
  // a timeline for it, or while the owner is off, the callbacks run at once.
  void PlaySkillByEnum(int type, const FinishCallback& playFinishCb,
                       const Delegate<void()>& preparePlayCb,
                       const Delegate<void(float)>& updatePlayCb);
  engine::Routine YieldAniFinish(Ref<RoleSkill> skill, FinishCallback finishCb,
                                 Delegate<void()> preparePlayCb,
                                 Delegate<void(float)> updatePlayCb);
  // The owner's object shows again: what repeats begins anew, as does what waited for its resources, and
  // anything else has ended by now.
  void GoOn();
  bool IsHaveSkill(int type);
  void SetRunSpeed(float speed);
  // Ends the play and lets the resources go; with `DestroyAll` the timelines, too.
  void Destory(bool DestroyAll);
  int plays() const;  // those begun or ended so far

  std::optional<std::string> GetSkillTypeValueName(int type) const;
  Ref<RoleSkillData> FindSkillDataByName(const std::string& name) const;
  bool TryGetRoleSkill(const std::string& name, Out<Ref<RoleSkill>> skill);

  Weak<engine::ClipPlayer> animation;
  Ref<RoleSkillConfig> config;
  float runSpeed = 1;
  std::vector<std::string> skillValueNames;  // the timeline of each number; empty for none
  BOOST_DESCRIBE_CLASS(ModelSkillPlayer, (Object), (animation, config, runSpeed, skillValueNames),
                       (), ())

 private:
  struct Request {
    Ref<RoleSkill> skill;
    FinishCallback finishCb;
    Delegate<void()> preparePlayCb;
    Delegate<void(float)> updatePlayCb;
  };
  void Begin(const Ref<RoleSkill>& skill, const FinishCallback& finishCb,
             const Delegate<void()>& preparePlayCb, const Delegate<void(float)>& updatePlayCb);
  void End(const Ref<RoleSkill>& skill, const FinishCallback& finishCb);
  void StopPlay();

  Weak<engine::Component> owner_;
  std::map<std::string, Ref<RoleSkill>> roleSkillDic_;  // by name, as they were asked for
  Ref<RoleSkill> curPlayingSkill_;                      // also when it has ended
  engine::Routine playerAtor_;                          // ends when its object is hidden
  Request request_;                                     // the latest one, until it has ended
  int plays_ = 0;
};

}  // namespace client
