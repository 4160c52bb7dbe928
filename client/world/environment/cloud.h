#pragma once
#include "client/assets/held_asset.h"
#include "client/scene/only_ractor.h"
#include "engine/assets/template.h"
#include "engine/base/describe.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/renderer.h"

namespace client {

// A cloud between the camera and the ground. In each pass it grows, fades in and out and drifts, then
// begins anew elsewhere on the screen.
class Cloud : public OnlyRActor {
 public:
  DEFINE_NESTED_ENUM(PlayState, None, Play, WaitPlay, Dismiss)
  static constexpr int OffSetScreen = 700;  // pixels beyond the screen that still belong to it

  Cloud();

  // Loads the model, then calls back.
  void GenerateCloud(const Delegate<void()>& callback);
  void Play(bool randomOffset, float delay);
  void Dismiss();  // at the end of the pass
  bool IsDismiss() const;

  void Tick(float deltaTime) override;
  void FaceCamera();  // once that has moved
  void Disable() override;
  void Destroy() override;

  float ChangeDelay = 1;  // seconds of a pass
  engine::Vec3 MoveDir{1, 0, 0};
  engine::Vec2 Scale{1, 1};  // at the start, and when it has grown
  float MoveSpeed = 10;      // units a frame
  float RandomSpeed = 10;    // the same in this pass
  float CloudTilling = 1;    // part of the picture's side that one cloud takes
  float CloudMinDistance = 200, CloudMaxDistance = 300;  // from the camera
  float CameraMaxHeight = 0;
  float CameraMaxHeightCloudDistance = 0;  // when the camera is nearly there
  float AlphaFrom = 0, AlphaTo = 1;
  // Parts of a pass: it has faded in, it begins to fade out, it has grown.
  float AlphaUpPoint = 0.5f, AlphaDownPoint = 0.8f, ScaleChangePoint = 0.5f;
  Delegate<void(Ref<Cloud>)> OnCloudDismiss;
  BOOST_DESCRIBE_CLASS(Cloud, (OnlyRActor),
                       (OffSetScreen, ChangeDelay, MoveDir, Scale, MoveSpeed, RandomSpeed,
                        CloudTilling, CloudMinDistance, CloudMaxDistance, CameraMaxHeight,
                        CameraMaxHeightCloudDistance, AlphaFrom, AlphaTo, AlphaUpPoint,
                        AlphaDownPoint, ScaleChangePoint, OnCloudDismiss),
                       (), ())

 private:
  bool OnModel(const Ref<engine::Template>& source, const Delegate<void()>& callback);
  void Leave();
  void Restart();
  float Share() const;  // of the pass that is over
  void SetProperty(float alpha);
  void RandomCloudShape();
  engine::Vec3 GetRadomPositionInScreen() const;
  bool IsBeyondScreen(float pixels) const;
  bool IsOutOffScreen() const;
  bool IsMoveOutToFar() const;
  float AlphaDistanceChange() const;
  engine::Color GetCurColor(float lerpVal, float alphaLerp) const;

  PlayState playState_ = PlayState::None;
  float delayTime_ = 0;      // seconds until the pass begins
  float lastTime_ = 0;       // seconds into it
  float curTotalDelay_ = 1;  // its length
  engine::Vec2 tillingOffset_;
  Ref<engine::PropertyBlock> block_ = New<engine::PropertyBlock>();
  Weak<engine::Renderer> renderer_;
  HeldAsset model_;
};

}  // namespace client
