#pragma once
#include <boost/describe/enum.hpp>

namespace client {

// The events of the bus. Each names the record that it carries, if any.
enum class EEventType : int {
  None = 0,
  PatchOperationEvent = 1,   // carries an OperationEvent
  PatchStatesChange = 2,     // carries a PatchStatesChange
  FoundForceInstallAPP = 3,  // carries a FoundForceInstallAPP
  WebPatchManifestDownloadFailed = 4,
  FoundUpdateFiles = 5,  // carries a FoundUpdateFiles
  WebFileDownloadFailed = 6,
  WebFileCheckFailed = 7,
  DownloadFilesProgress = 8,  // carries a DownloadFilesProgress
  UpdateResProcess = 9,
  OnCameraLodChange = 10,  // carries a LodChangeMessage
  CameraViewChange = 11,
  CameraPreviewChange = 12,
  LodChange = 13,  // carries a LodIdChange
  DefShadowViewPortChange = 14,
  OnOrientationChange = 15,
  OnAppQuit = 16,
  OnAppPaused = 17,
  OnAppResume = 18,
  OnLogoHide = 19,
  ControlAdditiveSceneCam = 20,  // carries an AdditiveSceneCameraVisible
  OnFixApp = 21,
  CamDiveEvent = 22,  // carries a LodDiveMsg
  GameQualityChangeEvent = 23,
  BEFOREUNLOADSCENE = 24,
  CamLongMoving = 25,  // carries a LongMovMsg
  ArmShadowStyleChange = 26,
  GameOverLoadEvent = 27,
  GameFpsNormalEvent = 28,
  LowBatteryEvent = 29,
  NormalBateryEvent = 30,
  LockPointShadowEvent = 31,
  CancelLockPointShadowEvent = 32,
  LockBloom = 33,
};
BOOST_DESCRIBE_ENUM(EEventType, None, PatchOperationEvent, PatchStatesChange, FoundForceInstallAPP,
                    WebPatchManifestDownloadFailed, FoundUpdateFiles, WebFileDownloadFailed,
                    WebFileCheckFailed, DownloadFilesProgress, UpdateResProcess, OnCameraLodChange,
                    CameraViewChange, CameraPreviewChange, LodChange, DefShadowViewPortChange,
                    OnOrientationChange, OnAppQuit, OnAppPaused, OnAppResume, OnLogoHide,
                    ControlAdditiveSceneCam, OnFixApp, CamDiveEvent, GameQualityChangeEvent,
                    BEFOREUNLOADSCENE, CamLongMoving, ArmShadowStyleChange, GameOverLoadEvent,
                    GameFpsNormalEvent, LowBatteryEvent, NormalBateryEvent, LockPointShadowEvent,
                    CancelLockPointShadowEvent, LockBloom)

}  // namespace client
