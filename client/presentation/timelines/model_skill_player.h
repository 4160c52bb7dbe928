#pragma once
#include <map>
#include <optional>

#include "client/core/lua/value.h"
#include "client/presentation/timelines/role_skill_config.h"
#include "engine/frame/routine.h"
#include "engine/motion/animation.h"

namespace client {

class RoleSkill;

// Plays the timelines of one part of a model, one at a time. A timeline is asked for by
// a number, whose meaning is the manager's; 0 is played when a number has no timeline.
class ModelSkillPlayer : public Object {
 public:
  static constexpr int kinds = 13;
  using FinishCallback = Delegate<void(Ref<ModelSkillPlayer>)>;

  // Sets the owner, a component on the model's root.
  void Initilize(const Ref<engine::Component>& owner);
  void InitSkillData();

  // Begins a timeline as soon as its resources are there; until then the last one stays
  // as it is. When neither this number nor 0 has a timeline, nothing happens. While the
  // owner is off, the callbacks run at once, but none for 0.
  void PlaySkillByEnum(int type, const FinishCallback& playFinishCb,
                       const Delegate<void()>& preparePlayCb,
                       const Delegate<void(float)>& updatePlayCb);
  engine::Routine YieldAniFinish(Ref<RoleSkill> skill, FinishCallback finishCb,
                                 Delegate<void()> preparePlayCb,
                                 Delegate<void(float)> updatePlayCb);
  // Goes on when the owner's object shows again: a timeline that repeats begins anew,
  // as does one that waited for its resources. Any other has ended by now.
  void GoOn();
  bool IsHaveSkill(int type);
  void SetRunSpeed(float speed);
  // Ends the play and lets the resources go; with `DestroyAll` the timelines, too.
  void Destory(bool DestroyAll);
  int plays() const;  // number of plays that have begun or ended so far

  std::optional<std::string> GetSkillTypeValueName(int type) const;
  Ref<RoleSkillData> FindSkillDataByName(const std::string& name) const;
  bool TryGetRoleSkill(const std::string& name, Out<Ref<RoleSkill>> skill);

  Weak<engine::ClipPlayer> animation;
  Ref<RoleSkillConfig> config;
  float runSpeed = 1;
  std::vector<std::string> skillValueNames;  // the timeline of each number; empty for none
  std::string slip() const;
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
  std::map<std::string, Ref<RoleSkill>> roleSkillDic_;  // timelines by name, as they were asked for
  Ref<RoleSkill> curPlayingSkill_;                      // the latest timeline, even if it has ended
  engine::Routine playerAtor_;                          // ends when the owner's object is hidden
  Request request_;                                     // the latest request, until it has ended
  int plays_ = 0;
};

}  // namespace client
