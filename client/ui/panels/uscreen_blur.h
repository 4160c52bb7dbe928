#pragma once
#include <optional>

#include "client/core/event_manager.h"
#include "engine/frame/routine.h"
#include "engine/graphics/camera.h"
#include "engine/ui/raw_image.h"

namespace client {

class SceneCameraHelper;
class Task;

namespace Vorn::UI {

// The blurred background of a panel. It grabs one frame of what the player sees, without the panel,
// and shows it blurred in the raw image beside it. Panels over the same view share one picture,
// which the camera mode keeps.
class UScreenBlur : public engine::Component {
 public:
  UScreenBlur();

  // Takes a new picture. The callback runs once the frame is grabbed, or when there is none to wait
  // for: then the panel can show again.
  void manualReset(const Delegate<void()>& finishCb);
  // Gives the picture back, or gives up one that is being taken.
  void ReleaseCapture();
  void ConvertToTexture2D(const Ref<engine::RenderTexture>& rt,
                          const Ref<engine::RenderTexture>& target);

  float downScaleF = 0.8f;  // the size of each step of the blur, as a share of the step before
  int BlurIteration = 15;   // steps to smaller pictures, and as many up again; 20 at most
  float BlurRadius = 3;
  bool boxFilter = false;  // blurs with `BoxBlurMat`
  Ref<engine::Material> BlurMat, BoxBlurMat, adjuistMat;
  int rectWidth = 0, rectHeight = 0;  // the picture's size in pixels
  int rectMinPosX = 0, rectMinPosY = 0;
  Weak<engine::Camera> camera;                     // the camera of the user interface
  float scale_factory_x = 0, scale_factory_y = 0;  // units of the user interface in a pixel
  Weak<engine::SceneObject> panelRoot;
  BOOST_DESCRIBE_CLASS(UScreenBlur, (engine::Component),
                       (downScaleF, BlurIteration, BlurRadius, boxFilter, BlurMat, BoxBlurMat,
                        adjuistMat, rectWidth, rectHeight, rectMinPosX, rectMinPosY, camera,
                        scale_factory_x, scale_factory_y, panelRoot),
                       (), (_adjuistColor, _Brightness, _Saturation, _Contrast))

 protected:
  void wake() override;
  void start() override;
  void lateUpdate() override;
  void onDisable() override;
  void onDestroy() override;

 private:
  void InitParams();
  void InitRect();
  bool checkisFullRect(float rectx, float recty) const;
  void ChangeRectPos(const Ref<IMessage>& message);

  bool TakeShared();
  void Share(const Ref<SceneCameraHelper>& mode);
  void Show(const Ref<engine::RenderTexture>& picture);
  void ShowCovered();
  void GiveBack();
  void TellGrabbed();

  void CaptureScreenImmediate();
  Ref<engine::Camera> CapturedCamera() const;
  engine::Routine CaptureScreen();
  void CaptureAction(const Ref<engine::CommandBuffer>& buffer);
  void StopGrabbing();
  void GiveUpCapture();

  void Blur(const Ref<engine::RenderTexture>& source, int width, int height);
  void BlurOnce(const Ref<engine::RenderTexture>& picture);
  void AdjustColors(const Ref<engine::RenderTexture>& picture);

  bool _adjuistColor = false;
  float _Brightness = 1, _Saturation = 1, _Contrast = 1;

  Weak<engine::RawImage> image_;
  Weak<engine::Transform> uiCanvas_;
  // The material whose first pass copies into the blur, and whose second one out of it.
  Ref<engine::Material> blitMat_;
  engine::RenderTexture::Format format_ = engine::RenderTexture::Format::Color32;
  bool isCacheCapture_ = true;  // the panel shares its picture with others
  bool isOpenSelf_ = false;     // the picture shows the panel, too
  bool hasNoCamera_ = false;    // the panel has no camera, and never takes a picture
  bool isFull_ = false;         // the image covers the screen, not a part of the panel

  Ref<engine::RenderTexture> picture_;
  Ref<SceneCameraHelper>
      keeper_;  // the camera mode that keeps the picture; none when it is the panel's own

  // The callback of a wish for a picture in the next late update.
  std::optional<Delegate<void()>> request_;
  // The capture of a picture that runs now
  Ref<Task> capture_;
  Delegate<void()> screenFinishAction_;
  Weak<engine::Camera> capturedCamera_;
  decltype(engine::Camera::onPicture)::Item grab_;
  Ref<engine::RenderTexture> grabbed_;
};

}  // namespace Vorn::UI
}  // namespace client
