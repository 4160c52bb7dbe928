#pragma once
#include <unordered_map>

#include "client/core/collections/live_list.h"
#include "client/core/scene_singleton.h"
#include "client/shooter/content/base_skill_obj.h"

namespace client::Vorn::ShootingGame {

// Makes the skills of a level, keeps those behind the player's buttons, and runs the ones that have
// been started.
class ShootSkillManager : public SceneSingleton<ShootSkillManager> {
 public:
  Ref<SkillInfo> GetSkillConfigById(int skillInfoId);  // an empty one for an unknown id
  // Makes a character's skill; none when the skill has no class.
  Ref<BaseSkillObj> CreateSkillObjById(const Ref<ChaState>& chaState, int skillId, bool initial);
  void AddActiveSkill(const Ref<ChaState>& chaState, int skillId);
  // Puts the skills that the player uses himself behind buttons. Those that have a button keep it.
  void AddSlots(const Ref<ChaState>& chaState, const std::vector<int>& skillIds);
  void PlayActiveSkill(int index, const Ref<ChaState>& lockTarget, engine::Vec3 position,
                       engine::Quat rotation);
  void PlaySkill(const Ref<ChaState>& chaState, const std::vector<int>& skillIds);
  Ref<BaseSkillObj> PlaySkill(const Ref<ChaState>& chaState, int skillId);
  void PlaySkill(const Ref<BaseSkillObj>& skillObj);
  Ref<BaseSkillObj> GetActiveSkillDataByIndex(int index) const;
  bool CheckSkillReleaseDistance(const Ref<BaseSkillObj>& skillObj) const;
  void DoUpdate(float deltaTime);
  // Ends a skill after an error. Its caster may go on.
  void Fail(const Ref<BaseSkillObj>& skill);
  void Dispose() override;

  // Skills behind buttons, by slot.
  Ref<LiveList<Ref<BaseSkillObj>>> activeSkillList = New<LiveList<Ref<BaseSkillObj>>>();
  std::vector<Ref<BaseSkillObj>> runningSkillList;
  std::unordered_map<int, Ref<SkillInfo>> skillInfoCache;  // configurations by id
  BOOST_DESCRIBE_CLASS(ShootSkillManager, (SceneSingleton<ShootSkillManager>),
                       (activeSkillList, runningSkillList, skillInfoCache), (), ())

 private:
  void Run(const Ref<BaseSkillObj>& skill);
  void End(const Ref<BaseSkillObj>& skill);
};

}  // namespace client::Vorn::ShootingGame
