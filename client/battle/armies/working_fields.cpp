// Private fields that the rules know by name.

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

LUA_FIELD(client::ActorSelectEffectManager, root, root_);
LUA_FIELD(client::ActorSelectEffectManager, selectEffectDict, selectEffectDict_);
LUA_FIELD(client::ActorSelectEffectManager, myArmSelect, myArmSelect_);
LUA_FIELD(client::ActorSelectEffectManager, myArmSelectPool, myArmSelectPool_);

LUA_FIELD(client::ArmActor, _lastPosition, lastPosition_);
LUA_FIELD(client::ArmActor, deathIndex, DeathIndex);
LUA_FIELD(client::ArmActor, scale, Scale);

LUA_FIELD(client::ArmEffectBase, effectObject, effectObject_);
LUA_FIELD(client::ArmEffectBase, effectPath, effectPath_);
LUA_FIELD(client::ArmEffectBase, gfxPlayer, gfxPlayer_);

LUA_FIELD(client::ArmEffectManager, _armEffectPool, armEffectPool_);
LUA_FIELD(client::ArmEffectManager, _armTypeFightEffect, armTypeFightEffect_);
LUA_FIELD(client::ArmEffectManager, _rArmRoot, armRoot_);

LUA_FIELD(client::ArmManager, _lArmPool, lArmPool_);
LUA_FIELD(client::ArmManager, _armPool, armPool_);
LUA_FIELD(client::ArmManager, _armGroupPool, armGroupPool_);
LUA_FIELD(client::ArmManager, _delayRArms, delayRArms_);
LUA_FIELD(client::ArmManager, formationLodest, formationLodest_);
LUA_FIELD(client::ArmManager, formationLod, formationLod_);
LUA_FIELD(client::ArmManager, soldierShowTime, soldierShowTime_);
LUA_FIELD(client::ArmManager, soldierHideTime, soldierHideTime_);
LUA_FIELD(client::ArmManager, currLod, currLod_);
LUA_FIELD(client::ArmManager, typeFormat, typeFormat_);
LUA_FIELD(client::ArmManager, _simpleModeFun, simpleModeFun_);
LUA_FIELD(client::ArmManager, _rArmRoot, root_);
LUA_FIELD(client::ArmManager, FunHandleArmDragEvent, isCanDrag_);
LUA_FIELD(client::ArmManager, _lodRegisterScale, scaleActions_);
LUA_FIELD(client::ArmManager, _lodRegisterLod, levelActions_);
LUA_FIELD(client::ArmManager, _isNeedToUpdateScale, hasNewScale_);
LUA_FIELD(client::ArmManager, isNeedChangeLod, hasNewLevel_);
LUA_FIELD(client::ArmManager, isNeedChangeView, hasNewView_);
LUA_FIELD(client::ArmManager, _placeScastleArenaConf, arenas_);

LUA_FIELD(client::FightManager, cityFightSize, cityFightSize_);
LUA_FIELD(client::FightManager, _fightLPool, fights_,
          &client::SplitActors<int64_t, client::LFight, client::RFight, int>::logicPool);
LUA_FIELD(client::FightManager, _fightRPool, fights_,
          &client::SplitActors<int64_t, client::LFight, client::RFight, int>::renderPool);
LUA_FIELD(client::FightManager, _fightRoot, root_);
LUA_FIELD(client::FightManager, tickTime, ticks_);

LUA_FIELD(client::Indicator, filMesh, mesh_);

LUA_FIELD(client::IndicatorCircle, _circleMesh, circleMesh_);
LUA_FIELD(client::IndicatorCircle, _maskMesh, maskMesh_);

LUA_FIELD(client::LArm, _pathTimes, pathTimes_);
LUA_FIELD(client::LArm, _beginPassTime, beginPassTime_);
LUA_FIELD(client::LArm, _pathIndex, pathIndex_);
LUA_FIELD(client::LArm, _isStealth, isStealth_);
LUA_FIELD(client::LArm, bSoldierDataChange, BSoldierDataChange);
LUA_FIELD(client::LArm, _pathPoints, path_);
LUA_FIELD(client::LArm, _marchClientBeginTime, marchBegan_);
LUA_FIELD(client::LArm, _bPress, isPressed_);
LUA_FIELD(client::LArm, longDragSendTips, target_, &client::TroopTarget::toldOfLongDrag_);
LUA_FIELD(client::LArm, dragLegionTime, target_, &client::TroopTarget::seconds_);
LUA_FIELD(client::LArm, tempFrameCount, target_, &client::TroopTarget::looks_);
LUA_FIELD(client::LArm, _lasetSelectMonsterTarget, target_, &client::TroopTarget::army_);
LUA_FIELD(client::LArm, _lastSelectCastleTarget, target_, &client::TroopTarget::castle_);
LUA_FIELD(client::LArm, lastTapDownPos, target_, &client::TroopTarget::beganAt_);
LUA_FIELD(client::LArm, lastSendLuaFrameCount, lastTold_);
LUA_FIELD(client::LArm, __offset, middleOfRange_);

LUA_FIELD(client::LFight, enemyList, enemyList_);

LUA_FIELD(client::RArm, _boxCollider, boxCollider_);
LUA_FIELD(client::RArm, groupList, groupList_);
LUA_FIELD(client::RArm, currFormat, currFormat_);
LUA_FIELD(client::RArm, _isStealthCanShow, isStealthCanShow_);
LUA_FIELD(client::RArm, isChangePos, isChangePos_);
LUA_FIELD(client::RArm, _isUpdateScale, isUpdateScale_);
LUA_FIELD(client::RArm, _soldierScale, soldierScale_);
LUA_FIELD(client::RArm, isInitSoldier, isInitSoldier_);
LUA_FIELD(client::RArm, isUpdateDir, isUpdateDir_);
LUA_FIELD(client::RArm, tickStart, tickStart_);
LUA_FIELD(client::RArm, tickAdd, tickAdd_);
LUA_FIELD(client::RArm, formatData, formatData_);
LUA_FIELD(client::RArm, armJobsLight, armJobsLight_);
LUA_FIELD(client::RArm, _orginLayer, orginLayer_);
LUA_FIELD(client::RArm, armLayer, armLayer_);
LUA_FIELD(client::RArm, _curMoveEffectPath, curMoveEffectPath_);
LUA_FIELD(client::RArm, _bShowFightEffectTypeIndex, bShowFightEffectTypeIndex_);
LUA_FIELD(client::RArm, _lastAnimType, lastAnimType_);
LUA_FIELD(client::RArm, formationRoleIdDic, formationRoleIdDic_);
LUA_FIELD(client::RArm, _bounds, bounds_);
LUA_FIELD(client::RArm, playingFightSound, playingFightSound_);
LUA_FIELD(client::RArm, playingRunSound, playingRunSound_);
LUA_FIELD(client::RArm, bShowCollisionArena, bShowCollisionArena_);

LUA_FIELD(client::RArmGroup, rarm, rarm_);
LUA_FIELD(client::RArmGroup, formatData, formatData_);
LUA_FIELD(client::RArmGroup, groupId, groupId_);
LUA_FIELD(client::RArmGroup, allLostCount, allLostCount_);
LUA_FIELD(client::RArmGroup, heroCount, heroCount_);
LUA_FIELD(client::RArmGroup, _soldier, soldier_);
LUA_FIELD(client::RArmGroup, isChangeSoldier, isChangeSoldier_);
LUA_FIELD(client::RArmGroup, fightTargetUId, fightTargetUId_);
LUA_FIELD(client::RArmGroup, needTickFight, needTickFight_);

LUA_FIELD(client::RArmJobsLight, armMoveDir, direction_);
LUA_FIELD(client::RArmJobsLight, groupCount, count_);

LUA_FIELD(client::SelectEffect, root, root_);
LUA_FIELD(client::SelectEffect, tween, tween_);
LUA_FIELD(client::SelectEffect, closeTween, closeTween_);
LUA_FIELD(client::SelectEffect, scaleMax, scaleMax_);
LUA_FIELD(client::SelectEffect, targetId, targetId_);
LUA_FIELD(client::SelectEffect, isArmShow, fitted_);
LUA_FIELD(client::SelectEffect, animation, animation_);
LUA_FIELD(client::SelectEffect, closeTimeID, closeTimeID_);

LUA_FIELD(client::SkillConfigManager, targetId, targetId_);

LUA_FIELD(client::SkillManager, _lSkillPool, skillPool_);
LUA_FIELD(client::SkillManager, _rSkillPool, viewPool_);
LUA_FIELD(client::SkillManager, skillShowPool, showPool_);
LUA_FIELD(client::SkillManager, buffQueue, buffs_);
LUA_FIELD(client::SkillManager, _skillRoot, root_);
LUA_FIELD(client::SkillManager, FunHandleRelation, relation_);
