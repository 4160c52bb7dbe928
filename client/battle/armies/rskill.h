#pragma once
#include "client/battle/armies/lskill.h"
#include "client/battle/armies/skill_show_item.h"

namespace client {

// Shows a skill: what its table lists, each in its time. It ends with the last of them, not with the fight.
class RSkill : public Actor {
 public:
  void SetLSkill(const Ref<LSkill>& skill);
  Ref<LSkill> GetLSkill() const;
  void OnReceiveMsg(int message, const Args& ps);  // for the rules to fill
  void Enable() override;                          // begins
  void Tick(float deltaTime) override;
  bool IsOver() const;  // nothing is left to show
  void Disable() override;

  void ShowSkill();
  // What goes with an army hides with it, and in the fog only the player's own fights are seen.
  bool IsHidden(SkillAnchor at) const;
  void InitFightPosData();
  bool CheckSpicalApply(const Ref<SkillDataItem>& item) const;  // its side is the player's own

  // Where something begins to show.
  engine::Vec3 GetShowPos(const Ref<SkillDataItem>& item) const;
  engine::Vec3 CaculatePos(const Ref<SkillDataItem>& item, int areaType,
                           const std::vector<float>& area) const;
  engine::Vec3 GetShowEffectPos(const Ref<SkillDataItem>& item, int areaType,
                                const std::vector<float>& area) const;
  // Where it is now, if it follows. Who has gone or fallen stays at his last place.
  engine::Vec3 GetFollowPos(const Ref<SkillDataItem>& item);
  engine::Vec3 GetAttackFollowPos(int64_t uid, bool isArm);
  engine::Vec3 GetDefineFollowPos(int64_t uid, bool isArm);
  // To whom it turns: the other side or, when nobody is there, ahead.
  engine::Vec3 GetFacedPos(const Ref<SkillDataItem>& item) const;
  int GetRelationColor() const;  // a FightManager::FightColor

  engine::Vec3 attackPos, releaserPos;  // the last known places of both sides
  BOOST_DESCRIBE_CLASS(RSkill, (Actor), (attackPos, releaserPos), (), ())

 private:
  void ShowItem(const Ref<SkillDataItem>& item);
  void GiveBack(const Ref<SkillShowItem>& shown);

  Ref<LSkill> lSkill_;
  engine::Vec3 ahead_;  // the attacker's way as it began
  std::vector<Ref<SkillShowItem>> showList_;
};

}  // namespace client
