/*
 * Runs a single cloud as a small state machine. GenerateCloud loads a model and OnModel copies it
 * into the scene; Play then picks a shape and a place and starts the clock. Tick grows and moves
 * the cloud and, when its pass is over, restarts it or, once Dismiss has marked it, hands it to
 * OnCloudDismiss through Leave. During a pass the opacity comes from FaceCamera, which needs a
 * model, a camera and a delay that is over.
 */
#include "client/world/environment/cloud.h"

#include <algorithm>
#include <cmath>

#include "client/core/logger.h"
#include "client/core/lua_manager.h"
#include "client/scene/camera_manager.h"
#include "engine/frame/frame_rate.h"
#include "engine/frame/time.h"
#include "engine/math/random.h"
#include "engine/scene/scene.h"

namespace client {

using engine::clamp01;
using engine::divide;
using engine::Random;
using engine::Vec3;

namespace {

constexpr float invisible = 0.07f;  // opacity of clouds that are too far away
constexpr float nearMaxHeight = 15;

Ref<engine::Camera> WorldCamera() { return CameraManager::Instance()->GetBigWorldCamera(); }

}  // namespace

Cloud::Cloud() { LUA_CONSTRUCTOR(Cloud); }

// Model of the cloud

void Cloud::GenerateCloud(const Delegate<void()>& callback) {
  LUA_METHOD(GenerateCloud, callback);
  std::string path = LuaManager::Instance()->CallLuaStringFunc("GlobalConfig.GetCloudPath");
  // A second call with a model already held does nothing, and its callback isn't called.
  if (model_) return;
  model_.Load(path, this, [this, callback](const Ref<engine::Template>& source) {
    return OnModel(source, callback);
  });
}

bool Cloud::OnModel(const Ref<engine::Template>& source, const Delegate<void()>& callback) {
  LUA_METHOD(OnModel, source, callback);
  if (!source || IsDestroyed()) return false;
  Ref<engine::SceneObject> model = engine::copy(source);
  model->setName("");
  Ref<engine::Transform> parent = GetTargetRoot();
  target(model->transform());
  if (parent) model->transform()->setParent(parent);
  SetPosition(GetPosition(), false);
  renderer_ = model->get<engine::Renderer>();
  // SetProperty later hands the whole block back to the renderer, so the values that are already
  // there are read into it first.
  if (renderer_) renderer_->getBlock(*block_);
  callback();
  bool plays = playState_ == PlayState::Play || playState_ == PlayState::WaitPlay;
  // A cloud dismissed while its model was loading has no pass to finish, so it leaves at once.
  if (!plays && OnCloudDismiss) Leave();
  return true;
}

// A cloud's pass over the screen

void Cloud::Play(bool randomOffset, float delay) {
  LUA_METHOD(Play, randomOffset, delay);
  if (playState_ != PlayState::None) return;
  if (!target()) {
    playState_ = PlayState::WaitPlay;
    return;
  }
  playState_ = PlayState::Play;
  delayTime_ = delay;
  RandomCloudShape();
  SetPosition(GetRadomPositionInScreen(), false);
  // Fixed for the whole pass: a ChangeDelay set meanwhile counts from the next one.
  curTotalDelay_ = ChangeDelay;
  RandomSpeed = MoveSpeed;
  // Needs the place set above. A cloud more than 350 pixels outside the screen starts partway:
  // with a ChangeDelay of 10, it is 3 to 5 seconds in.
  lastTime_ = IsOutOffScreen() ? Random::range(0.3f * ChangeDelay, 0.5f * ChangeDelay) : 0;
  SetProperty(AlphaFrom);
}

void Cloud::Restart() {
  LUA_METHOD(Restart);
  playState_ = PlayState::None;
  Play(false, 0);
}

void Cloud::Dismiss() {
  LUA_METHOD(Dismiss);
  playState_ = PlayState::Dismiss;
}
bool Cloud::IsDismiss() const {
  LUA_METHOD(IsDismiss);
  return playState_ == PlayState::Dismiss;
}
void Cloud::Leave() {
  LUA_METHOD(Leave);
  playState_ = PlayState::None;
  OnCloudDismiss(Ref(this));
}

void Cloud::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  OnlyRActor::Tick(deltaTime);
  if (playState_ != PlayState::Play && !IsDismiss()) return;
  if (!target()) {
    if (!model_) Leave();  // the cloud's model won't come
    return;
  }
  delayTime_ -= deltaTime;
  if (delayTime_ > 0) return;
  lastTime_ += deltaTime;
  if (lastTime_ >= curTotalDelay_) {
    if (!IsDismiss()) return Restart();
    if (!OnCloudDismiss) Logger::LogError("Cloud OnCloudDismiss is null");
    return Leave();
  }
  // A dismissed cloud may drift out of range; it goes when its time is over or it has become too
  // faint, and isn't begun anew.
  if (!IsDismiss() && IsMoveOutToFar()) return Restart();
  if (!WorldCamera()) return;
  // With a CloudMinDistance of 200 this is reached beyond about 756 units, where (200 / 756)
  // squared falls below 0.07.
  if (AlphaDistanceChange() < invisible) return IsDismiss() ? Leave() : Restart();
  float size = engine::lerp(Scale.x, Scale.y, divide(Share(), ScaleChangePoint, 1));
  SetLocalScale({size, size, 1});
  float step = RandomSpeed * engine::tunedFrames(engine::Time::delta());
  SetPosition(target()->position() + MoveDir * step, false);
  FaceCamera();
}

void Cloud::FaceCamera() {
  LUA_METHOD(FaceCamera);
  bool plays = playState_ == PlayState::Play || IsDismiss();
  if (!plays || delayTime_ > 0 || !target() || !WorldCamera()) return;
  SetProperty(GetCurColor(Share(), AlphaDistanceChange()).r);
  target()->setForward(WorldCamera()->transform()->forward());
}

float Cloud::Share() const {
  LUA_METHOD(Share);
  return lastTime_ / curTotalDelay_;
}

// Back in state None, so that Play works when the cloud is used again.
void Cloud::Disable() {
  LUA_METHOD(Disable);
  playState_ = PlayState::None;
  SetProperty(0);
  OnlyRActor::Disable();
}

void Cloud::Destroy() {
  LUA_METHOD(Destroy);
  OnlyRActor::Destroy();  // destroys the cloud's model, too
  model_.Release();
  OnCloudDismiss = none;
  block_->clear();
  playState_ = PlayState::None;
}

// How and where the cloud shows

void Cloud::SetProperty(float alpha) {
  LUA_METHOD(SetProperty, alpha);
  static const engine::ShaderName opacity = "_Alpha", part = "_MainTex_ST";
  block_->set(opacity, alpha);
  block_->set(part, engine::Vec4{CloudTilling, CloudTilling, tillingOffset_.x, tillingOffset_.y});
  if (renderer_) renderer_->setBlock(*block_);
}

void Cloud::RandomCloudShape() {
  LUA_METHOD(RandomCloudShape);
  // The picture is a grid of cells: a CloudTilling of 0.25 gives 4 to a side, and cell 3 begins at
  // 0.75.
  int side = engine::toInt(std::floor(divide(1.f, CloudTilling)));
  tillingOffset_.x = CloudTilling * static_cast<float>(Random::range(0, side));
  tillingOffset_.y = CloudTilling * static_cast<float>(Random::range(0, side));
}

Vec3 Cloud::GetRadomPositionInScreen() const {
  LUA_METHOD(GetRadomPositionInScreen);
  Ref<engine::Camera> camera = WorldCamera();
  if (!camera) return GetPosition();
  engine::Rect screen = camera->pixelRect();
  float x = Random::range(-OffSetScreen + 0.f, screen.width + OffSetScreen);
  float y = Random::range(-OffSetScreen + 0.f, screen.height + OffSetScreen);
  float depth = Random::range(CloudMinDistance, CloudMaxDistance);
  // Within 15 units of CameraMaxHeight the random depth gives way to a fixed one: with a maximum
  // of 100, a camera at 90 counts as being at the top.
  bool isTop = std::abs(camera->transform()->position().y - CameraMaxHeight) < nearMaxHeight;
  return camera->screenToWorld({x, y, isTop ? CameraMaxHeightCloudDistance : depth});
}

// Without a camera no cloud counts as outside; with one, the caller must have made sure of a
// target. On a screen 1920 pixels wide, a margin of 700 allows x from -700 to 2620.
bool Cloud::IsBeyondScreen(float pixels) const {
  LUA_METHOD(IsBeyondScreen, pixels);
  Ref<engine::Camera> camera = WorldCamera();
  if (!camera) return false;
  Vec3 place = camera->worldToScreen(target()->position());
  engine::Rect screen = camera->pixelRect();
  return place.x < -pixels || place.y < -pixels || place.x > screen.width + pixels ||
         place.y > screen.height + pixels;
}
bool Cloud::IsOutOffScreen() const {
  LUA_METHOD(IsOutOffScreen);
  return IsBeyondScreen(OffSetScreen / 2.f);
}
bool Cloud::IsMoveOutToFar() const {
  LUA_METHOD(IsMoveOutToFar);
  return IsBeyondScreen(OffSetScreen);
}

// The farther away a cloud is, the fainter it looks.
float Cloud::AlphaDistanceChange() const {
  LUA_METHOD(AlphaDistanceChange);
  Ref<engine::Camera> camera = WorldCamera();
  if (!camera) return 1;
  float distance = engine::distance(camera->transform()->position(), target()->position());
  // Up to CloudMinDistance the result is 1. At a distance of 250 with a minimum of 200 it is 0.8
  // squared, 0.64.
  float nearness = clamp01(divide(CloudMinDistance, distance, 1));
  return nearness * nearness;
}

// A pass fades in, stays full and fades out. With the default points and opacities from 0 to 1, a
// share of 0.25 gives 0.5, 0.6 gives 1 and 0.9 gives 0.5; alphaLerp scales both ends.
engine::Color Cloud::GetCurColor(float lerpVal, float alphaLerp) const {
  LUA_METHOD(GetCurColor, lerpVal, alphaLerp);
  float low = AlphaFrom * alphaLerp, high = AlphaTo * alphaLerp, value = high;
  if (lerpVal <= AlphaUpPoint) {
    value = engine::lerp(low, high, divide(lerpVal, AlphaUpPoint, 1));
  } else if (lerpVal >= AlphaDownPoint) {
    value = engine::lerp(high, low, divide(lerpVal - AlphaDownPoint, 1 - AlphaDownPoint, 1));
  }
  return {value, value, value, value};
}

}  // namespace client
