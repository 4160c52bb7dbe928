// Private fields of cameras and actors that the rules know by name.

#include "client/core/lua/working_field.h"
#include "client/scene/actor.h"
#include "client/scene/camera_manager.h"
#include "client/scene/lod/lod_adapter_manager.h"
#include "client/scene/lod/lod_element.h"
#include "client/scene/lod/lod_manager.h"
#include "client/scene/lod/lod_ractor.h"
#include "client/scene/lod/lod_shader_manager.h"
#include "client/scene/lod/map_actor.h"
#include "client/scene/only_ractor.h"
#include "client/scene/ractor.h"
#include "client/scene/res_actor.h"
#include "client/scene/scene_camera_controller.h"
#include "client/scene/scene_camera_helper.h"
#include "client/scene/trans_agent.h"
#include "client/scene/uinput.h"
#include "client/scene/view_port.h"

// The list forms use one spelling for both sides, so renaming such a member also changes the name
// that the rules look up. The three-part form takes the rules' name first and the C++ member
// second: when a member is renamed, only the second part follows, and the first has to stay as the
// scripts spell it.
LUA_BARE_FIELDS(client::Actor, curAction, isEnable, isDestroyed);
LUA_FIELD(client::Actor, _id, id_);

LUA_FIELDS(client::CameraManager, uiCamera, baseCameras);
// The two names may differ by more than an underscore: `curCameraEnum` leads to `mode_`, and
// `_sceneCameras` to `helpers_`. Search the scripts for the first and the C++ code for the second.
LUA_FIELD(client::CameraManager, curCameraEnum, mode_);
LUA_FIELD(client::CameraManager, _curSceneCameraHelper, helper_);
LUA_FIELD(client::CameraManager, _sceneCameras, helpers_);
LUA_FIELD(client::CameraManager, _uiCameraData, uiCameraSettings_);

LUA_FIELD(client::LodAdapterManager, _boundScale, BoundScale);
LUA_FIELD(client::LodAdapterManager, _lodDistance, LodDistance);
LUA_FIELDS(client::LodAdapterManager, lodStep, curResLodId);
LUA_FIELD(client::LodAdapterManager, _lastLodIv, lastStep_);
// Two classes have a `sinceCheck_`, under different names for the rules: `_lastDeltaTime` here,
// `_lastCheckTime` in SceneCameraHelper. A pair holds for its own class, so one can't be copied to
// the other.
LUA_FIELD(client::LodAdapterManager, _lastDeltaTime, sinceCheck_);

LUA_FIELD(client::LodElement, _lodAssetName, assetName_);
LUA_FIELD(client::LodElement, _localScale, scale_);
LUA_FIELD(client::LodElement, _effectTran, effects_);
LUA_FIELD(client::LodElement, _loadedCallBack, loaded_);

LUA_FIELDS(client::LodManager, isInit, isCameraDive, isLockLodMsg);
LUA_FIELD(client::LodManager, _lastLodID, lastLodId_);
LUA_FIELD(client::LodManager, _lastCamHeight, lastHeight_);
LUA_FIELD(client::LodManager, _lodDatas, bands_);
LUA_FIELD(client::LodManager, _globalId, nextSubscription_);
// The rules' name has no leading underscore here, unlike its neighbours; the underscore isn't a
// pattern to rely on when adding an entry.
LUA_FIELD(client::LodManager, idChangeMessage, idChange_);

LUA_FIELD(client::LodRActor, _originLayer, originLayer_);
LUA_FIELD(client::LodRActor, _lodAssetName, assetName_);
LUA_FIELD(client::LodRActor, _lodElements, elements_);
LUA_FIELD(client::LodRActor, _lastLodElement, lastElement_);
LUA_FIELD(client::LodRActor, _curLayer, layer_);
LUA_FIELD(client::LodRActor, _curMapActorId, mapActorId_);
// The odd spelling is part of the name by which the field is found, so it must match the scripts
// letter for letter. The same goes for `_skakeTweener` and `prepareDestoryBlurRT` below.
LUA_FIELD(client::LodRActor, _maxAvaibleLodLv, maxLevel_);
LUA_FIELD(client::LodRActor, _isLodAvailable, available_);
LUA_FIELD(client::LodRActor, _primePosition, lastPosition_);

LUA_FIELDS(client::LodShaderManager, isCameraDive, isInit);

// Both parts are equal in this group, since these members carry the leading underscore in C++ too.
LUA_FIELD(client::MapActorInfo, _LCReplace, _LCReplace);
LUA_FIELD(client::MapActorInfo, _LCVisible, _LCVisible);
LUA_FIELD(client::MapActorInfo, _LCNone, _LCNone);
LUA_FIELD(client::MapActorInfo, _IndexList, _IndexList);

LUA_BARE_FIELDS(client::OnlyRActor, parent, transformName);
LUA_FIELD(client::OnlyRActor, _children, children_);
// This name has two leading underscores, while RActor offers its own `target_` as plain `target`.
// The two entries aren't interchangeable.
LUA_FIELD(client::OnlyRActor, __target, target_);
LUA_FIELD(client::OnlyRActor, OnResLoadedHandler, onResLoaded_);

LUA_FIELD(client::RActor, _logicActor, logicActor_);
LUA_FIELD(client::RActor, target, target_);

LUA_FIELDS(client::ResActor, index, layer);
LUA_BARE_FIELDS(client::ResActor, transform, allChild);
// The same pair of names as in LodRActor, entered again for this class. A change to one doesn't
// reach the other.
LUA_FIELD(client::ResActor, _primePosition, lastPosition_);

LUA_FIELD(client::SceneCameraController, camSmoothTime, dragSmoothTime_);
LUA_FIELD(client::SceneCameraController, decelerationRate, slowing_);
LUA_FIELD(client::SceneCameraController, m_screenEdgeSpeed, screenEdgeSpeed_);
LUA_FIELD(client::SceneCameraController, _CameraScaleSpeed, scaleSpeed_);
LUA_BARE_FIELDS(client::SceneCameraController, diveTargetData, move2PosDur, camTanValue, dragTime,
                dragOffset, lodDiveMsg, longMoveMsg);
LUA_FIELDS(client::SceneCameraController, camDistance, curViewArea, scaleBeginPoint, scaleEndPoint,
           scaleDir, minScaleSpeed, maxScaleSpeed, staticScaleSpeed, bottomSpringSpeed,
           bigWorldCityHeight, curFov, trackAgent, trackAgentHeight, canShakeCam, cameraCtrlHeight);
LUA_FIELD(client::SceneCameraController, _freezeCamMove, FreezeCamMove);
LUA_FIELD(client::SceneCameraController, _cam, camera_);
LUA_FIELD(client::SceneCameraController, _moveCameraFinishCb, moveFinished_);
LUA_FIELD(client::SceneCameraController, _moveCameraBreakCb, moveBroken_);
LUA_FIELD(client::SceneCameraController, _isInitalScalePoint, pinchReady_);
LUA_FIELD(client::SceneCameraController, _skakeTweener, shake_);

LUA_FIELDS(client::SceneCameraHelper, camera, directLight, shadowAssistLight, lodChangeMessage);
LUA_BARE_FIELDS(client::SceneCameraHelper, cameraData, cameraController);
// The two names differ only in the case of the first letter, which is enough to make the
// three-part form necessary.
LUA_FIELD(client::SceneCameraHelper, cameraDiveTargetPreviewPort, CameraDiveTargetPreviewPort);
LUA_FIELD(client::SceneCameraHelper, bCameraVisible, cameraVisible_);
LUA_FIELD(client::SceneCameraHelper, _lastCheckTime, sinceCheck_);
LUA_FIELD(client::SceneCameraHelper, blurRTRefCount, blurUsers_);
LUA_FIELD(client::SceneCameraHelper, prepareDestoryBlurRT, blurTicksLeft_);

LUA_FIELD(client::TransAgent, _rot, rotation_);
LUA_FIELD(client::TransAgent, _localRot, localRotation_);

LUA_BARE_FIELDS(client::UInput, oldTouchPos1, oldTouchPos2);
LUA_FIELDS(client::UInput, oldTouchCount, lastPhase1, lastPhase2);
LUA_FIELD(client::UInput, _beforeMoveDelta, moved_);
LUA_FIELD(client::UInput, _ignoreScreenSidePer, ignoredSides_);
LUA_FIELD(client::UInput, _validTouchList, validTouches_);

LUA_FIELD(client::ViewPort, _size, Size);
LUA_FIELD(client::ViewPort, _center, Center);
