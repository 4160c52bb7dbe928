// Private fields that the rules know by name.

#include "client/battle/armies/larm.h"
#include "client/castles/castle_manager.h"
#include "client/castles/city_anim_effect.h"
#include "client/castles/city_find_path.h"
#include "client/castles/city_worker_manager.h"
#include "client/castles/guide_manager.h"
#include "client/castles/guide_role_manager.h"
#include "client/castles/lcastle.h"
#include "client/castles/rcastle.h"
#include "client/castles/skin_mesh_city_role.h"
#include "client/castles/worker_manager.h"
#include "client/core/lua/working_field.h"
#include "client/presentation/rewards/coin_fly_effect.h"
#include "client/presentation/rewards/lucky_wheel_tween.h"

LUA_FIELD(client::CastleManager, _lCastlePool, castles_,
          &client::SplitActors<int64_t, client::LCastle, client::RCastle>::logicPool);
LUA_FIELD(client::CastleManager, _rCastlePool, castles_,
          &client::SplitActors<int64_t, client::LCastle, client::RCastle>::renderPool);
LUA_FIELD(client::CastleManager, _rCastleRoot, root_);
LUA_FIELD(client::CastleManager, cacheUnUserPool, keptRoot_);
LUA_FIELD(client::CastleManager, _waitDeteDic, waitDelete_);
LUA_FIELD(client::CastleManager, _getCastleViewHalfSizeHandler, getCastleViewHalfSize_);
LUA_FIELD(client::CastleManager, _lastViewChangeTime, lastViewChange_);
LUA_FIELD(client::CastleManager, placeScastleArenaConf, arenas_);

LUA_FIELD(client::CityAnimEffect, roleAnimParent, roleAnimParent_);
LUA_FIELD(client::CityAnimEffect, parent, parent_);
LUA_FIELD(client::CityAnimEffect, parentAgent, parentAgent_);
LUA_FIELD(client::CityAnimEffect, uid, uid_);
LUA_FIELD(client::CityAnimEffect, enmyUid, enmyUid_);
LUA_FIELD(client::CityAnimEffect, enmyObj, enmyObj_);

LUA_FIELD(client::CityFindPath, _cityBuildings, cityBuildings_);
LUA_FIELD(client::CityFindPath, cityLength, cityLength_);
LUA_FIELD(client::CityFindPath, wallOffsetSide, wallOffsetSide_);

LUA_FIELD(client::CityWorkerManager, _findPathSys, findPathSys_);

LUA_FIELD(client::CoinFlyEffect, objectPool, objectPool_);
LUA_FIELD(client::CoinFlyEffect, stopFlag, stopFlag_);
LUA_FIELD(client::CoinFlyEffect, playIndex, playIndex_);

LUA_FIELD(client::GuideManager, _OutAreaIndex, outAreaIndex_);
LUA_FIELD(client::GuideManager, _OutAreaSize, outAreaSize_);
LUA_FIELD(client::GuideManager, _bShowBuilderOutArea, showBuilderOutArea_);

LUA_FIELD(client::GuideRoleManager, _rolePool, rolePool_);
LUA_FIELD(client::GuideRoleManager, _aliveRoles, aliveRoles_);

LUA_FIELD(client::LCastle, castleRect, castleRect_);
LUA_FIELD(client::LCastle, lastDragingPos, lastDragingPos_);
LUA_FIELD(client::LCastle, _cityBuilder, cityBuilder_);
LUA_FIELD(client::LCastle, _cityWorkerMgr, cityWorkerMgr_);
LUA_FIELD(client::LCastle, _pressCamCenter, pressCamCenter_);
LUA_FIELD(client::LCastle, _bPress, isPressed_);
LUA_FIELD(client::LCastle, isCastleCanLongDrag, canDragTroops_);
LUA_FIELD(client::LCastle, isLongDrag, dragsTroops_);
LUA_FIELD(client::LCastle, replceModelScale, replaceModelScale_);
LUA_FIELD(client::LCastle, longDragSendTips, troops_, &client::TroopTarget::toldOfLongDrag_);
LUA_FIELD(client::LCastle, dragLegionTime, troops_, &client::TroopTarget::seconds_);
LUA_FIELD(client::LCastle, tempFrameCount, troops_, &client::TroopTarget::looks_);
LUA_FIELD(client::LCastle, _lasetSelectMonsterTarget, troops_, &client::TroopTarget::army_);
LUA_FIELD(client::LCastle, _lastSelectCastleTarget, troops_, &client::TroopTarget::castle_);
LUA_FIELD(client::LCastle, lastTapDownPos, troops_, &client::TroopTarget::beganAt_);

LUA_FIELD(client::LuckyWheelTween, endAngle, endAngle_);
LUA_FIELD(client::LuckyWheelTween, rotTime, rotTime_);
LUA_FIELD(client::LuckyWheelTween, callBack, callBack_);

LUA_FIELD(client::RCastle, lCastle, lCastle_);
LUA_FIELD(client::RCastle, cityRoot, cityRoot_);
LUA_FIELD(client::RCastle, buildsRoot, buildsRoot_);
LUA_FIELD(client::RCastle, castleBc, castleBc_);

LUA_FIELD(client::SkinMeshCityRole, _skillActonMgr, skillActonMgr_);

LUA_FIELD(client::WorkerManager, _aliveRoles, aliveRoles_);
