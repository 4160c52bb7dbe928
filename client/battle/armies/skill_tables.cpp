#include "client/battle/armies/skill_tables.h"

#include "engine/base/record.h"

namespace client {

REGISTER_TYPE(SkillData);
REGISTER_TYPE(RoleAnimShow);
REGISTER_TYPE(RoleAnimAttach);
LUA_EXPOSE(SkillData);
LUA_EXPOSE(RoleAnimShow);
LUA_EXPOSE(RoleAnimAttach);
LUA_EXPOSE(SkillDataItem);
LUA_EXPOSE(AttachObj);

}  // namespace client
