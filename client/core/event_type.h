#pragma once
#include <boost/describe/enum.hpp>

namespace client {

// The events of the bus, each with the payload that it carries.
enum class EEventType : int {
  None = 0,
  PatchOperationEvent = 1,   // OperationEvent
  PatchStatesChange = 2,     // PatchStatesChange
  FoundForceInstallAPP = 3,  // FoundForceInstallAPP
  WebPatchManifestDownloadFailed = 4,
  FoundUpdateFiles = 5,  // FoundUpdateFiles
  WebFileDownloadFailed = 6,
  WebFileCheckFailed = 7,
  DownloadFilesProgress = 8,  // DownloadFilesProgress
  UpdateResProcess = 9,
  OnCameraLodChange = 10,  // LodChangeMessage
  CameraViewChange = 11,
  CameraPreviewChange = 12,
  LodChange = 13,  // LodIdChange
  DefShadowViewPortChange = 14,
  OnOrientationChange = 15,
  OnAppQuit = 16,
  OnAppPaused = 17,
  OnAppResume = 18,
  OnLogoHide = 19,
  ControlAdditiveSceneCam = 20,  // AdditiveSceneCameraVisible
  OnFixApp = 21,
  CamDiveEvent = 22,  // LodDiveMsg
  GameQualityChangeEvent = 23,
  BEFOREUNLOADSCENE = 24,
  CamLongMoving = 25,  // LongMovMsg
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
