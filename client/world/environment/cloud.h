#pragma once
#include "client/assets/held_asset.h"
#include "client/scene/only_ractor.h"
#include "engine/assets/template.h"
#include "engine/base/describe.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/renderer.h"

namespace client {

// A cloud between the camera and the ground. In each pass it grows, fades in and out and drifts,
// then begins anew elsewhere on the screen.
class Cloud : public OnlyRActor {
 public:
  DEFINE_NESTED_ENUM(PlayState, None, Play, WaitPlay, Dismiss)
  static constexpr int OffSetScreen = 700;  // pixels around the screen where clouds still drift

  Cloud();

  // Loads the cloud's model, then calls back.
  void GenerateCloud(const Delegate<void()>& callback);
  void Play(bool randomOffset, float delay);
  void Dismiss();  // lets the cloud go at the end of its pass
  bool IsDismiss() const;

  void Tick(float deltaTime) override;
  void FaceCamera();  // turns the cloud to the camera, once that has moved
  void Disable() override;
  void Destroy() override;

  float ChangeDelay = 1;  // seconds of a cloud's pass
  engine::Vec3 MoveDir{1, 0, 0};
  engine::Vec2 Scale{1, 1};  // size at the start, and when the cloud has grown
  float MoveSpeed = 10;      // units that the cloud drifts in a frame
  float RandomSpeed = 10;    // the cloud's own speed in this pass
  float CloudTilling = 1;    // part of the picture's side that one cloud takes
  float CloudMinDistance = 200, CloudMaxDistance = 300;  // distance from the camera
  float CameraMaxHeight = 0;
  // Distance from a camera that is nearly at its highest place.
  float CameraMaxHeightCloudDistance = 0;
  float AlphaFrom = 0, AlphaTo = 1;
  // After which parts of a pass a cloud has faded in, begins to fade out, and has grown.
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
  float Share() const;  // share of the pass that is over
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
  float lastTime_ = 0;       // seconds since the pass began
  float curTotalDelay_ = 1;  // seconds that this pass takes
  engine::Vec2 tillingOffset_;
  Ref<engine::PropertyBlock> block_ = New<engine::PropertyBlock>();
  Weak<engine::Renderer> renderer_;
  HeldAsset model_;
};

}  // namespace client
