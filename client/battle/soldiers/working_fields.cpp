// Private fields that the rules know by name.

#include "client/battle/soldiers/actors/role_actor.h"
#include "client/battle/soldiers/actors/soldier.h"
#include "client/battle/soldiers/actors/soldier_counter.h"
#include "client/battle/soldiers/anim/anim_queue_manager.h"
#include "client/battle/soldiers/anim/fade_out_nodes.h"
#include "client/battle/soldiers/bullets/role_anim_effect.h"
#include "client/battle/soldiers/bullets/role_anim_effect_manager.h"
#include "client/battle/soldiers/bullets/role_effect_base.h"
#include "client/battle/soldiers/bullets/role_effect_laser_bullet.h"
#include "client/battle/soldiers/bullets/role_effect_missile_bullet.h"
#include "client/battle/soldiers/bullets/role_effect_para_bullet.h"
#include "client/battle/soldiers/bullets/role_effect_tile_bullet.h"
#include "client/battle/soldiers/bullets/track_missile.h"
#include "client/battle/soldiers/bullets/trajectory.h"
#include "client/battle/soldiers/effects/p_city_effect_hub.h"
#include "client/battle/soldiers/effects/p_effect.h"
#include "client/battle/soldiers/effects/p_effect_hub.h"
#include "client/battle/soldiers/soldier_manager.h"
#include "client/battle/soldiers/tracks/track_job.h"
#include "client/battle/soldiers/tracks/track_manager.h"
#include "client/core/lua/working_field.h"

LUA_FIELD(client::Parallal::PCityEffectHub, buildData, buildData_);
LUA_FIELD(client::Parallal::PCityEffectHub, hangTrans, hangTrans_);
LUA_FIELD(client::Parallal::PCityEffectHub, uid, uid_);
LUA_FIELD(client::Parallal::PCityEffectHub, haveObjUid, haveObjUid_);
LUA_FIELD(client::Parallal::PCityEffectHub, enmyUid, enmyUid_);
LUA_FIELD(client::Parallal::PCityEffectHub, enmyObj, enmyObj_);
LUA_FIELD(client::Parallal::PCityEffectHub, parentAgent, parentAgent_);
LUA_FIELD(client::Parallal::PCityEffectHub, findTick, findTick_);
LUA_FIELD(client::Parallal::PCityEffectHub, initQua, initQua_);

LUA_FIELD(client::Parallal::PEffect, hub, hub_);
LUA_FIELD(client::Parallal::PEffect, hubData, hubData_);
LUA_FIELD(client::Parallal::PEffect, bulletItem, bulletItem_);
LUA_FIELD(client::Parallal::PEffect, waitToDead, waitToDead_);
LUA_FIELD(client::Parallal::PEffect, sqrEndDist, sqrEndDist_);

LUA_FIELD(client::Parallal::PEffectHub, currRoleAction, currRoleAction_);
LUA_FIELD(client::Parallal::PEffectHub, soldierTrans, soldierTrans_);
LUA_FIELD(client::Parallal::PEffectHub, relatedList, relatedList_);
LUA_FIELD(client::Parallal::PEffectHub, lastList, lastList_);
LUA_FIELD(client::Parallal::PEffectHub, _currLayer, currLayer_);
LUA_FIELD(client::Parallal::PEffectHub, trans, trans_);
LUA_FIELD(client::Parallal::PEffectHub, enmyType, enmyType_);

LUA_FIELD(client::RoleActor, roleController, roleController_);
LUA_FIELD(client::RoleActor, _armCurDir, armCurDir_);
LUA_FIELD(client::RoleActor, parentUid, parentUid_);
LUA_FIELD(client::RoleActor, _height, height_);
LUA_FIELD(client::RoleActor, _lastPlayType, lastPlayType_);
LUA_FIELD(client::RoleActor, _roleTran, roleTran_);
LUA_FIELD(client::RoleActor, _lastRoleSkin, lastRoleSkin_);
LUA_FIELD(client::RoleActor, _bHaveRoleObj, haveRoleObj_);

LUA_FIELD(client::RoleAnimEffect, _index, index_);
LUA_FIELD(client::RoleAnimEffect, soldier, soldier_);
LUA_FIELD(client::RoleAnimEffect, soldierRot, soldierRot_);
LUA_FIELD(client::RoleAnimEffect, useChildForward, useChildForward_);
LUA_FIELD(client::RoleAnimEffect, forward, forward_);
LUA_FIELD(client::RoleAnimEffect, initScale, initScale_);
LUA_FIELD(client::RoleAnimEffect, effectScale, effectScale_);
LUA_FIELD(client::RoleAnimEffect, currRoleAction, currRoleAction_);
LUA_FIELD(client::RoleAnimEffect, isWaitToDisAble, isWaitToDisAble_);
LUA_FIELD(client::RoleAnimEffect, armId, armId_);
LUA_FIELD(client::RoleAnimEffect, enmyPos, enmyPos_);
LUA_FIELD(client::RoleAnimEffect, enmyRadius, enmyRadius_);
LUA_FIELD(client::RoleAnimEffect, enmyType, enmyType_);

LUA_FIELD(client::RoleAnimEffectManager, liveEffectC, liveEffectC_);
LUA_FIELD(client::RoleAnimEffectManager, liveBulletC, liveBulletC_);
LUA_FIELD(client::RoleAnimEffectManager, lastTight, lastTight_);
LUA_FIELD(client::RoleAnimEffectManager, skillRoot, skillRoot_);
LUA_FIELD(client::RoleAnimEffectManager, _skillRoot, skillRoot_);

LUA_FIELD(client::RoleEffectBase, _index, index_);
LUA_FIELD(client::RoleEffectBase, _lastState, lastState_);
LUA_FIELD(client::RoleEffectBase, bulletItem, bulletItem_);
LUA_FIELD(client::RoleEffectBase, currTime, currTime_);
LUA_FIELD(client::RoleEffectBase, startTime, startTime_);
LUA_FIELD(client::RoleEffectBase, endTime, endTime_);
LUA_FIELD(client::RoleEffectBase, _endPos, endPos);
LUA_FIELD(client::RoleEffectBase, showTrans, showTrans_);
LUA_FIELD(client::RoleEffectBase, isLockEndPos, isLockEndPos_);
LUA_FIELD(client::RoleEffectBase, effectC, effectC_);
LUA_FIELD(client::RoleEffectBase, _particleSystems, particleSystems_);
LUA_FIELD(client::RoleEffectBase, showState, curState);

LUA_FIELD(client::RoleEffectLaserBullet, isShowAttach, isShowAttach_);
LUA_FIELD(client::RoleEffectLaserBullet, attachEffect, attachEffect_);

LUA_FIELD(client::RoleEffectMissileBullet, speed, speed_);
LUA_FIELD(client::RoleEffectMissileBullet, rotationRat, rotationRat_);

LUA_FIELD(client::RoleEffectParaBullet, speed, speed_);
LUA_FIELD(client::RoleEffectParaBullet, height, arc_, &client::Arc::height);
LUA_FIELD(client::RoleEffectParaBullet, _curPos, arc_, &client::Arc::place);
LUA_FIELD(client::RoleEffectParaBullet, _angleToStop, arc_, &client::Arc::heading);
LUA_FIELD(client::RoleEffectParaBullet, _totalDistance, arc_, &client::Arc::total);
LUA_FIELD(client::RoleEffectParaBullet, _curDistance, arc_, &client::Arc::flown);

LUA_FIELD(client::RoleEffectTileBullet, isStop, isStop_);

LUA_FIELD(client::Soldier, _lastTrackTime, lastTrackTime_);
LUA_FIELD(client::Soldier, targetType, fight_, &client::Soldier::Fight::area);
LUA_FIELD(client::Soldier, sldierEndDir, fight_, &client::Soldier::Fight::way);
LUA_FIELD(client::Soldier, rStage, rStage_);
LUA_FIELD(client::Soldier, moveSpeed, moveSpeed_);
LUA_FIELD(client::Soldier, animPlaySpeed, animPlaySpeed_);
LUA_FIELD(client::Soldier, isInFrighting, fight_, &client::Soldier::Fight::isOn);
LUA_FIELD(client::Soldier, fightTargetIsArm, fight_, &client::Soldier::Fight::isWithArmy);
LUA_FIELD(client::Soldier, targetUid, fight_, &client::Soldier::Fight::enemyUid);
LUA_FIELD(client::Soldier, targetGroup, fight_, &client::Soldier::Fight::enemyGroup);
LUA_FIELD(client::Soldier, isPlayFollow, fight_, &client::Soldier::Fight::follows);
LUA_FIELD(client::Soldier, isHaveEnmyPos, fight_, &client::Soldier::Fight::hasEnemyPlace);
LUA_FIELD(client::Soldier, enmyObj, fight_, &client::Soldier::Fight::enemy);
LUA_FIELD(client::Soldier, soldierType, fight_, &client::Soldier::Fight::enemyType);
LUA_FIELD(client::Soldier, enmyPos, fight_, &client::Soldier::Fight::enemyPlace);
LUA_FIELD(client::Soldier, boxSize, fight_, &client::Soldier::Fight::enemySize);

LUA_FIELD(client::SoldierManager, _soldierPool, soldierPool_);
LUA_FIELD(client::SoldierManager, ImmediateRecoverFactor, immediateRecoverFactor_);
LUA_FIELD(client::SoldierManager, CheckRecoverMinCount, checkRecoverMinCount_);
LUA_FIELD(client::SoldierManager, CheckRecoverFactorCount, checkRecoverFactorCount_);
LUA_FIELD(client::SoldierManager, baseRenderQueue, baseRenderQueue_);
LUA_FIELD(client::SoldierManager, _getSordierMaxCount, getSordierMaxCount_);
LUA_FIELD(client::SoldierManager, isOpenReceive, isOpenReceive_);
LUA_FIELD(client::SoldierManager, __checkRecoverTime, checkRecoverTime_);
LUA_FIELD(client::SoldierManager, _renderQueueDict, renderQueues_);
LUA_FIELD(client::SoldierManager, _soldierBodyCached, bodies_);

LUA_FIELD(client::SoldierManager::SoldierCounter, _hideDict, hideDict_);
LUA_FIELD(client::SoldierManager::SoldierCounter, _freeDict, freeDict_);
LUA_FIELD(client::SoldierManager::SoldierCounter, _selfDict, selfDict_);
LUA_FIELD(client::SoldierManager::SoldierCounter, _selfFreeDict, selfFreeDict_);
LUA_FIELD(client::SoldierManager::SoldierCounter, origin, origin_);
LUA_FIELD(client::SoldierManager::SoldierCounter, baseModelLoaderID, baseModelLoaderID_);
LUA_FIELD(client::SoldierManager::SoldierCounter, baseLoaderID, baseLoaderID_);

LUA_FIELD(client::TrackJob, _footMat, footMat_);
LUA_FIELD(client::TrackJob, _matBlock, matBlock_);
LUA_FIELD(client::TrackJob, _delay, delay_);
LUA_FIELD(client::TrackJob, _lastCheckTime, lastCheckTime_);
LUA_FIELD(client::TrackJob, _footPrintMesh, footPrintMesh_);
LUA_FIELD(client::TrackJob, _scale, scale_);
LUA_FIELD(client::TrackJob, _matrix, places_);
LUA_FIELD(client::TrackJob, _lerpRet, alphas_);

LUA_FIELD(client::TrackManager, _trackDic, tracks_);
LUA_FIELD(client::TrackManager, _spwanTrackDic, spwanDelays_);
LUA_FIELD(client::TrackManager, _soldierTrackTypeDic, soldierTrackTypes_);
LUA_FIELD(client::TrackManager, _IsTrackAvailableFun, isTrackAvailable_);

LUA_FIELD(client::TrackMissile, disRat, disRat_);
LUA_FIELD(client::TrackMissile, turnSpeed, turnSpeed_);
LUA_FIELD(client::TrackMissile, _back, back_);
LUA_FIELD(client::TrackMissile, isPlay, isPlay_);
LUA_FIELD(client::TrackMissile, leftTime1, leftTime1_);

LUA_FIELD(client::Trajectory, _isFiring, isFiring_);
LUA_FIELD(client::Trajectory, endBack, endBack_);

LUA_FIELD(client::Vorn::Anim::AnimQueueManager, asyncRelease, fading_);

LUA_FIELD(client::Vorn::Anim::LFadeOutCollect, node, node_);

LUA_FIELD(client::Vorn::Anim::LFadeOutNode, action, action_);
LUA_FIELD(client::Vorn::Anim::LFadeOutNode, start, start_);
LUA_FIELD(client::Vorn::Anim::LFadeOutNode, end, end_);
LUA_FIELD(client::Vorn::Anim::LFadeOutNode, time, time_);
LUA_FIELD(client::Vorn::Anim::LFadeOutNode, id, role_);
LUA_FIELD(client::Vorn::Anim::LFadeOutNode, target, target_);
LUA_FIELD(client::Vorn::Anim::LFadeOutNode, __bRelease, isOver_);

LUA_FIELD(client::Vorn::Anim::LPlayDeleteFadeOutNode, collector, collectUnit);
