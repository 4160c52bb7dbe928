#pragma once
#include "client/scene/camera_messages.h"
#include "client/scene/scene_camera_controller.h"
#include "client/scene/view_port.h"
#include "engine/graphics/light.h"
#include "engine/graphics/renderer.h"

namespace client {

// How a camera looks onto the ground. Angles are in degrees; Ro is the angle of the
// view from straight down.
struct CameraData {
  float Fov1 = 0, Fov2 = 0;        // vertical and horizontal field of view
  float Ro = 0, Ro1 = 0, Ro2 = 0;  // angle of the screen's centre, its far edge and its near edge
  float TanRo = 0, TanRo1 = 0, TanRo2 = 0;
  float SinRo = 0;
  float TanRoFov2 = 0;  // tangent of half of Fov2
  float CosRoFov2 = 0;  // cosine of Ro1
  float CosRoFov1 = 0;  // cosine of half of Fov1
};
BOOST_DESCRIBE_STRUCT(CameraData, (),
                      (Fov1, Fov2, Ro, Ro1, Ro2, TanRo, TanRo1, TanRo2, SinRo, TanRoFov2, CosRoFov2,
                       CosRoFov1))

// One camera mode: binds the scene's camera and lights to their controller, works out
// what ground the camera sees, and tells the rest of the game when that changes.
// CameraManager makes one helper for each mode.
class SceneCameraHelper : public Object {
 public:
  ~SceneCameraHelper() override;

  // The life of a mode. A subclass finds camera and light and makes the controller,
  // then calls LoadCamera of this class.
  virtual void LoadCamera();
  virtual void Enter();
  virtual void Tick(float deltaTime);
  virtual void LateTick(float deltaTime);
  virtual void Exit();
  virtual void Destory();

  bool isValid() const;
  bool CameraVisible() const;
  virtual void SetCameraVisible(bool visible);
  engine::Vec3 CameraPositon() const;
  void CameraPositon(engine::Vec3 position);
  Ref<engine::Camera> GameCamera() const;
  Ref<SceneCameraController> GameCameraController() const;
  std::optional<CameraData> GameCameraData() const;
  Ref<engine::Light> GetMainDirectLight() const;
  float GetCameraRotationX() const;
  bool IsCameraControllerTicking() const;
  void UpdateCameraParams();
  void CalCameraParams();
  // Puts the camera so that the position lies under the screen's centre.
  virtual void MoveBigWorldCamera(engine::Vec3 worldPos, bool isInstance, bool isUseDefaultHeight);

  // Lets all that follows the view work it out anew, as after a jump. This is told when
  // the player sees the scene again, after another mode, a panel or a preview, and when
  // the camera stands after a quick move.
  virtual void LookAgain();
  // Works out what ground the camera sees. Answers whether a change is to be handled.
  virtual bool UpdateCameraViewArea();
  virtual void CalCameraViewArea();
  ViewPort CalViewPort(engine::Vec3 cameraPos) const;  // the view of a camera that stands there
  ViewPort GetCurViewPort() const;
  bool IsInCurViewPort(engine::Vec2 pos) const;
  bool IsInCurViewPort(engine::Vec3 pos) const;
  bool IsInCurViewPort(const engine::Rect& rect) const;
  bool IsInPreviewPort(engine::Vec3 pos) const;
  bool IsInPreviewPort(const engine::Rect& rect) const;
  virtual void OnDelayCameraViewChanged();
  virtual void OnNeedUpdateLod(float rate, float height);
  virtual void RequestUpdateView();

  // The screen capture that panels blur behind themselves. It goes 10 ticks after its last user.
  void BlurRefAdd();
  void BlurRefDel();
  bool HasBlurUsers() const;
  void TickDestroyBlurRT();

  // The main light's shadow. In mixed mode still things are drawn once and moving ones
  // anew, in dynamic mode all in every frame.
  void OpenMixShadowMode();
  void OpenDynamicShadowMode();
  void SwitchDynamicShadowPass(const Ref<engine::Renderer>& renderer);
  void ChangeStaticShadowPass(const Ref<engine::Renderer>& renderer);
  void RefreshShadowPass();

  // Draws black once, so that nothing of the camera's last picture stays.
  static void ClearCamera(const Ref<engine::Camera>& camera);

  ViewPort CurViewPort;
  // Larger areas around the view: what streams in, what the server is asked for, what casts
  // still shadows, and what streams in where a dive will end. Only the world fills them.
  ViewPort PreviewPort, LodPort, DefShadowPort, CameraDiveTargetPreviewPort;
  float DefaultCamHeight = 50;
  bool IsIgnoreCheckUpdate = false;    // changes of the view are worked out, but not told
  bool IsCameraChangeContorl = false;  // the larger areas follow every 2 seconds at most
  bool IsCameraQuickMove = false;      // a dive runs, so changes aren't told
  Ref<engine::RenderTexture> cameraBlurRT;
  bool mixShadowMode = false;
  BOOST_DESCRIBE_CLASS(SceneCameraHelper, (Object),
                       (CurViewPort, PreviewPort, LodPort, DefShadowPort,
                        CameraDiveTargetPreviewPort, DefaultCamHeight, IsIgnoreCheckUpdate,
                        IsCameraChangeContorl, IsCameraQuickMove, cameraBlurRT, mixShadowMode),
                       (), ())

 protected:
  SceneCameraHelper();

  bool IsSeen() const;  // the player sees the scene, and no quick move runs
  ViewPort ViewFrom(engine::Vec3 cameraPos) const;  // the view with the present angles

  Weak<engine::Camera> camera_;
  Weak<engine::Light> directLight_;
  Weak<engine::Light> shadowAssistLight_;  // light of the mixed shadow mode
  Ref<SceneCameraController> cameraController_;
  std::optional<CameraData> cameraData_;  // set from LoadCamera until Destory

 private:
  void MeasureView();
  engine::Vec3 ViewAngles() const;  // field of view, tilt, and how wide the camera sees
  void DelayProcessCameraViewChange(float deltaTime);

  bool cameraVisible_ = true;
  bool hasLooked_ = false;  // whether LookAgain has run since the player sees the scene
  // Place and angles at the last change of the view.
  engine::Vec3 lastCameraPos_;
  engine::Vec3 lastAngles_;
  bool changeTold_ = false;
  float sinceCheck_ = 0;
  Ref<LodChangeMessage> lodChangeMessage_ = New<LodChangeMessage>();
  int blurUsers_ = 0;
  int blurTicksLeft_ = -1;  // ticks until the capture is released
};

}  // namespace client
