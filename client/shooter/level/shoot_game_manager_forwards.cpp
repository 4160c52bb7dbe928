// Methods that the rules find in the level, while another manager does the work: the method's name
// for the rules, the manager, and the name there. The manager's header explains the values.
#include "client/core/lua/forward.h"
#include "client/shooter/characters/character_manager.h"
#include "client/shooter/content/shoot_power_manager.h"
#include "client/shooter/content/shoot_skill_manager.h"
#include "client/shooter/content/shoot_skill_release_manager.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/level/shoot_local_data_manager.h"
#include "client/shooter/script/map_event_manager.h"

namespace client {

using namespace Vorn::ShootingGame;

// The team and its tasks
LUA_FORWARD(ShootGameManager, GetAllTeamPlayer, CharacterManager, GetAllTeamPlayer);
LUA_FORWARD(ShootGameManager, GetCurTaskInfo, ShootTaskManager, GetCurrTaskObj);
LUA_FORWARD(ShootGameManager, UpdateTaskProgress, ShootTaskManager, UpdateTaskProgress);

// The level's script, and what is recorded of it
LUA_FORWARD(ShootGameManager, TriggerEvent, MapEventManager, TriggerWaitEvent);
LUA_FORWARD(ShootGameManager, StartShootEvent, MapEventManager, StartEvent);
LUA_FORWARD(ShootGameManager, ClearGuideData, ShootLocalDataManager, ClearAllData);

// Skills and power
LUA_FORWARD(ShootGameManager, GetActiveSkillDataByIndex, ShootSkillManager,
            GetActiveSkillDataByIndex);
LUA_FORWARD(ShootGameManager, CheckSkillIsDragingByIndex, ShootSkillReleaseManager,
            CheckSkillIsDragingByIndex);
LUA_FORWARD(ShootGameManager, GetCurPowerPoint, ShootPowerManager, PowerPoint);
LUA_FORWARD(ShootGameManager, GetPowerNum, ShootPowerManager, PowerPoint);
LUA_FORWARD(ShootGameManager, GetMaxPowerPoint, ShootPowerManager, MaxPowerPoint);
LUA_FORWARD(ShootGameManager, SetPowerPoint, ShootPowerManager, SetPowerPoint);
LUA_FORWARD(ShootGameManager, ChangePowerPoint, ShootPowerManager, ChangePowerPoint);

// Statistics
LUA_FORWARD(ShootGameManager, GetKillMonsterCount, DamageManager, KillMonsterCount);
LUA_FORWARD(ShootGameManager, GetLevelDamageInfo, DamageManager, GetLevelDamageInfo);

}  // namespace client
