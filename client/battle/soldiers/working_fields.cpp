// Private fields of soldiers and their effects that the rules know by name.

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

// Names in a bare list are spelled like the members themselves. LUA_FIELDS leaves out the
// underscore at a member's end, and LUA_FIELD ties one name of the rules to a member that is
// spelled in another way. Renaming a member therefore means changing its line here, while the name
// that the rules use has to stay.
LUA_BARE_FIELDS(client::Parallal::PCityEffectHub, buildData, hangTrans, uid, haveObjUid, enmyUid,
                enmyObj, parentAgent, findTick, initQua);

LUA_BARE_FIELDS(client::Parallal::PEffect, hub, hubData, bulletItem, waitToDead, sqrEndDist);

LUA_BARE_FIELDS(client::Parallal::PEffectHub, currRoleAction, soldierTrans, relatedList, lastList,
                trans, enmyType);
// The name for the rules comes first and the member second, here and in the other single lines.
LUA_FIELD(client::Parallal::PEffectHub, _currLayer, currLayer_);

LUA_BARE_FIELDS(client::RoleActor, roleController, parentUid);
LUA_FIELDS(client::RoleActor, armCurDir, height, lastPlayType, roleTran, lastRoleSkin);
LUA_FIELD(client::RoleActor, _bHaveRoleObj, haveRoleObj_);

LUA_FIELD(client::RoleAnimEffect, _index, index_);
LUA_BARE_FIELDS(client::RoleAnimEffect, soldier, soldierRot, useChildForward, forward, initScale,
                effectScale, currRoleAction, isWaitToDisAble, armId, enmyPos, enmyRadius, enmyType);

LUA_BARE_FIELDS(client::RoleAnimEffectManager, liveEffectC, liveBulletC, lastTight, skillRoot);
// Not the skillRoot of the list above: the two names differ by the underscore in front, and this
// one leads to the member skillRoot_.
LUA_FIELD(client::RoleAnimEffectManager, _skillRoot, skillRoot_);

LUA_FIELDS(client::RoleEffectBase, index, lastState, particleSystems);
LUA_BARE_FIELDS(client::RoleEffectBase, bulletItem, currTime, startTime, endTime, showTrans,
                isLockEndPos, effectC);
LUA_FIELD(client::RoleEffectBase, _endPos, endPos);
// The rules' showState is the member curState, the counterpart of lastState in the list above.
LUA_FIELD(client::RoleEffectBase, showState, curState);

LUA_BARE_FIELDS(client::RoleEffectLaserBullet, isShowAttach, attachEffect);

LUA_BARE_FIELDS(client::RoleEffectMissileBullet, speed, rotationRat);

LUA_FIELD(client::RoleEffectParaBullet, speed, speed_);
// The flight of this bullet is kept together in arc_, so these five names reach through it to a
// member of Arc, while speed belongs to the bullet itself. Whoever changes Arc has to follow here:
// _curPos is its place, _angleToStop its heading, _totalDistance its total and _curDistance its
// flown.
LUA_FIELD(client::RoleEffectParaBullet, height, arc_, &client::Arc::height);
LUA_FIELD(client::RoleEffectParaBullet, _curPos, arc_, &client::Arc::place);
LUA_FIELD(client::RoleEffectParaBullet, _angleToStop, arc_, &client::Arc::heading);
LUA_FIELD(client::RoleEffectParaBullet, _totalDistance, arc_, &client::Arc::total);
LUA_FIELD(client::RoleEffectParaBullet, _curDistance, arc_, &client::Arc::flown);

LUA_FIELD(client::RoleEffectTileBullet, isStop, isStop_);

LUA_FIELD(client::Soldier, _lastTrackTime, lastTrackTime_);
// Most names of a soldier lead into fight_, and several say something else than the member does:
// targetType is the fight's area and sldierEndDir its way.
LUA_FIELD(client::Soldier, targetType, fight_, &client::Soldier::Fight::area);
LUA_FIELD(client::Soldier, sldierEndDir, fight_, &client::Soldier::Fight::way);
// These three belong to the soldier itself and not to fight_.
LUA_BARE_FIELDS(client::Soldier, rStage, moveSpeed, animPlaySpeed);
LUA_FIELD(client::Soldier, isInFrighting, fight_, &client::Soldier::Fight::isOn);
LUA_FIELD(client::Soldier, fightTargetIsArm, fight_, &client::Soldier::Fight::isWithArmy);
LUA_FIELD(client::Soldier, targetUid, fight_, &client::Soldier::Fight::enemyUid);
LUA_FIELD(client::Soldier, targetGroup, fight_, &client::Soldier::Fight::enemyGroup);
LUA_FIELD(client::Soldier, isPlayFollow, fight_, &client::Soldier::Fight::follows);
LUA_FIELD(client::Soldier, isHaveEnmyPos, fight_, &client::Soldier::Fight::hasEnemyPlace);
LUA_FIELD(client::Soldier, enmyObj, fight_, &client::Soldier::Fight::enemy);
// In spite of its name this is the type of the enemy in the fight, not that of the soldier who
// holds the field.
LUA_FIELD(client::Soldier, soldierType, fight_, &client::Soldier::Fight::enemyType);
LUA_FIELD(client::Soldier, enmyPos, fight_, &client::Soldier::Fight::enemyPlace);
LUA_FIELD(client::Soldier, boxSize, fight_, &client::Soldier::Fight::enemySize);

LUA_FIELDS(client::SoldierManager, soldierPool, getSordierMaxCount);
// The rules write these three names with a capital, so the list above cannot hold them, and each
// needs a line of its own.
LUA_FIELD(client::SoldierManager, ImmediateRecoverFactor, immediateRecoverFactor_);
LUA_FIELD(client::SoldierManager, CheckRecoverMinCount, checkRecoverMinCount_);
LUA_FIELD(client::SoldierManager, CheckRecoverFactorCount, checkRecoverFactorCount_);
LUA_BARE_FIELDS(client::SoldierManager, baseRenderQueue, isOpenReceive);
// Two underscores stand in front of this name, one in front of the next two. The rules find a
// field by its exact spelling.
LUA_FIELD(client::SoldierManager, __checkRecoverTime, checkRecoverTime_);
LUA_FIELD(client::SoldierManager, _renderQueueDict, renderQueues_);
LUA_FIELD(client::SoldierManager, _soldierBodyCached, bodies_);

LUA_FIELDS(client::SoldierManager::SoldierCounter, hideDict, freeDict, selfDict, selfFreeDict);
LUA_BARE_FIELDS(client::SoldierManager::SoldierCounter, origin, baseModelLoaderID, baseLoaderID);

// The six members are private in TrackJob and end in an underscore there: footMat stands for
// footMat_, scale for scale_. The ages of the footprints are not among the fields listed here.
LUA_FIELDS(client::TrackJob, footMat, matBlock, delay, lastCheckTime, footPrintMesh, scale);
// _matrix and _lerpRet belong together: both hold one entry for each footprint, its place and how
// much of it is still seen.
LUA_FIELD(client::TrackJob, _matrix, places_);
LUA_FIELD(client::TrackJob, _lerpRet, alphas_);

// Destroy empties the three maps and the delegate below. The delays in _spwanTrackDic go earlier,
// with any change of quality, so the rules may find that map empty while the others are filled.
LUA_FIELD(client::TrackManager, _trackDic, tracks_);
LUA_FIELD(client::TrackManager, _spwanTrackDic, spwanDelays_);
LUA_FIELD(client::TrackManager, _soldierTrackTypeDic, soldierTrackTypes_);
LUA_FIELD(client::TrackManager, _IsTrackAvailableFun, isTrackAvailable_);

LUA_BARE_FIELDS(client::TrackMissile, disRat, turnSpeed, isPlay, leftTime1);
LUA_FIELD(client::TrackMissile, _back, back_);

LUA_FIELD(client::Trajectory, _isFiring, isFiring_);
LUA_FIELD(client::Trajectory, endBack, endBack_);

// What the rules call asyncRelease is the member fading_.
LUA_FIELD(client::Vorn::Anim::AnimQueueManager, asyncRelease, fading_);

LUA_FIELD(client::Vorn::Anim::LFadeOutCollect, node, node_);

LUA_BARE_FIELDS(client::Vorn::Anim::LFadeOutNode, action, start, end, time, target);
// Neither name resembles its member: id leads to role_, and __bRelease to isOver_.
LUA_FIELD(client::Vorn::Anim::LFadeOutNode, id, role_);
LUA_FIELD(client::Vorn::Anim::LFadeOutNode, __bRelease, isOver_);

// Here the member, collectUnit, has no underscore at its end, but the rules call it collector.
LUA_FIELD(client::Vorn::Anim::LPlayDeleteFadeOutNode, collector, collectUnit);
