/*
 * Finds mistakes in the stored tables of skills, roles and hit effects, and makes their types
 * known to the engine and to Lua. An item answers with a text on what it lacks, or with an empty
 * one.
 */
#include "client/battle/armies/skill_tables.h"

#include "client/core/twins.h"
#include "engine/base/record.h"

namespace client {

std::string SkillDataItem::slip() const {
  LUA_METHOD(slip);
  const bool isSilent = eventId == SkillShow::Sound && soundPath.empty();
  // Only x counts: a shake with the offect (0, 3, 0) is still, one with (-1, 0, 0) isn't.
  const bool isStill = eventId == SkillShow::Shake && offect.x == 0;
  return isSilent  ? "a Sound needs its soundPath"
         : isStill ? "a Shake needs its strength: the x of offect"
                   : "";
}
std::string SkillData::slip() const {
  LUA_METHOD(slip);
  return SlipOfTwins(skillDataMap, "skills", &SkillIdAndData::Id);
}
std::string RoleAnimShow::slip() const {
  LUA_METHOD(slip);
  return SlipOfTwins(roleItem, "roles", &RoleItem::roleId);
}
std::string RoleAnimAttach::slip() const {
  LUA_METHOD(slip);
  return SlipOfTwins(attachItem, "hit effects", &AttachObj::id);
}

REGISTER_TYPE(SkillData);
REGISTER_TYPE(RoleAnimShow);
REGISTER_TYPE(RoleAnimAttach);
LUA_EXPOSE(SkillData);
LUA_EXPOSE(RoleAnimShow);
LUA_EXPOSE(RoleAnimAttach);
LUA_EXPOSE(SkillDataItem);
LUA_EXPOSE(AttachObj);

}  // namespace client
