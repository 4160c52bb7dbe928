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

// The name in the middle is the one that the rules use; what follows is the way to the value. Here
// it takes two steps, first to castles_ and then to a pool within it, so the rules see the pool as
// if it were the manager's own field.
LUA_FIELD(client::CastleManager, _lCastlePool, castles_,
          &client::SplitActors<int64_t, client::LCastle, client::RCastle>::logicPool);
LUA_FIELD(client::CastleManager, _rCastlePool, castles_,
          &client::SplitActors<int64_t, client::LCastle, client::RCastle>::renderPool);
LUA_FIELD(client::CastleManager, _rCastleRoot, root_);
// The two names needn't be alike. A C++ member can be renamed if its entry here follows, but the
// rules' name has to stay as it is.
LUA_FIELD(client::CastleManager, cacheUnUserPool, keptRoot_);
LUA_FIELD(client::CastleManager, _waitDeteDic, waitDelete_);
LUA_FIELD(client::CastleManager, _getCastleViewHalfSizeHandler, getCastleViewHalfSize_);
LUA_FIELD(client::CastleManager, _lastViewChangeTime, lastViewChange_);
LUA_FIELD(client::CastleManager, placeScastleArenaConf, arenas_);

LUA_BARE_FIELDS(client::CityAnimEffect, roleAnimParent, parent, parentAgent, uid, enmyUid, enmyObj);

LUA_FIELD(client::CityFindPath, _cityBuildings, cityBuildings_);
LUA_BARE_FIELDS(client::CityFindPath, cityLength, wallOffsetSide);

LUA_FIELD(client::CityWorkerManager, _findPathSys, findPathSys_);

LUA_BARE_FIELDS(client::CoinFlyEffect, objectPool, stopFlag, playIndex);

LUA_FIELD(client::GuideManager, _OutAreaIndex, outAreaIndex_);
LUA_FIELD(client::GuideManager, _OutAreaSize, outAreaSize_);
LUA_FIELD(client::GuideManager, _bShowBuilderOutArea, showBuilderOutArea_);

LUA_FIELDS(client::GuideRoleManager, rolePool, aliveRoles);

LUA_BARE_FIELDS(client::LCastle, castleRect, lastDragingPos);
LUA_FIELDS(client::LCastle, cityBuilder, cityWorkerMgr, pressCamCenter);
LUA_FIELD(client::LCastle, _bPress, isPressed_);
LUA_FIELD(client::LCastle, isCastleCanLongDrag, canDragTroops_);
LUA_FIELD(client::LCastle, isLongDrag, dragsTroops_);
// The rules' spelling counts, letter by letter, so it is kept even where the C++ member is spelled
// otherwise.
LUA_FIELD(client::LCastle, replceModelScale, replaceModelScale_);
// This and the next five names lead through troops_ into a TroopTarget. The rules still find them
// on the castle, though the values live in that helper; whoever moves a value out of it must
// change its way here.
LUA_FIELD(client::LCastle, longDragSendTips, troops_, &client::TroopTarget::toldOfLongDrag_);
LUA_FIELD(client::LCastle, dragLegionTime, troops_, &client::TroopTarget::seconds_);
LUA_FIELD(client::LCastle, tempFrameCount, troops_, &client::TroopTarget::looks_);
LUA_FIELD(client::LCastle, _lasetSelectMonsterTarget, troops_, &client::TroopTarget::army_);
LUA_FIELD(client::LCastle, _lastSelectCastleTarget, troops_, &client::TroopTarget::castle_);
LUA_FIELD(client::LCastle, lastTapDownPos, troops_, &client::TroopTarget::beganAt_);

LUA_BARE_FIELDS(client::LuckyWheelTween, endAngle, rotTime, callBack);

LUA_BARE_FIELDS(client::RCastle, lCastle, cityRoot, buildsRoot, castleBc);

LUA_FIELD(client::SkinMeshCityRole, _skillActonMgr, skillActonMgr_);

// This is the living map of WorkerManager, by uid, which spawning and deleting change. Another
// type of key or value there would also change what the rules get.
LUA_FIELD(client::WorkerManager, _aliveRoles, aliveRoles_);
