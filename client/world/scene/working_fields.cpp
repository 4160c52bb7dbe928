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

LUA_FIELD(client::BigWorldInputManager, _isCameraLastMove, isCameraLastMove_);
LUA_FIELD(client::BigWorldInputManager, _isScreenScaled, isScreenScaled_);
LUA_FIELD(client::BigWorldInputManager, _tickInterval, tickInterval_);
LUA_FIELD(client::BigWorldInputManager, m_RayCastActors, rayCastActors_);
LUA_FIELD(client::BigWorldInputManager, _bPressInUI, pressInUI_);
LUA_FIELD(client::BigWorldInputManager, _bPressRay, pressRay_);
LUA_FIELD(client::BigWorldInputManager, _bScreenMoving, screenMoving_);
LUA_FIELD(client::BigWorldInputManager, _bCameraNeedUpdate, cameraNeedUpdate_);
LUA_FIELD(client::BigWorldInputManager, _bCameraMovingToDir, cameraMovingToDir_);

LUA_FIELD(client::BigWorldManager, _curSceneMgr, curSceneMgr_);
LUA_FIELD(client::BigWorldManager, _bigWorldShakeCam, BigWorldShakeCam);

LUA_FIELD(client::BigWorldSceneManager, _isMapConfigLoaded, isMapConfigLoaded_);
LUA_FIELD(client::BigWorldSceneManager, _isArmConfigLoaded, isArmConfigLoaded_);
LUA_FIELD(client::BigWorldSceneManager, _isInitalMapLoaded, isInitalMapLoaded_);
LUA_FIELD(client::BigWorldSceneManager, _isFirstLoadWorld, isFirstLoadWorld_);

LUA_FIELD(client::EndlessLandManager, _root, root_);
LUA_FIELD(client::EndlessLandManager, _curSelectBlockUid, curSelectBlockUid_);

LUA_FIELD(client::LEndlessLandBlock, _originPos, originPos_);
LUA_FIELD(client::LEndlessLandBlock, _isSelf, isSelf_);
LUA_FIELD(client::LEndlessLandBlock, _posIndex, posIndex_);
LUA_FIELD(client::LEndlessLandBlock, _legionUid, legionUid_);
LUA_FIELD(client::LEndlessLandBlock, _lastDragingPos, lastDragingPos_);

LUA_FIELD(client::LinePathActor, _parent, parent_);
LUA_FIELD(client::LinePathActor, escapeShowTime, escapeShowTime_);
LUA_FIELD(client::LinePathActor, escapeFadeValue, escapeFadeValue_);
LUA_FIELD(client::LinePathActor, moveSpeed, moveSpeed_);
LUA_FIELD(client::LinePathActor, escapeProcessTime, escapeProcessTime_);
LUA_FIELD(client::LinePathActor, pathMoveTotalTime, pathMoveTotalTime_);
LUA_FIELD(client::LinePathActor, lastDrawPos, lastDrawPos_);
LUA_FIELD(client::LinePathActor, lineType, lineType_);
LUA_FIELD(client::LinePathActor, arrowType, arrowType_);
LUA_FIELD(client::LinePathActor, yOffect, yOffect_);
LUA_FIELD(client::LinePathActor, need2DrawLine, need2DrawLine_);
LUA_FIELD(client::LinePathActor, lineMeshRoot, root_);
LUA_FIELD(client::LinePathActor, lineScale, scale_);
LUA_FIELD(client::LinePathActor, point, points_);
LUA_FIELD(client::LinePathActor, bNeedUpdateProcess, showsProgress_);
LUA_FIELD(client::LinePathActor, roadWidth, roadWidth_);
LUA_FIELD(client::LinePathActor, tiling, tiling_);

LUA_FIELD(client::LinePathManager, _linePathRoot, linePathRoot_);
LUA_FIELD(client::LinePathManager, _preLinePathRoot, preLinePathRoot_);
LUA_FIELD(client::LinePathManager, _aliveLinePath, marches_,
          &client::LinePathManager::Lines::alive);
LUA_FIELD(client::LinePathManager, _alivePreLinePath, previews_,
          &client::LinePathManager::Lines::alive);

LUA_FIELD(client::MarkManager, _root, root_);
LUA_FIELD(client::MarkManager, _curFov, curFov_);

LUA_FIELD(client::PreviewCameraHelper, _isPreivewing, isPreviewing_);
LUA_FIELD(client::PreviewCameraHelper, _originPos, originPos_);
LUA_FIELD(client::PreviewCameraHelper, _originMask, originMask_);

LUA_FIELD(client::REndlessLandBlock, _transform, transform_);
LUA_FIELD(client::REndlessLandBlock, _addTrans, addTrans_);
LUA_FIELD(client::REndlessLandBlock, _hadTrans, hadTrans_);
LUA_FIELD(client::REndlessLandBlock, _selectTrans, selectTrans_);
LUA_FIELD(client::REndlessLandBlock, _valid, valid_);
LUA_FIELD(client::REndlessLandBlock, _boxCollider, boxCollider_);
LUA_FIELD(client::REndlessLandBlock, _lEndlessLandBlock, block_);

LUA_FIELD(client::RMark, _lMark, lMark_);
LUA_FIELD(client::RMark, boxCollider, boxCollider_);
LUA_FIELD(client::RMark, _markTrs, markTrs_);
LUA_FIELD(client::RMark, _trsHeight, trsHeight_);
LUA_FIELD(client::RMark, _trsBandPoint, trsBandPoint_);
LUA_FIELD(client::RMark, _markColor, markColor_);
LUA_FIELD(client::RMark, _cacheScaleProgress, progress_);
LUA_FIELD(client::RMark, _isHide, isHide_);
LUA_FIELD(client::RMark, _hideFov, hideBelow_);
LUA_FIELD(client::RMark, _fov1, middle_);
LUA_FIELD(client::RMark, _fov2, high_);
LUA_FIELD(client::RMark, _heightScale1, lowestScale_);
LUA_FIELD(client::RMark, _heightScale2, middleScale_);
LUA_FIELD(client::RMark, _heightScale3, highScale_);
LUA_FIELD(client::RMark, _heightScale4, highestScale_);
LUA_FIELD(client::RMark, _colliderSize, colliderSize_);
LUA_FIELD(client::RMark, _colliderPos, colliderCenter_);

LUA_FIELD(client::ResLevelEffectManager, init, init_);
LUA_FIELD(client::ResLevelEffectManager, show, show_);
LUA_FIELD(client::ResLevelEffectManager, scale, scale_);
LUA_FIELD(client::ResLevelEffectManager, highResRect, highResRect_);
LUA_FIELD(client::ResLevelEffectManager, obj, root_);
LUA_FIELD(client::ResLevelEffectManager, chaneLod, changeLod_);

LUA_FIELD(client::WorldCameraController, _outCityCamHeight, outCityCamHeight_);
LUA_FIELD(client::WorldCameraController, _needLimitCamHeight, needLimitCamHeight_);
LUA_FIELD(client::WorldCameraController, _camLimitHeightMin, camLimitHeightMin_);
LUA_FIELD(client::WorldCameraController, _camLimitHeightMax, camLimitHeightMax_);
LUA_FIELD(client::WorldCameraController, _camLimitFOgHeightMin, camLimitFogHeightMin_);
LUA_FIELD(client::WorldCameraController, _firstReachLimitHeight, firstReachLimitHeight_);
LUA_FIELD(client::WorldCameraController, _leaveCastle, leaveCastle_);
LUA_FIELD(client::WorldCameraController, _needSendLod, needSendLod_);
LUA_FIELD(client::WorldCameraController, _bGuideLimitCameraArea, guideLimitCameraArea_);

LUA_FIELD(client::WorldCameraHelper, _serverAOILayer, serverLayers_);
LUA_FIELD(client::WorldCameraHelper, _lastSvAOILayer, lastServerLayer_);
LUA_FIELD(client::WorldCameraHelper, _lastCheckUpdateViewTime, sinceRequest_);
LUA_FIELD(client::WorldCameraHelper, _checkeUpdateViewDataInterval, requestInterval_);
LUA_FIELD(client::WorldCameraHelper, _isBeyoundServerMaxLayer, beyondServerMaxLayer_);
LUA_FIELD(client::WorldCameraHelper, _lastAoiUpdateData, request_);
LUA_FIELD(client::WorldCameraHelper, _zoomOutScale, zoomOutScale_);
LUA_FIELD(client::WorldCameraHelper, _cameraCtrlHeight, cameraCtrlHeight_);
