// Private fields of armies and fights that the rules know by name.

#include "client/battle/armies/actor_select_effect_manager.h"
#include "client/battle/armies/arm_actor.h"
#include "client/battle/armies/arm_effect_manager.h"
#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/effects/arm_effect_base.h"
#include "client/battle/armies/effects/select_effect.h"
#include "client/battle/armies/fight_manager.h"
#include "client/battle/armies/indicator.h"
#include "client/battle/armies/indicator_circle.h"
#include "client/battle/armies/larm.h"
#include "client/battle/armies/lfight.h"
#include "client/battle/armies/rarm.h"
#include "client/battle/armies/rarm_group.h"
#include "client/battle/armies/rarm_jobs_light.h"
#include "client/battle/armies/skill_config_manager.h"
#include "client/battle/armies/skill_manager.h"
#include "client/castles/lcastle.h"
#include "client/core/lua/working_field.h"

LUA_BARE_FIELDS(client::ActorSelectEffectManager, root, selectEffectDict, myArmSelect,
                myArmSelectPool);

// The second argument is the name that the rules use, the third is the member behind it. Renaming
// a member needs a change only in the third, while a changed script name cuts the rules off from
// the field.
LUA_FIELD(client::ArmActor, _lastPosition, lastPosition_);
// Lua tells capitals from small letters, so a member that begins with a capital needs its own line
// to be known by a small one.
LUA_FIELD(client::ArmActor, deathIndex, DeathIndex);
LUA_FIELD(client::ArmActor, scale, Scale);

LUA_BARE_FIELDS(client::ArmEffectBase, effectObject, effectPath, gfxPlayer);

LUA_FIELDS(client::ArmEffectManager, armEffectPool, armTypeFightEffect);
// ArmManager has a field of the same script name, but there it stands for root_. The class decides
// which member is meant.
LUA_FIELD(client::ArmEffectManager, _rArmRoot, armRoot_);

LUA_FIELDS(client::ArmManager, lArmPool, armPool, armGroupPool, delayRArms, simpleModeFun);
LUA_BARE_FIELDS(client::ArmManager, formationLodest, formationLod, soldierShowTime, soldierHideTime,
                currLod, typeFormat);
LUA_FIELD(client::ArmManager, _rArmRoot, root_);
LUA_FIELD(client::ArmManager, FunHandleArmDragEvent, isCanDrag_);
LUA_FIELD(client::ArmManager, _lodRegisterScale, scaleActions_);
LUA_FIELD(client::ArmManager, _lodRegisterLod, levelActions_);
LUA_FIELD(client::ArmManager, _isNeedToUpdateScale, hasNewScale_);
LUA_FIELD(client::ArmManager, isNeedChangeLod, hasNewLevel_);
LUA_FIELD(client::ArmManager, isNeedChangeView, hasNewView_);
LUA_FIELD(client::ArmManager, _placeScastleArenaConf, arenas_);

LUA_FIELD(client::FightManager, cityFightSize, cityFightSize_);
// The rules know two pools, while C++ keeps both inside fights_. The last argument picks one of
// them, logicPool here and renderPool below. The template's arguments must agree with the type of
// fights_, or the pointer to a member doesn't fit it.
LUA_FIELD(client::FightManager, _fightLPool, fights_,
          &client::SplitActors<int64_t, client::LFight, client::RFight, int>::logicPool);
LUA_FIELD(client::FightManager, _fightRPool, fights_,
          &client::SplitActors<int64_t, client::LFight, client::RFight, int>::renderPool);
LUA_FIELD(client::FightManager, _fightRoot, root_);
LUA_FIELD(client::FightManager, tickTime, ticks_);

LUA_FIELD(client::Indicator, filMesh, mesh_);

LUA_FIELDS(client::IndicatorCircle, circleMesh, maskMesh);

LUA_FIELDS(client::LArm, pathTimes, beginPassTime, pathIndex, isStealth);
LUA_FIELD(client::LArm, bSoldierDataChange, BSoldierDataChange);
LUA_FIELD(client::LArm, _pathPoints, path_);
LUA_FIELD(client::LArm, _marchClientBeginTime, marchBegan_);
LUA_FIELD(client::LArm, _bPress, isPressed_);
// From here to lastTapDownPos the rules use names of the army, but the values live in the
// TroopTarget that it holds as target_. The last argument leads one step further, from target_ to
// its member.
LUA_FIELD(client::LArm, longDragSendTips, target_, &client::TroopTarget::toldOfLongDrag_);
// Grows only while the finger is away from where the drag began, so it can be shorter than the
// whole drag.
LUA_FIELD(client::LArm, dragLegionTime, target_, &client::TroopTarget::seconds_);
// Counts calls of Look, not frames. A ray is cast at each multiple of three, so after a 5 the very
// next call looks.
LUA_FIELD(client::LArm, tempFrameCount, target_, &client::TroopTarget::looks_);
// Choose sets either this or the castle below, and Leave empties both.
LUA_FIELD(client::LArm, _lasetSelectMonsterTarget, target_, &client::TroopTarget::army_);
LUA_FIELD(client::LArm, _lastSelectCastleTarget, target_, &client::TroopTarget::castle_);
// A point on the screen, not in the world.
LUA_FIELD(client::LArm, lastTapDownPos, target_, &client::TroopTarget::beganAt_);
LUA_FIELD(client::LArm, lastSendLuaFrameCount, lastTold_);
LUA_FIELD(client::LArm, __offset, middleOfRange_);

LUA_FIELD(client::LFight, enemyList, enemyList_);

LUA_FIELDS(client::RArm, boxCollider, isStealthCanShow, isUpdateScale, soldierScale, orginLayer,
           curMoveEffectPath, bShowFightEffectTypeIndex, lastAnimType, bounds);
LUA_BARE_FIELDS(client::RArm, groupList, currFormat, isChangePos, isInitSoldier, isUpdateDir,
                tickStart, tickAdd, formatData, armJobsLight, armLayer, formationRoleIdDic,
                playingFightSound, playingRunSound, bShowCollisionArena);

LUA_BARE_FIELDS(client::RArmGroup, rarm, formatData, groupId, allLostCount, heroCount,
                isChangeSoldier, fightTargetUId, needTickFight);
LUA_FIELD(client::RArmGroup, _soldier, soldier_);

LUA_FIELD(client::RArmJobsLight, armMoveDir, direction_);
LUA_FIELD(client::RArmJobsLight, groupCount, count_);

LUA_BARE_FIELDS(client::SelectEffect, root, tween, closeTween, scaleMax, targetId, animation,
                closeTimeID);
LUA_FIELD(client::SelectEffect, isArmShow, fitted_);

LUA_FIELD(client::SkillConfigManager, targetId, targetId_);

LUA_FIELD(client::SkillManager, _lSkillPool, skillPool_);
// This pool is viewPool_ in C++, and only one letter of its script name sets it apart from the
// pool above.
LUA_FIELD(client::SkillManager, _rSkillPool, viewPool_);
LUA_FIELD(client::SkillManager, skillShowPool, showPool_);
LUA_FIELD(client::SkillManager, buffQueue, buffs_);
LUA_FIELD(client::SkillManager, _skillRoot, root_);
LUA_FIELD(client::SkillManager, FunHandleRelation, relation_);
