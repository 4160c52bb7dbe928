/*
 * Runs the camera mode of the world map and decides which land around the view gets prepared. It
 * keeps three areas around the view, for the preview, for shadows and for the server, and renews
 * one when the view has used up its margin or shrunk. AdjustPreviewPort does this, posts events
 * for the first two and files a request for the third, which Tick sends at intervals. During quick
 * moves that pauses, and the handlers of the two camera events prepare the goal instead. LookAgain
 * then brings the areas back to the view.
 */
#include "client/world/scene/world_camera_helper.h"

#include <algorithm>
#include <cmath>

#include "client/core/game_define.h"
#include "client/core/lua_data_interface.h"
#include "client/core/lua_event_key.h"
#include "client/core/lua_event_manager.h"
#include "client/core/lua_manager.h"
#include "client/core/slips.h"
#include "client/render/shadows/kmix_direction_shadow_feature_render.h"
#include "client/render/shadows/shadow_mananger.h"
#include "client/scene/camera_manager.h"
#include "client/scene/uinput.h"
#include "client/shell/game_settings.h"
#include "client/world/map/data/map_config_manager.h"
#include "client/world/scene/invisible_ground.h"
#include "client/world/scene/scene_part.h"
#include "engine/media/audio.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Light;
using engine::SceneObject;
using engine::Vec2;
using engine::Vec3;
using ShadowFeature = Vorn::Rendering::KMixDirectionShadowFeatureRender;

namespace {

// Compares each side by itself: {10, 4} and {6, 8} give {10, 8}.
Vec2 Larger(Vec2 a, Vec2 b) { return {std::max(a.x, b.x), std::max(a.y, b.y)}; }

// The listeners stay on from the constructor to Destory, also while another mode runs, so both
// handlers ask this first.
bool IsCurrentMode() { return CameraManager::Instance()->GetCurCameraEnum() == CamEnum::BIGWORLD; }

}  // namespace

WorldCameraHelper::WorldCameraHelper() {
  LUA_CONSTRUCTOR(WorldCameraHelper);
  Ref<LuaManager> rules = LuaManager::Instance();
  auto number = [&](const char* name) {
    return rules->CallLuaFloatFunc(std::string("GlobalConfig.") + name);
  };
  ViewScale = number("GetPreivewScale");
  LodScale = number("GetLodScale");
  AOIFireScale = number("GetAOIFireScale");
  PreviewFireScale = number("GetPreviewViewFireScale");
  // A part of the margin: above 1 the view could cross the area's edge before the area follows.
  if (PreviewFireScale > 1) TellSetting("GetPreviewViewFireScale is a part, from 0 to 1");
  serverLayers_ = LuaDataInterface::CallGlobalLuaFunction<std::vector<float>>("GetServerAOILayer");
  // GetServerLayerByHeight looks for two neighbours that enclose a height, which needs rising
  // order.
  if (!std::ranges::is_sorted(serverLayers_))
    TellDoubt("The heights of GetServerAOILayer must rise");
  requestInterval_ = number("GetUpdateViewCheckInterval");
  constexpr float longest = 10;  // seconds in which an author may want the server to be left alone
  if (requestInterval_ > longest) TellSetting("GetUpdateViewCheckInterval tells seconds");
  zoomOutScale_ = number("GetZoomOutScale");
  MinAoiSize = rules->CallLuaVector2Func("GlobalConfig.GetAoiMinSize");
  MinPreviewWidth = number("GetPreviewMinSize");
  DefShadowScale = number("GetDefShadowScale");
  Ref<MapConfigManager> map = MapConfigManager::Instance();
  cameraCtrlHeight_ = map->CameraCtrlHeight;
  DefaultCamHeight = map->DefaultCameraHeight;
  Ref<EventManager> events = EventManager::Instance();
  // Destory has to remove the same pairs of object and method that are added here.
  events->AddListener(EEventType::CamDiveEvent, {this, &WorldCameraHelper::OnDiveLod});
  events->AddListener(EEventType::CamLongMoving, {this, &WorldCameraHelper::OnCamLongMoving});
}

void WorldCameraHelper::LayVirtualTerrain() {
  LUA_METHOD(LayVirtualTerrain);
  Ref<MapConfigManager> map = MapConfigManager::Instance();
  Vec2 size =
      map->CurWorldMode == WorldEnum::BigWorld ? map->ClientFogWorldRealSize : map->WorldSize;
  // The box is placed by its middle: a start of 10 and a size of 100 give 60.
  Vec2 center = map->ClientWorldBeginPos + size * 0.5f;
  Ref<engine::BoxCollider> box = InvisibleGround("VirtualTerrain");
  // Rays of fingers meet this ground where the visible one is drawn, and hit nothing below it.
  box->center = {0, 0.001f - box->size.y / 2 - GameDefine::WholeWorldTerrainHeight, 0};
  Ref<SceneObject> ground = box->object();
  // The y scale stays 1 because the box's centre was worked out from its unscaled height. Placed
  // at WholeWorldTerrainHeight, that height cancels out and the top lies at 0.001, however thick
  // the box is.
  ground->transform()->setLocalScale({size.x, 1, size.y});
  ground->transform()->setPosition({center.x, GameDefine::WholeWorldTerrainHeight, center.y});
  virtualTerrain_ = ground;
}

void WorldCameraHelper::LoadCamera() {
  LUA_METHOD(LoadCamera);
  Ref<SceneObject> above = engine::findObject("camera");
  Ref<engine::Transform> place = above ? above->transform()->find("Main Camera") : none;
  Ref<engine::Camera> camera = place ? place->object()->get<engine::Camera>() : none;
  // All that follows needs the camera, so loading stops here, before the ground is laid.
  if (!camera) throw engine::Error("The world's scene has no camera \"camera/Main Camera\"");
  LayVirtualTerrain();
  camera->nearPlane = 3;
  camera_ = camera;
  cameraController_ = New<WorldCameraController>(camera);
  // Runs after camera_ and cameraController_ are set, so that whatever it calls finds this mode's
  // own.
  SceneCameraHelper::LoadCamera();

  if (Ref<Light> light = ScenePart<Light>("MainLight")) {
    light->mode = Light::Mode::EachPixel;
    directLight_ = light;
    ShadowFeature::K_Params()->MainLight = light;
  }
  // The scene decides on the shadows: with an assisting light they are mixed, without one dynamic.
  if (Ref<Light> light = ScenePart<Light>("MainLight/ShadowAssistLight")) {
    light->mode = Light::Mode::EachVertex;
    shadowAssistLight_ = light;
    ShadowFeature::K_Params()->DynamicLight = light;
    OpenMixShadowMode();
  } else {
    OpenDynamicShadowMode();
  }
  if (auto listener = place->object()->get<engine::AudioListener>()) listener->setEnabled(true);
}

void WorldCameraHelper::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  // Set before the base ticks, so that a change of view during that tick is judged by the present
  // height.
  IsCameraChangeContorl = CameraPositon().y >= cameraCtrlHeight_;
  SceneCameraHelper::Tick(deltaTime);
  // Comes last, so that a request filed in this tick can still go out in it.
  CheckUpdateAOIViewData(deltaTime);
}

void WorldCameraHelper::Exit() {
  LUA_METHOD(Exit);
  LookAgain();  // the land in view goes on loading in the next mode
  // Calls the base directly, so the shadow camera and the rules don't hear of it as they would
  // from this class's own SetCameraVisible.
  SceneCameraHelper::SetCameraVisible(false);
  if (cameraData_ && directLight_) directLight_->object()->setActive(false);
}

void WorldCameraHelper::Destory() {
  LUA_METHOD(Destory);
  Ref<EventManager> events = EventManager::Instance();
  events->RemoveListener(EEventType::CamDiveEvent, {this, &WorldCameraHelper::OnDiveLod});
  events->RemoveListener(EEventType::CamLongMoving, {this, &WorldCameraHelper::OnCamLongMoving});
  PreviewCameraHelper::Destory();
  // This ground was made by the helper and not by the scene, so it has to go with the helper.
  engine::destroy(virtualTerrain_.lock());
}

void WorldCameraHelper::SetCameraVisible(bool visible) {
  LUA_METHOD(SetCameraVisible, visible);
  SceneCameraHelper::SetCameraVisible(visible);
  ShadowMananger::Instance()->SetShadowCameraVisible(visible);
  TellRules(LuaEventKey::OnCameraVisibleChange, {GameCamera(), visible});
}

// The areas around the view

void WorldCameraHelper::LookAgain() {
  LUA_METHOD(LookAgain);
  if (!IsSeen()) return;
  GameSettings::OnWorldCameraMove();
  // An empty size leaves no margin, which IsOverViewPort takes for a move. LodPort keeps its size,
  // so the server is asked again just when the view has outgrown that area or changed its layer.
  PreviewPort.Size = DefShadowPort.Size = {};  // without a size both areas are told again
  SceneCameraHelper::LookAgain();
  cameraController_->SendNeedUpdateLod();
}

bool WorldCameraHelper::UpdateCameraViewArea() {
  LUA_METHOD(UpdateCameraViewArea);
  bool changed = SceneCameraHelper::UpdateCameraViewArea();
  if (!changed) return false;
  // High up the areas around the view wait, but not when there is ground in view that was never
  // asked for.
  if (!IsCameraChangeContorl || !PreviewPort.IsSurround(CurViewPort)) AdjustPreviewPort();
  return true;
}

// Catches up on what UpdateCameraViewArea left waiting high up, since the areas are adjusted here
// at any height.
void WorldCameraHelper::OnDelayCameraViewChanged() {
  LUA_METHOD(OnDelayCameraViewChanged);
  SceneCameraHelper::OnDelayCameraViewChanged();
  AdjustPreviewPort();
}

void WorldCameraHelper::CalCameraViewArea() {
  LUA_METHOD(CalCameraViewArea);
  SceneCameraHelper::CalCameraViewArea();
  // Puts the far plane a little behind the farthest ground in view, so that its edge isn't cut
  // off.
  constexpr float spare = 5;
  if (cameraController_)
    cameraController_->UpdateCameraFarPlane(CurViewPort.FarPlaneDistance + spare);
}

// Moves an area when the view has used up its margin, or has become much smaller.
bool WorldCameraHelper::IsOverViewPort(ViewPort& outer, float scale, float fireScale,
                                       Vec2 minSize) const {
  LUA_METHOD(IsOverViewPort, outer, scale, fireScale, minSize);
  const ViewPort& inner = CurViewPort;
  // An area 200 wide around a view 100 wide leaves 50 on each side. With a fireScale of 0.6 it
  // moves once the centres are more than 30 apart.
  Vec2 margin = (outer.Size - inner.Size) * (0.5f * fireScale);
  bool moved = margin.x <= 0 || margin.y <= 0 ||
               std::abs(inner.Center.x - outer.Center.x) > margin.x ||
               std::abs(inner.Center.y - outer.Center.y) > margin.y;
  // Also the measure for zooming: if 100 is wanted and zoomOutScale_ is 2, an area of 200 or more
  // shrinks. A factor of 1 or less would renew the area on every call.
  Vec2 wanted = Larger(minSize, inner.Size * scale);
  bool zoomed =
      outer.Size.x >= zoomOutScale_ * wanted.x || outer.Size.y >= zoomOutScale_ * wanted.y;
  if (!moved && !zoomed) return false;
  // The area changes only together with a result of true, so the caller can tell others exactly
  // when there is something new.
  outer.Center = inner.Center;
  outer.Size = wanted;
  return true;
}

void WorldCameraHelper::AdjustPreviewPort() {
  LUA_METHOD(AdjustPreviewPort);
  Ref<engine::Camera> camera = camera_;
  // A quick move has its own area in CameraDiveTargetPreviewPort, and the areas here are adjusted
  // when it ends.
  if (IsIgnoreCheckUpdate || IsCameraQuickMove || !camera) return;
  // Keeps the shape of the screen: a width of 160 at a ratio of 1.6 gives a height of 100.
  MinPreviewSize = {MinPreviewWidth, MinPreviewWidth / camera->ratio()};
  if (IsOverViewPort(PreviewPort, ViewScale, PreviewFireScale, MinPreviewSize)) {
    EventManager::Instance()->PostMessage(EEventType::CameraPreviewChange);
  }
  if (IsOverViewPort(DefShadowPort, DefShadowScale, PreviewFireScale, MinPreviewSize)) {
    EventManager::Instance()->PostMessage(EEventType::DefShadowViewPortChange);
  }
  bool moved = IsOverViewPort(LodPort, LodScale, AOIFireScale, MinAoiSize);
  // Called on its own line and not within the condition below, because it stores the new layer. A
  // short-circuit after a move would leave the old one.
  bool otherLayer = IsOverServerLayer(CameraPositon().y);
  // Layers lie between neighbouring heights, so the last has the number of heights minus 2: for 0,
  // 50 and 100 it is 1. With fewer than two heights the result is negative and matches no layer.
  beyondServerMaxLayer_ = lastServerLayer_ == std::ssize(serverLayers_) - 2;
  if (beyondServerMaxLayer_) {
    // In the last layer the server gets the bare view. That leaves no margin, so while the view
    // keeps its size each further adjustment asks again.
    LodPort.Center = CurViewPort.Center;
    LodPort.Size = CurViewPort.Size;
  }
  // Comes after LodPort has its final size, because the request takes its numbers from there.
  if (moved || otherLayer) RequestUpdateView();
}

void WorldCameraHelper::MoveBigWorldCamera(Vec3 worldPos, bool isInstance,
                                           bool isUseDefaultHeight) {
  LUA_METHOD(MoveBigWorldCamera, worldPos, isInstance, isUseDefaultHeight);
  SceneCameraHelper::MoveBigWorldCamera(worldPos, isInstance, isUseDefaultHeight);
  // Both areas are laid around the new place without an event. LodPort stays behind, so the next
  // adjustment can notice the move and ask the server.
  PreviewPort.Center = DefShadowPort.Center = CurViewPort.Center;
  PreviewPort.Size = CurViewPort.Size * ViewScale;
  DefShadowPort.Size = CurViewPort.Size * DefShadowScale;
}

// Requests to the server

int WorldCameraHelper::GetServerLayerByHeight(float height) const {
  LUA_METHOD(GetServerLayerByHeight, height);
  // Written as i + 1 because size() - 1 would wrap around for an empty list.
  for (size_t i = 0; i + 1 < serverLayers_.size(); ++i) {
    // The lower height belongs to the layer and the upper one doesn't: with 0, 50 and 100, a
    // height of 50 is in layer 1.
    if (serverLayers_[i] <= height && height < serverLayers_[i + 1]) return static_cast<int>(i);
  }
  // Heights below the first or from the last one on count as layer 0.
  return 0;
}

bool WorldCameraHelper::IsOverServerLayer(float height) {
  LUA_METHOD(IsOverServerLayer, height);
  int layer = GetServerLayerByHeight(height);
  // Stores the layer while comparing, so a second call at the same height reports no change.
  return std::exchange(lastServerLayer_, layer) != layer;
}

bool WorldCameraHelper::IsBeyoundServerMaxLayer() const {
  LUA_METHOD(IsBeyoundServerMaxLayer);
  return beyondServerMaxLayer_;
}

UpdateViewData WorldCameraHelper::ConvertToAoiMsg(const ViewPort& viewPort, float Height) const {
  LUA_METHOD(ConvertToAoiMsg, viewPort, Height);
  return {viewPort.Center, viewPort.Size, Height};
}

void WorldCameraHelper::RequestUpdateView() {
  LUA_METHOD(RequestUpdateView);
  // Replaces a request that is still waiting, so just the newest one is sent.
  request_ = ConvertToAoiMsg(LodPort, CameraPositon().y);
}

void WorldCameraHelper::CheckUpdateAOIViewData(float deltaTime) {
  LUA_METHOD(CheckUpdateAOIViewData, deltaTime);
  sinceRequest_ += deltaTime;
  // The time also runs while nothing waits, so a request after a quiet spell goes out at once.
  if (sinceRequest_ < requestInterval_ || request_.IsChecked || IsCameraQuickMove) return;
  // Set back before the finger is looked at: a request held up by a moving finger waits for
  // another whole interval.
  sinceRequest_ = 0;
  if (UInput::Instance()->isMoving()) return;
  // Marked before the rules are told; otherwise a request filed during their answer would be
  // marked as sent too.
  request_.IsChecked = true;
  SendUpdateAoiUpdateView(request_.Center, request_.Size, request_.Height, beyondServerMaxLayer_,
                          false);
}

void WorldCameraHelper::SendUpdateAoiUpdateView(Vec2 center, Vec2 size, float height,
                                                bool isByMaxLayer, bool isPreivew) {
  LUA_METHOD(SendUpdateAoiUpdateView, center, size, height, isByMaxLayer, isPreivew);
  TellRules(LuaEventKey::UpdateMapInfo, {center, size, height, isByMaxLayer, isPreivew});
}

void WorldCameraHelper::PreivewAoiView(Vec2 center) {
  LUA_METHOD(PreivewAoiView, center);
  // Asks for the smallest area at the default height and leaves LodPort and the waiting request
  // alone.
  SendUpdateAoiUpdateView(center, MinAoiSize, DefaultCamHeight, false, true);
}

// Quick moves: the areas wait where the camera will be.

void WorldCameraHelper::OnDiveLod(const Ref<IMessage>& message) {
  LUA_METHOD(OnDiveLod, message);
  if (!IsCurrentMode()) return;  // another mode's camera dives
  auto dive = refCast<LodDiveMsg>(message);
  // The exchange yields the former state, so this is true just for the step from a quick move to
  // its end.
  bool ended = std::exchange(IsCameraQuickMove, dive->IsDive) && !dive->IsDive;
  if (dive->IsDive) {
    ViewPort target = CalViewPort(dive->TargetPos);
    CameraDiveTargetPreviewPort.Center = target.Center;
    CameraDiveTargetPreviewPort.Size = target.Size * ViewScale;
    float height = dive->TargetPos.y;
    bool topmost = GetServerLayerByHeight(height) == std::ssize(serverLayers_) - 2;
    // The same sizes as in AdjustPreviewPort: the bare view in the last layer, otherwise the
    // scaled one with its minimum.
    Vec2 size = topmost ? target.Size : Larger(MinAoiSize, target.Size * LodScale);
    // Sent at once without waiting for the interval, so that the land can arrive while the camera
    // is on its way.
    SendUpdateAoiUpdateView(target.Center, size, height, topmost, false);
    return EventManager::Instance()->PostMessage(EEventType::CameraPreviewChange);
  }
  CameraDiveTargetPreviewPort = PreviewPort;
  if (ended) {
    // After a stop the camera may be elsewhere, and an empty size makes the next adjustment ask
    // for that place.
    if (dive->IsStop) LodPort.Size = {};  // the server was asked for the end of the way
    return LookAgain();
  }
  // No dive was on, so it is enough to fit the areas to the present view.
  CalCameraViewArea();
  AdjustPreviewPort();
}

void WorldCameraHelper::OnCamLongMoving(const Ref<IMessage>& message) {
  LUA_METHOD(OnCamLongMoving, message);
  if (!IsCurrentMode()) return;
  bool moving = refCast<LongMovMsg>(message)->IsMoving;
  bool ended = std::exchange(IsCameraQuickMove, moving) && !moving;
  if (ended) return LookAgain();
  if (!moving || !cameraController_) return;
  // The area covers all of the way, since the camera is slow enough for that to be looked at.
  ViewPort goal = CalViewPort(cameraController_->_trackPos);
  // From 0 to 100 the middle is 50. If the goal's scaled area is 40 wide, the whole is 140 wide
  // and reaches from -20 to 120, which covers both ends.
  Vec2 way = goal.Center - CurViewPort.Center;
  CameraDiveTargetPreviewPort.Center = goal.Center - way / 2;
  CameraDiveTargetPreviewPort.Size = goal.Size * ViewScale + Vec2{std::abs(way.x), std::abs(way.y)};
  EventManager::Instance()->PostMessage(EEventType::CameraPreviewChange);
}

Vec3 WorldCameraHelper::PreviewOrigin() {
  LUA_METHOD(PreviewOrigin);
  // Works the view out anew, so that the centre fits the camera's present place.
  CalCameraViewArea();
  Vec2 center = CurViewPort.ViewPortCenter;
  return {center.x, CameraPositon().y, center.y};
}

REGISTER_CAMERA_MODE(BIGWORLD, WorldCameraHelper);

}  // namespace client
