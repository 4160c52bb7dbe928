// Private fields that the rules know by name.

#include "client/core/lua/working_field.h"
#include "client/world/scene/big_world_input_manager.h"
#include "client/world/scene/big_world_manager.h"
#include "client/world/scene/big_world_scene_manager.h"
#include "client/world/scene/endless/endless_land_manager.h"
#include "client/world/scene/endless/lendless_land_block.h"
#include "client/world/scene/endless/rendless_land_block.h"
#include "client/world/scene/lines/line_path_actor.h"
#include "client/world/scene/lines/line_path_manager.h"
#include "client/world/scene/marks/mark_manager.h"
#include "client/world/scene/marks/rmark.h"
#include "client/world/scene/preview_camera_helper.h"
#include "client/world/scene/res_level_effect_manager.h"
#include "client/world/scene/world_camera_controller.h"
#include "client/world/scene/world_camera_helper.h"

// LUA_FIELDS lists names that differ from their members just by a trailing underscore, such as
// needSendLod for needSendLod_. LUA_FIELD pairs any other name with its member. A member may be
// renamed if its line here follows, but the name on the rules' side must stay as it is.
LUA_FIELDS(client::BigWorldInputManager, isCameraLastMove, isScreenScaled, tickInterval);
// Prefixes such as m_ and _b belong to the rules' name alone.
LUA_FIELD(client::BigWorldInputManager, m_RayCastActors, rayCastActors_);
LUA_FIELD(client::BigWorldInputManager, _bPressInUI, pressInUI_);
LUA_FIELD(client::BigWorldInputManager, _bPressRay, pressRay_);
LUA_FIELD(client::BigWorldInputManager, _bScreenMoving, screenMoving_);
LUA_FIELD(client::BigWorldInputManager, _bCameraNeedUpdate, cameraNeedUpdate_);
LUA_FIELD(client::BigWorldInputManager, _bCameraMovingToDir, cameraMovingToDir_);

LUA_FIELD(client::BigWorldManager, _curSceneMgr, curSceneMgr_);
// This member has no trailing underscore, so it has to be paired by hand.
LUA_FIELD(client::BigWorldManager, _bigWorldShakeCam, BigWorldShakeCam);

// The spelling of isInitalMapLoaded has to be the same on both sides, because one name is made
// from the other.
LUA_FIELDS(client::BigWorldSceneManager, isMapConfigLoaded, isArmConfigLoaded, isInitalMapLoaded,
           isFirstLoadWorld);

LUA_FIELDS(client::EndlessLandManager, root, curSelectBlockUid);

LUA_FIELDS(client::LEndlessLandBlock, originPos, isSelf, posIndex, legionUid, lastDragingPos);

LUA_FIELD(client::LinePathActor, _parent, parent_);
LUA_BARE_FIELDS(client::LinePathActor, escapeShowTime, escapeFadeValue, moveSpeed,
                escapeProcessTime, pathMoveTotalTime, lastDrawPos, lineType, arrowType, yOffect,
                need2DrawLine, roadWidth, tiling);
LUA_FIELD(client::LinePathActor, lineMeshRoot, root_);
LUA_FIELD(client::LinePathActor, lineScale, scale_);
LUA_FIELD(client::LinePathActor, point, points_);
LUA_FIELD(client::LinePathActor, bNeedUpdateProcess, showsProgress_);

LUA_FIELDS(client::LinePathManager, linePathRoot, preLinePathRoot);
// The last argument goes one step deeper: marches_ is a whole Lines object, and the rules get its
// alive member instead of the object around it.
LUA_FIELD(client::LinePathManager, _aliveLinePath, marches_,
          &client::LinePathManager::Lines::alive);
LUA_FIELD(client::LinePathManager, _alivePreLinePath, previews_,
          &client::LinePathManager::Lines::alive);

LUA_FIELDS(client::MarkManager, root, curFov);

// The two spellings differ on purpose of the pairing: the rules find the field by the left one.
LUA_FIELD(client::PreviewCameraHelper, _isPreivewing, isPreviewing_);
LUA_FIELDS(client::PreviewCameraHelper, originPos, originMask);

LUA_FIELDS(client::REndlessLandBlock, transform, addTrans, hadTrans, selectTrans, valid,
           boxCollider);
LUA_FIELD(client::REndlessLandBlock, _lEndlessLandBlock, block_);

LUA_FIELDS(client::RMark, lMark, markTrs, trsHeight, trsBandPoint, markColor, isHide, colliderSize);
LUA_FIELD(client::RMark, boxCollider, boxCollider_);
LUA_FIELD(client::RMark, _cacheScaleProgress, progress_);
LUA_FIELD(client::RMark, _hideFov, hideBelow_);
// The rules number these fields of view, while the members name them by height.
LUA_FIELD(client::RMark, _fov1, middle_);
LUA_FIELD(client::RMark, _fov2, high_);
// The scales 1 to 4 run from the lowest to the highest, so _heightScale3 reaches highScale_. Keep
// this order when editing, as a swapped pair would be hard to notice.
LUA_FIELD(client::RMark, _heightScale1, lowestScale_);
LUA_FIELD(client::RMark, _heightScale2, middleScale_);
LUA_FIELD(client::RMark, _heightScale3, highScale_);
LUA_FIELD(client::RMark, _heightScale4, highestScale_);
LUA_FIELD(client::RMark, _colliderPos, colliderCenter_);

LUA_BARE_FIELDS(client::ResLevelEffectManager, init, show, scale, highResRect);
LUA_FIELD(client::ResLevelEffectManager, obj, root_);
LUA_FIELD(client::ResLevelEffectManager, chaneLod, changeLod_);

// UpdateCameraHeight goes by several of these on each call, among them the height limits and the
// switch that turns them on.
LUA_FIELDS(client::WorldCameraController, outCityCamHeight, needLimitCamHeight, camLimitHeightMin,
           camLimitHeightMax, firstReachLimitHeight, leaveCastle, needSendLod);
// The floor for the camera over fog, 20 at the start.
LUA_FIELD(client::WorldCameraController, _camLimitFOgHeightMin, camLimitFogHeightMin_);
LUA_FIELD(client::WorldCameraController, _bGuideLimitCameraArea, guideLimitCameraArea_);

LUA_FIELD(client::WorldCameraHelper, _serverAOILayer, serverLayers_);
LUA_FIELD(client::WorldCameraHelper, _lastSvAOILayer, lastServerLayer_);
// Despite the rules' name this isn't a point in time but the time gone by, which
// CheckUpdateAOIViewData adds up and sets back to 0.
LUA_FIELD(client::WorldCameraHelper, _lastCheckUpdateViewTime, sinceRequest_);
LUA_FIELD(client::WorldCameraHelper, _checkeUpdateViewDataInterval, requestInterval_);
LUA_FIELD(client::WorldCameraHelper, _isBeyoundServerMaxLayer, beyondServerMaxLayer_);
// The newest request to the server; its IsChecked becomes true when it is sent.
LUA_FIELD(client::WorldCameraHelper, _lastAoiUpdateData, request_);
LUA_FIELDS(client::WorldCameraHelper, zoomOutScale, cameraCtrlHeight);
