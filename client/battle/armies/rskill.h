#pragma once
#include "client/battle/armies/lskill.h"
#include "client/battle/armies/skill_show_item.h"

namespace client {

// Shows a skill: everything that the skill's table lists, each in its time. It ends
// with the last of them, not with the fight.
class RSkill : public Actor {
 public:
  void SetLSkill(const Ref<LSkill>& skill);
  Ref<LSkill> GetLSkill() const;
  void OnReceiveMsg(int message, const Args& ps);  // does nothing until the rules replace it
  void Enable() override;                          // begins to show the skill
  void Tick(float deltaTime) override;
  bool IsOver() const;  // whether nothing is left to show
  void Disable() override;

  void ShowSkill();
  // Whether one side of the fight, and so what a skill shows there, is hidden. Stealth
  // hides armies; fog hides both sides, unless one of them is the player's own.
  bool IsHidden(SkillAnchor at) const;
  void InitFightPosData();
  bool IsInView(const SkillDataItem& item, engine::Vec3 place) const;
  // Whether an entry of the skill may show, since some are only for the player's own side of the
  // fight.
  bool CheckSpicalApply(const Ref<SkillDataItem>& item) const;

  // The place where an entry of the skill begins to show.
  engine::Vec3 GetShowPos(const Ref<SkillDataItem>& item) const;
  engine::Vec3 CaculatePos(const Ref<SkillDataItem>& item, int areaType,
                           const std::vector<float>& area) const;
  engine::Vec3 GetShowEffectPos(const Ref<SkillDataItem>& item, int areaType,
                                const std::vector<float>& area) const;
  // The place of an entry that follows its side of the fight. When that side has gone or fallen,
  // the entry stays at the last place.
  engine::Vec3 GetFollowPos(const Ref<SkillDataItem>& item);
  engine::Vec3 GetAttackFollowPos(int64_t uid, bool isArm);
  engine::Vec3 GetDefineFollowPos(int64_t uid, bool isArm);
  // The place to which an effect turns: that of the other side or, when nobody is there, a place
  // ahead.
  engine::Vec3 GetFacedPos(const Ref<SkillDataItem>& item) const;
  int GetRelationColor() const;  // the skill's colour, a FightManager::FightColor

  engine::Vec3 attackPos, releaserPos;  // the last known places of both sides
  BOOST_DESCRIBE_CLASS(RSkill, (Actor), (attackPos, releaserPos), (), ())

 private:
  void ShowItem(const Ref<SkillDataItem>& item);
  void GiveBack(const Ref<SkillShowItem>& shown);

  Ref<LSkill> lSkill_;
  engine::Vec3 ahead_;  // the attacker's direction when the skill began
  std::vector<Ref<SkillShowItem>> showList_;
};

}  // namespace client
