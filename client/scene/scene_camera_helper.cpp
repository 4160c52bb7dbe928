/*
 * Runs the camera of one game mode and keeps track of the ground it shows. LoadCamera ties the
 * camera to the controller, whose callback then recomputes the view geometry and the visible
 * rectangle whenever field of view or tilt are set. Tick compares the camera with the state
 * measured last and posts an event once it has moved or turned far enough, while slower listeners
 * are served through a delayed check. Destory unties the controller again, so the camera can serve
 * the next mode. The class also counts the users of a blurred screen capture and switches the
 * lights between two shadow modes.
 */
#include "client/scene/scene_camera_helper.h"

#include <cmath>

#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/lua_event_key.h"
#include "client/core/lua_event_manager.h"
#include "client/render/shadows/kmix_direction_shadow_feature_render.h"
#include "client/render/shadows/shadow_mananger.h"
#include "client/scene/camera_manager.h"
#include "client/shell/game_settings.h"
#include "client/world/environment/enviroment_time_manager.h"
#include "engine/pipeline/command_buffer.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Camera;
using engine::Rect;
using engine::Vec2;
using engine::Vec3;
using ShadowFeature = Vorn::Rendering::KMixDirectionShadowFeatureRender;

namespace {

constexpr float checkInterval = 2;  // seconds between two looks for a change
constexpr int blurTicks = 10;       // ticks for which a capture outlives its last user
constexpr const char* clearName = "ClearCamera";

// Turns the tilt below the horizon into angles from straight down, which suit tangents over the
// ground. A field of view of 30 and a tilt of 46 give 44 for the centre, 59 for the far edge and
// 29 for the near edge. The tilt has to exceed half the vertical field of view; otherwise the far
// edge reaches 90 degrees or more and never meets the ground.
CameraData Geometry(float verticalFov, float horizontalFov, float tilt) {
  CameraData data;
  data.Fov1 = verticalFov;
  data.Fov2 = horizontalFov;
  data.Ro = 90 - tilt;
  data.Ro1 = data.Ro + verticalFov * 0.5f;
  data.Ro2 = data.Ro - verticalFov * 0.5f;
  data.TanRo = std::tan(Radians(data.Ro));
  data.TanRo1 = std::tan(Radians(data.Ro1));
  data.TanRo2 = std::tan(Radians(data.Ro2));
  data.SinRo = std::sin(Radians(data.Ro));
  data.TanRoFov2 = std::tan(Radians(horizontalFov * 0.5f));
  data.CosRoFov2 = std::cos(Radians(data.Ro1));
  data.CosRoFov1 = std::cos(Radians(verticalFov * 0.5f));
  return data;
}

// What a camera sees of the ground: a rectangle around the visible trapezoid, as wide
// as its far edge. The camera looks along +z, tilted about x alone.
ViewPort ViewOf(Vec3 camera, const CameraData& data) {
  // Heights are taken from the plane y = 0. At height 100 with the angles 44, 59 and 29, the near
  // edge lies 55.4 ahead and the far edge 166.4, so the depth is 111.
  float height = camera.y;
  float depth = height * data.TanRo1 - height * data.TanRo2;
  float farEdge = height / data.CosRoFov2;  // length of the ray to the far edge
  ViewPort view;
  view.Center = {camera.x, camera.z + height * data.TanRo2 + depth * 0.5f};
  view.Size = {farEdge * data.TanRoFov2 * 2, depth};
  // The ground under the screen's centre isn't the middle of the rectangle, since perspective
  // stretches the far half: at height 100 and the angles above it lies 96.6 ahead, the middle
  // 110.9.
  view.ViewPortCenter = {camera.x, camera.z + height * data.TanRo};
  // Projects the slanted far ray onto the view axis, as a far plane is measured along that axis:
  // 194.2 * cos 15 is about 187.5.
  view.FarPlaneDistance = farEdge * data.CosRoFov1;
  return view;
}

// Whether a mode sees everything, as those do that don't measure their view, such as the tutorial.
bool SeesAll(const ViewPort& view) { return view.Size == Vec2(); }

}  // namespace

SceneCameraHelper::SceneCameraHelper() { LUA_CONSTRUCTOR(SceneCameraHelper); }

// Last chance to free the capture, which Destory leaves alone while a panel still uses it.
SceneCameraHelper::~SceneCameraHelper() { engine::release(cameraBlurRT); }

// The life of a mode.

void SceneCameraHelper::LoadCamera() {
  LUA_METHOD(LoadCamera);
  // Empty data marks the mode as running. It has to be there before UpdateCameraParams below,
  // because CalCameraParams, which that call triggers, does nothing without it.
  cameraData_ = CameraData();
  Ref<Camera> camera = camera_;
  if (!camera) return;
  // The qualified name calls this class's own version, whatever a subclass may override.
  SceneCameraHelper::SetCameraVisible(true);  // the last mode may have hidden the camera
  camera->layers &= ~engine::Layers::bit(engine::Layers::number("InVisableLayer"));
  if (!cameraController_) return;
  cameraController_->Cam(camera);
  // Both callbacks are set before the first UpdateCameraParams, so that the first geometry arrives
  // through the same path as later ones.
  cameraController_->OnCameraParamChange = {this, &SceneCameraHelper::CalCameraParams};
  cameraController_->OnNeedUpdateLod = {this, &SceneCameraHelper::OnNeedUpdateLod};
  cameraController_->UpdateCameraParams();
}

void SceneCameraHelper::Enter() {
  LUA_METHOD(Enter);
  if (directLight_) directLight_->object()->setActive(true);
  EnviromentTimeManager::Instance()->ChangeShowLight();
}

void SceneCameraHelper::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  // Once the view is hidden, ignored or in a quick move, the flag drops, and the first tick in
  // which it is seen again announces the whole view afresh. LookAgain also stores the present
  // place and angles, so UpdateCameraViewArea right after it doesn't report the same change twice.
  hasLooked_ = hasLooked_ && IsSeen();
  if (!hasLooked_) LookAgain();
  UpdateCameraViewArea();
  DelayProcessCameraViewChange(deltaTime);
  if (cameraController_) cameraController_->FireCameraEvent();
}

void SceneCameraHelper::LateTick(float deltaTime) { LUA_METHOD(LateTick, deltaTime); }

void SceneCameraHelper::Exit() {
  LUA_METHOD(Exit);
  SetCameraVisible(false);
  // The light goes out only while the mode still has its view data, so Exit belongs before
  // Destory.
  if (cameraData_ && directLight_) directLight_->object()->setActive(false);
}

// Ends the controller's moves and scripted flights while it still has its camera, and only then
// takes callbacks and camera away. A capture that is still in use outlives this call; BlurRefDel
// frees it when the last user leaves.
void SceneCameraHelper::Destory() {
  LUA_METHOD(Destory);
  // A panel may stay, such as one that hides the way out of the world.
  if (!HasBlurUsers()) engine::release(std::exchange(cameraBlurRT, none));
  if (cameraController_) {
    cameraController_->StopMoveCamera();  // whoever waits for the end of a move or dive hears it
    cameraController_->EndTweens();
    cameraController_->OnNeedUpdateLod = none;
    cameraController_->OnCameraParamChange = none;
    cameraController_->Cam(none);  // the camera belongs to the next mode
  }
  GameUtility::ResetScreenCenterToTerrainPos();
  cameraData_ = std::nullopt;  // first, so that whoever hears of the end finds no view
}

// The mode's camera and light.

bool SceneCameraHelper::isValid() const {
  // Camera, view data and controller must all be there, which holds at most from LoadCamera until
  // Destory.
  LUA_GET(isValid);
  return camera_ && cameraData_ && cameraController_;
}
bool SceneCameraHelper::CameraVisible() const { LUA_GET(CameraVisible, cameraVisible_); }

// Hiding the camera also makes the next visible tick announce the view anew. The wish is recorded
// even without a camera. The base camera is chosen last, when the object's active state is already
// up to date.
void SceneCameraHelper::SetCameraVisible(bool visible) {
  LUA_METHOD(SetCameraVisible, visible);
  cameraVisible_ = visible;
  if (!visible) hasLooked_ = false;
  Ref<Camera> camera = camera_;
  if (!camera) return;
  if (visible) {
    camera->detach(clearName);
  } else {
    ClearCamera(camera);
  }
  camera->object()->setActive(visible);
  CameraManager::Instance()->FallbackBaseCamera();
}

void SceneCameraHelper::ClearCamera(const Ref<Camera>& camera) {
  LUA_STATIC(SceneCameraHelper, ClearCamera, camera);
  // Drops the buffer of an earlier call first, so that hiding the camera repeatedly doesn't pile
  // up several clears.
  camera->detach(clearName);
  auto buffer = New<engine::CommandBuffer>(clearName);
  buffer->clearTarget(true, true, engine::Color::black);
  camera->attach(buffer, engine::DrawEvent::AfterAll, true);
}

Vec3 SceneCameraHelper::CameraPositon() const {
  LUA_GET(CameraPositon);
  return camera_ ? camera_->transform()->position() : Vec3();
}
void SceneCameraHelper::CameraPositon(Vec3 position) {
  LUA_SET(CameraPositon, position);
  // One test covers three coordinates: an infinity or NaN in any of them carries over to the sum,
  // and opposite infinities add up to NaN. Such a position is ignored and the camera stays where
  // it is.
  bool isPlace = std::isfinite(position.x + position.y + position.z);
  if (camera_ && isPlace) camera_->transform()->setPosition(position);
}
Ref<Camera> SceneCameraHelper::GameCamera() const { LUA_GET(GameCamera, camera_); }
Ref<SceneCameraController> SceneCameraHelper::GameCameraController() const {
  LUA_GET(GameCameraController);
  return cameraController_;
}
std::optional<CameraData> SceneCameraHelper::GameCameraData() const {
  LUA_GET(GameCameraData);
  return cameraData_;
}
Ref<engine::Light> SceneCameraHelper::GetMainDirectLight() const {
  LUA_METHOD(GetMainDirectLight);
  return directLight_;
}
float SceneCameraHelper::GetCameraRotationX() const {
  LUA_METHOD(GetCameraRotationX);
  return camera_ ? camera_->transform()->eulerAngles().x : 0;
}
bool SceneCameraHelper::IsCameraControllerTicking() const {
  LUA_METHOD(IsCameraControllerTicking);
  return cameraController_ && cameraController_->IsTick;
}

void SceneCameraHelper::UpdateCameraParams() {
  LUA_METHOD(UpdateCameraParams);
  if (cameraController_) cameraController_->UpdateCameraParams();
}

// Reads field of view and tilt from the camera itself and not from its height, so scripted moves
// that set them freely are measured correctly, too. After Destory there is no view data, and the
// call does nothing.
void SceneCameraHelper::CalCameraParams() {
  LUA_METHOD(CalCameraParams);
  Ref<Camera> camera = camera_;
  if (!cameraData_ || !cameraController_ || !camera) return;
  float wide = GameUtility::ConvertHorizonFov(camera->fieldOfView, camera->ratio());
  cameraData_ = Geometry(camera->fieldOfView, wide, GetCameraRotationX());
  CalCameraViewArea();  // a jump shows all that stands there in its first picture
}

void SceneCameraHelper::MoveBigWorldCamera(Vec3 worldPos, bool isInstance,
                                           bool isUseDefaultHeight) {
  LUA_METHOD(MoveBigWorldCamera, worldPos, isInstance, isUseDefaultHeight);
  Ref<Camera> camera = camera_;
  if (!camera) return;
  UpdateCameraParams();
  float height = isUseDefaultHeight ? DefaultCamHeight : worldPos.y;
  Vec3 view = camera->transform()->forward();
  // Goes back from the target along the line of sight up to the wanted height. Looking down,
  // view.y is negative, and so is the factor: at 45 degrees and height 100 it is about -141.4,
  // which puts the camera 100 up and 100 back.
  Vec3 there = Vec3{worldPos.x, 0, worldPos.z} + view * (height / view.y);
  // A running shake's offset is added to the camera's place only; the stored view centre is taken
  // from the place without it.
  CameraPositon(cameraController_ ? there + cameraController_->ShakenBy() : there);
  if (cameraController_) cameraController_->UpdateCameraViewCenter(there);
  GameUtility::UpdateScreenCenterToTerrainPos(camera_);
  GameSettings::OnWorldCameraMove();
  UpdateCameraViewArea();
  UpdateCameraParams();
}

// What ground the camera sees.

bool SceneCameraHelper::UpdateCameraViewArea() {
  // Answers whether a change was noticed outside a quick move. Small steps add up, because the
  // reference place and angles are renewed only by MeasureView: four steps of 0.3 in one direction
  // are noticed at the fourth, when the distance reaches 1.2.
  LUA_METHOD(UpdateCameraViewArea);
  if (!isValid()) return false;
  Vec3 place = CameraPositon();
  bool moved = GameUtility::SqrDistance(place, lastCameraPos_) >= 1;
  bool turned = engine::distance(ViewAngles(), lastAngles_) >= 1;
  if (!moved && !turned) return false;
  MeasureView();
  // A quick move keeps the geometry current but announces nothing; LookAgain does that once the
  // move is over.
  if (IsCameraQuickMove) return false;
  if (IsIgnoreCheckUpdate || !cameraVisible_) return true;
  // With delayed control on, the change stays open until DelayProcessCameraViewChange reports it.
  // Otherwise it counts as dealt with.
  changeTold_ = !IsCameraChangeContorl;
  EventManager::Instance()->PostMessage(EEventType::CameraViewChange);
  return true;
}

// Needs a camera, which ViewAngles reads without a test; both callers check isValid or IsSeen
// first.
void SceneCameraHelper::MeasureView() {
  LUA_METHOD(MeasureView);
  lastCameraPos_ = CameraPositon();
  lastAngles_ = ViewAngles();
  CalCameraParams();  // scripted moves change the angles without the height
}

// Packs three measures into one vector, so that a single distance tells whether any of them has
// changed. The aspect ratio is scaled by 100 to weigh like degrees: going from 1.78 to 1.79 counts
// as 1.
Vec3 SceneCameraHelper::ViewAngles() const {
  LUA_METHOD(ViewAngles);
  return {camera_->fieldOfView, GetCameraRotationX(), camera_->ratio() * 100};
}

bool SceneCameraHelper::IsSeen() const {
  LUA_METHOD(IsSeen);
  return isValid() && cameraVisible_ && !IsIgnoreCheckUpdate && !IsCameraQuickMove;
}

void SceneCameraHelper::LookAgain() {
  LUA_METHOD(LookAgain);
  if (!IsSeen()) return;
  // The flags are set before anybody is told, so a listener that causes another look finds this
  // one already recorded.
  hasLooked_ = changeTold_ = true;
  sinceCheck_ = 0;
  MeasureView();
  EventManager::Instance()->PostMessage(EEventType::CameraViewChange);
  // Delayed listeners are served at once here, as they have nothing valid to show until then; the
  // interval starts anew.
  OnDelayCameraViewChanged();
}

void SceneCameraHelper::CalCameraViewArea() {
  LUA_METHOD(CalCameraViewArea);
  if (cameraData_) CurViewPort = ViewFrom(CameraPositon());
}

// Applies the present angles to another place, so it fits places where the camera would have the
// same field of view and tilt. CalViewPort derives both from the given height instead.
ViewPort SceneCameraHelper::ViewFrom(Vec3 cameraPos) const {
  LUA_METHOD(ViewFrom, cameraPos);
  return cameraData_ ? ViewOf(cameraPos, *cameraData_) : ViewPort();
}

ViewPort SceneCameraHelper::CalViewPort(Vec3 cameraPos) const {
  LUA_METHOD(CalViewPort, cameraPos);
  Ref<Camera> camera = camera_;
  if (!camera || !cameraController_) return {};
  float rate = cameraController_->GetRatByHeight(cameraPos.y);
  float fov = cameraController_->GetFovByRate(rate);
  float wide = GameUtility::ConvertHorizonFov(fov, camera->ratio());
  return ViewOf(cameraPos, Geometry(fov, wide, cameraController_->GetRotateByRate(rate)));
}

// The clock runs on whether or not something has changed, so a change is told at the next beat, up
// to about two seconds later. Several changes between two beats lead to a single call.
void SceneCameraHelper::DelayProcessCameraViewChange(float deltaTime) {
  LUA_METHOD(DelayProcessCameraViewChange, deltaTime);
  if (!IsCameraChangeContorl) return;
  sinceCheck_ += deltaTime;
  if (sinceCheck_ < checkInterval) return;
  sinceCheck_ = 0;
  if (!std::exchange(changeTold_, true)) OnDelayCameraViewChanged();
}

void SceneCameraHelper::OnDelayCameraViewChanged() { LUA_METHOD(OnDelayCameraViewChanged); }

// Tells that the camera has another height. During a dive the rules know its goal
// already, so only the event bus hears of it.
void SceneCameraHelper::OnNeedUpdateLod(float rate, float height) {
  LUA_METHOD(OnNeedUpdateLod, rate, height);
  bool dives = cameraController_ && cameraController_->IsDiving();
  if (!dives) TellRules(LuaEventKey::SCENELODCHANGE, {rate, height});
  if (CameraManager::Instance()->GetCurCameraEnum() != CamEnum::BIGWORLD) return;
  lodChangeMessage_->cameraHeight = height;
  // Despite the field's name this is the height rate, not an angle. The one message object is
  // refilled for each event, so values needed later should be copied out of it.
  lodChangeMessage_->CurFovVal = rate;
  EventManager::Instance()->PostMessage(EEventType::OnCameraLodChange, lodChangeMessage_);
}

void SceneCameraHelper::RequestUpdateView() { LUA_METHOD(RequestUpdateView); }

ViewPort SceneCameraHelper::GetCurViewPort() const {
  LUA_METHOD(GetCurViewPort);
  return CurViewPort;
}
bool SceneCameraHelper::IsInCurViewPort(Vec2 pos) const {
  LUA_METHOD(IsInCurViewPort, pos);
  // A mode that doesn't measure its view has a rectangle of size 0, which has to count as seeing
  // everything.
  return SeesAll(CurViewPort) || CurViewPort.Contain(pos);
}
bool SceneCameraHelper::IsInCurViewPort(Vec3 pos) const {
  LUA_METHOD_N(2, IsInCurViewPort, pos);
  return SeesAll(CurViewPort) || CurViewPort.Contain(pos);
}
bool SceneCameraHelper::IsInCurViewPort(const Rect& rect) const {
  LUA_METHOD_N(3, IsInCurViewPort, rect);
  return SeesAll(CurViewPort) || CurViewPort.IsOverlaps(rect);
}
// During a quick move the place is tested against the view at the move's goal, so that things
// there can be prepared ahead. Unlike IsInCurViewPort, a size of 0 gets no special treatment here.
bool SceneCameraHelper::IsInPreviewPort(Vec3 pos) const {
  LUA_METHOD(IsInPreviewPort, pos);
  return (IsCameraQuickMove ? CameraDiveTargetPreviewPort : PreviewPort).Contain(pos);
}
bool SceneCameraHelper::IsInPreviewPort(const Rect& rect) const {
  LUA_METHOD_N(2, IsInPreviewPort, rect);
  return (IsCameraQuickMove ? CameraDiveTargetPreviewPort : PreviewPort).IsOverlaps(rect);
}

// The screen capture that panels blur behind themselves.

void SceneCameraHelper::BlurRefAdd() {
  LUA_METHOD(BlurRefAdd);
  ++blurUsers_;
  // Stops a countdown that the last user's departure may have started, so the capture isn't freed
  // under the new user.
  blurTicksLeft_ = -1;
}

// Surplus calls can't push the count below 0, though each of them starts the countdown again.
// After Destory the capture goes at once instead of waiting for ticks.
void SceneCameraHelper::BlurRefDel() {
  LUA_METHOD(BlurRefDel);
  if (--blurUsers_ > 0) return;
  blurUsers_ = 0;
  blurTicksLeft_ = blurTicks;
  if (!cameraData_) engine::release(std::exchange(cameraBlurRT, none));  // the mode has ended
}

bool SceneCameraHelper::HasBlurUsers() const {
  LUA_METHOD(HasBlurUsers);
  return blurUsers_ > 0;
}

void SceneCameraHelper::TickDestroyBlurRT() {
  LUA_METHOD(TickDestroyBlurRT);
  // Values below 1 mean that no countdown runs. From 10 the counter falls by one per call, and the
  // tenth call brings it to 0 and frees the capture. The member is emptied in the same step, so
  // nobody finds a freed texture in it.
  if (blurTicksLeft_ < 1 || --blurTicksLeft_ > 0) return;
  engine::release(std::exchange(cameraBlurRT, none));
}

// The main light's shadow.

void SceneCameraHelper::OpenMixShadowMode() {
  // Splits the work between two lights: the main one gets the layers of dynamic shadows, the
  // assisting one those of static shadows. Without the assisting light nothing changes, as the
  // static part would have no light of its own.
  LUA_METHOD(OpenMixShadowMode);
  if (!shadowAssistLight_) return;
  if (directLight_) directLight_->renderingLayers = GameDefine::DYNAMIC_SHADOW_LAYERMASK;
  shadowAssistLight_->renderingLayers = GameDefine::STATICK_SHADOW_LAYERMASK;
  ShadowFeature::K_Params()->mix = mixShadowMode = true;
  ShadowMananger::Instance()->ForceUpdateShadowProxy(true);
}

void SceneCameraHelper::OpenDynamicShadowMode() {
  LUA_METHOD(OpenDynamicShadowMode);
  if (!shadowAssistLight_) return;
  if (directLight_) directLight_->renderingLayers = GameDefine::DEFALUT_SHADOW_LAYERMASK;
  // -1 has every bit set, so the assisting light is no longer limited to the static layers.
  shadowAssistLight_->renderingLayers = -1;
  ShadowFeature::K_Params()->mix = mixShadowMode = false;
  ShadowMananger::Instance()->ForceUpdateShadowProxy(false);
}

// Replaces the renderer's whole mask, so layers it had before are lost. The renderer must exist.
void SceneCameraHelper::SwitchDynamicShadowPass(const Ref<engine::Renderer>& renderer) {
  LUA_METHOD(SwitchDynamicShadowPass, renderer);
  renderer->renderingLayers = GameDefine::U_DYNAMIC_SHADOW_LAYERMASK;
}
void SceneCameraHelper::ChangeStaticShadowPass(const Ref<engine::Renderer>& renderer) {
  LUA_METHOD(ChangeStaticShadowPass, renderer);
  renderer->renderingLayers = GameDefine::U_STATICK_SHADOW_LAYERMASK;
}
void SceneCameraHelper::RefreshShadowPass() {
  LUA_METHOD(RefreshShadowPass);
  ShadowMananger::Instance()->ForceUpdateShadowProxy(true);
}

}  // namespace client
