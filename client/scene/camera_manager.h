#pragma once
#include <map>
#include <vector>

#include "client/core/module_manager.h"
#include "client/scene/scene_camera_helper.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/camera_settings.h"

namespace client {

class EndlessCameraHelper;
class WorldCameraHelper;

// The camera modes, each with a helper of its own.
BOOST_DEFINE_ENUM_CLASS(CamEnum, NONE, BIGWORLD, EDITORCITYBUILDING, PVEBATTLE, GUIDEWORLD, Shoot,
                        ENDLESSLAND, Card)

// Owns the scene's cameras, one helper for each mode, of which one is current. Answers
// what the current camera sees, and keeps the camera of the user interface on top of
// whatever draws the scene.
class CameraManager : public ModuleManager<CameraManager> {
 public:
  // Makes the helper of a mode known. Each mode does that itself: see REGISTER_CAMERA_MODE.
  template <class Helper>
  static bool RegisterMode(CamEnum mode) {
    Makers()[mode] = []() -> Ref<SceneCameraHelper> { return New<Helper>(); };
    return true;
  }

  // Makes a mode the current one. Its helper is made at the first use and stays until
  // the mode is deleted.
  void LoadCamera(CamEnum mode);
  void DeleteCamera(CamEnum mode);
  void EnterEditorModel();
  void ExitEditorToBigWorld();
  CamEnum GetCurCameraEnum() const;
  Ref<SceneCameraHelper> GetSceneCameraInfo(CamEnum mode) const;
  // The controllers of all modes that were entered: for changes that must also hold
  // when the player comes back to another mode.
  static std::vector<Ref<SceneCameraController>> AllControllers();
  // Helpers of the world and of the endless land, each only while its mode is current.
  Ref<WorldCameraHelper> GetWorldCamHelper() const;
  Ref<EndlessCameraHelper> GetEndlessCamHelper() const;
  // Cameras of single modes, also while another mode is current.
  Ref<engine::Camera> GetBigWorldCamera() const;
  Ref<engine::Camera> GetEditorCityCamera() const;
  Ref<engine::Camera> GetEndlessCamera() const;
  bool GetCameraShootValid() const;

  // What belongs to the current mode; none, false or 0 without one.
  Ref<engine::Camera> GetCurCamera() const;
  Ref<SceneCameraController> GetCurCameraController() const;
  Ref<engine::Light> GetCurSceneMainLight() const;
  std::optional<CameraData> GetCurCamData() const;
  bool IsMainCameraVisible() const;
  void SetCameraVisible(bool visible);
  float GetCurCameraFov() const;
  float GetCurCameraHeight() const;
  void MoveBigWorldCamera(engine::Vec3 worldPos, bool isInstance);
  bool IsBeyoundServerMaxLayer() const;
  bool IsCurControllerTicking() const;
  void RequestUpdateView();
  void RequestRandomUpdateView(int count);

  // The ground that the current camera sees.
  ViewPort GetCurViewPort() const;
  ViewPort GetDefShadowViewPort() const;
  // Larger areas of the world, in each mode. While a dive runs they are those of its end.
  ViewPort GetPreviewPort() const;
  ViewPort GetLodPort() const;
  engine::Vec2 GetCurViewPortCenter() const;
  engine::Vec2 GetCurCameraCenter() const;
  bool IsInViewRect(engine::Vec3 pos) const;
  bool IsInViewRect(engine::Vec2 pos) const;
  bool IsInPreviewRect(engine::Vec3 pos) const;
  bool IsInPreviewRect(const engine::Rect& rect) const;
  // Whether the camera sees the rectangle; true without a camera mode.
  bool IsRectInViewRect(const engine::Rect& rect) const;
  bool IsOverLapAOIView(float x, float y, float w, float h) const;
  engine::Vec2 CalMaxCameraViewAreaSize() const;

  void OpenMixShadowMode();
  void OpenDynamicShadowMode();
  void ChangeDynamicShadowPass(const Ref<engine::Renderer>& renderer);
  void ChangeStaticShadowPass(const Ref<engine::Renderer>& renderer);
  void RefreshShadowPass();

  // The camera of the user interface. It draws on top of each base camera, or by itself
  // when no base camera is active. The audio listener follows the base camera.
  void SetUICamera(const Ref<engine::Camera>& camera);
  Ref<engine::Camera> GetUICamera() const;
  void SetBaseCamera(const Ref<engine::Camera>& camera,
                     const Ref<engine::CameraSettings>& settings);
  void RemoveBaseCamera(const Ref<engine::Camera>& camera,
                        const Ref<engine::CameraSettings>& settings);
  bool NonBaseCamera() const;
  void FallbackBaseCamera();

  // The screen capture that panels share to blur behind themselves. Each user gives it back.
  void CacheCameraCapture(const Ref<engine::RenderTexture>& capture);
  Ref<engine::RenderTexture> GetCurCameraCapture();
  void ReleaseCameraCapture();

  // Runs at the end of the late updates: the camera moves, and everybody hears what has changed.
  void Step(float deltaTime);
  void Destroy() override;
  BOOST_DESCRIBE_CLASS(CameraManager, (ModuleManager<CameraManager>), (), (), ())

 private:
  using MakeHelper = Ref<SceneCameraHelper> (*)();
  static std::map<CamEnum, MakeHelper>& Makers();
  Ref<engine::Camera> CameraOf(CamEnum mode) const;
  Ref<engine::Camera> ShownBaseCamera() const;  // the latest base camera that is active

  CamEnum mode_ = CamEnum::NONE;
  Ref<SceneCameraHelper> helper_;  // the helper of the current mode
  std::map<CamEnum, Ref<SceneCameraHelper>> helpers_;
  Weak<engine::Camera> uiCamera_;
  Weak<engine::CameraSettings> uiCameraSettings_;
  std::vector<Weak<engine::Camera>> baseCameras_;
};

// Makes a camera mode known. Stands in the source file of the mode's helper.
#define REGISTER_CAMERA_MODE(mode, Helper)                \
  [[maybe_unused]] static const bool registered##Helper = \
      CameraManager::RegisterMode<Helper>(CamEnum::mode)

}  // namespace client
