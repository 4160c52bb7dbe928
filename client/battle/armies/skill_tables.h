#pragma once
#include <string>
#include <vector>

#include "client/battle/armies/attach_obj.h"
#include "client/battle/soldiers/effects/role_action.h"
#include "engine/assets/asset.h"

namespace client {

enum class SkillShow { None = 0, Effect = 1, Area = 2, OtherArea = 3, Shake = 4, Sound = 6 };
BOOST_DESCRIBE_ENUM(SkillShow, None, Effect, Area, OtherArea, Shake, Sound)

// Where something shows: at the unit whose fight it is, at that unit's main enemy, or
// on the struck ground.
BOOST_DEFINE_ENUM_CLASS(SkillAnchor, Attacker, Releaser, Area)

BOOST_DEFINE_ENUM_CLASS(SkillCheck, Always, OwnAttacker, OwnReleaser)

// One thing that a skill shows. Nobody changes these records once they are loaded.
class SkillDataItem : public Object {
 public:
  float delayTime = 0;  // seconds from the skill's beginning
  SkillShow eventId = SkillShow::None;
  std::string objPath;  // path of the model
  bool isFollowMove = true;
  SkillAnchor applyObj = SkillAnchor::Attacker;
  // The model's offset from its anchor. For a shake of the camera its x is the strength.
  engine::Vec3 offect;
  float applyTime = 1;  // seconds for which something shows
  std::string soundPath;
  SkillCheck showCheck = SkillCheck::Always;  // which side must be the player's own
  static constexpr engine::Limit limits[] = {{"delayTime", 0, 100}, {"applyTime", 0}};
  std::string slip() const;
  BOOST_DESCRIBE_CLASS(SkillDataItem, (Object),
                       (delayTime, eventId, objPath, isFollowMove, applyObj, offect, applyTime,
                        soundPath, showCheck),
                       (), ())
};

struct SkillIdAndData {
  int Id = 0;
  std::vector<Ref<SkillDataItem>> itemList;
};
BOOST_DESCRIBE_STRUCT(SkillIdAndData, (), (Id, itemList))

// How a role fights, as a stored table tells.
struct RoleItem {
  int roleId = 0;
  std::vector<Ref<RoleAction>> roleAnim;  // what the role fires, for each of its animations
  // Sounds that are heard while many soldiers of this role fight, and while they march.
  std::string battleSound, runSound;
  int attackArea = 0;  // 0 if the role attacks single soldiers, not an area
  // The role's clips start anywhere, so that a formation doesn't move in step.
  bool animRandom = false;
};
BOOST_DESCRIBE_STRUCT(RoleItem, (),
                      (roleId, roleAnim, battleSound, runSound, attackArea, animRandom))

// The stored tables of skills, roles and hit effects.
class SkillData : public engine::Record {
 public:
  std::vector<SkillIdAndData> skillDataMap;
  std::string slip() const;
  BOOST_DESCRIBE_CLASS(SkillData, (engine::Record), (skillDataMap), (), ())
};
class RoleAnimShow : public engine::Record {
 public:
  std::vector<RoleItem> roleItem;
  std::string slip() const;
  BOOST_DESCRIBE_CLASS(RoleAnimShow, (engine::Record), (roleItem), (), ())
};
class RoleAnimAttach : public engine::Record {
 public:
  std::vector<Ref<AttachObj>> attachItem;
  std::string slip() const;
  BOOST_DESCRIBE_CLASS(RoleAnimAttach, (engine::Record), (attachItem), (), ())
};

}  // namespace client
