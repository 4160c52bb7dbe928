/*
 * Keeps a helper for each camera mode that was loaded, with at most one of them current, and
 * answers most questions about the camera by asking that one. LoadCamera makes or reuses a helper
 * and switches to it, DeleteCamera ends one, and Step brings the current camera and its listeners
 * up to date. Apart from the modes, it lists the base cameras that carry the user interface's
 * camera, and decides from which camera sound is heard. mode_ and helper_ change together, and
 * many methods rely on that.
 */
#include "client/scene/camera_manager.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "client/core/game_utility/game_utility.h"
#include "client/core/held_news.h"
#include "client/core/lua_event_manager.h"
#include "client/core/manager_bodies.h"
#include "client/presentation/sound/audio_listener_manager.h"
#include "client/render/quality/render_pipe_line_manager.h"
#include "client/scene/lod/lod_manager.h"
#include "client/scene/lod/map_lod.h"
#include "client/shell/game.h"
#include "client/shell/game_settings.h"
#include "client/ui/panels/ui_helper.h"
#include "client/world/map/data/map_config_manager.h"
#include "client/world/scene/big_world_input_manager.h"
#include "client/world/scene/endless_camera_helper.h"
#include "client/world/scene/world_camera_helper.h"
#include "engine/base/log.h"
#include "engine/base/turn.h"
#include "engine/math/random.h"
#include "engine/scene/scene_object.h"

namespace client {

using engine::Camera;
using engine::CameraSettings;
using engine::Rect;
using engine::RenderTexture;
using engine::Vec2;
using engine::Vec3;

// Camera modes and their helpers.

// How each mode's helper is made. Filled while the program starts.
std::map<CamEnum, CameraManager::MakeHelper>& CameraManager::Makers() {
  // Made at the first call, so that modes can be added before this file's own globals are set up,
  // and never deleted, so that it can still be used while the program ends.
  static auto* all = new std::map<CamEnum, MakeHelper>;
  return *all;
}

void CameraManager::LoadCamera(CamEnum mode) {
  LUA_METHOD(LoadCamera, mode);
  // The manager outlives all scenes.
  if (index() < 0) Game::Instance()->RegisterModuleAndRun(Ref(this));
  Ref<SceneCameraController> controller = GetCurCameraController();
  if (controller && mode != mode_) {
    controller->StopMoveCamera();  // whoever waits for the end of a move hears it
    controller->IsTick = false;    // the camera rests until its mode comes back
    // An end that comes while another one is told reaches the helper only in the next mode.
    if (helper_) helper_->IsCameraQuickMove = false;
  }
  // Read only after the move was stopped, since whoever heard of that may have changed the mode.
  // The reference also keeps the helper alive if it is deleted below.
  Ref<SceneCameraHelper> former = helper_;
  // Has to be asked before Exit, which may change the answer. It is true only if the current mode
  // is loaded again while its camera shows.
  bool staysVisible = mode == mode_ && former && former->CameraVisible();
  if (former) former->Exit();
  // A helper without a camera is dropped here, so that the search below fails and a new one is
  // made. For the current mode this also clears mode_ and helper_, which are set again further
  // down.
  if (!CameraOf(mode)) DeleteCamera(mode);  // the camera's scene has gone since, or comes only now
  Ref<SceneCameraHelper> helper = GetSceneCameraInfo(mode);
  if (!helper) {
    auto make = Makers().find(mode);
    if (make == Makers().end()) {
      throw engine::Error("There is no camera mode " + engine::enumName(mode));
    }
    helper = make->second();
    helper->LoadCamera();
    // Kept only once its camera has loaded: if LoadCamera throws, no half-made helper is left to
    // be found later.
    helpers_[mode] = helper;
  }
  // Both are set before Enter, so that whatever Enter sets off already finds the new mode.
  mode_ = mode;
  helper_ = helper;
  // The ground's kept picture shows what the former mode saw.
  GameSettings::OnWorldCameraMove();
  // The qualified name calls the base class's version directly and passes over any override in the
  // mode's own helper.
  if (staysVisible) helper->SceneCameraHelper::SetCameraVisible(true);
  helper->Enter();
}

void CameraManager::DeleteCamera(CamEnum mode) {
  LUA_METHOD(DeleteCamera, mode);
  auto found = helpers_.find(mode);
  if (found == helpers_.end()) return;
  // Keeps the helper alive past the erase. It is taken out of the map and of the current mode
  // before it ends, so calls made during its end no longer find it.
  Ref<SceneCameraHelper> helper = found->second;
  helpers_.erase(found);
  if (helper_ == helper) helper_ = none;
  if (mode_ == mode) mode_ = CamEnum::NONE;
  helper->Destory();
}

void CameraManager::EnterEditorModel() {
  LUA_METHOD(EnterEditorModel);
  LoadCamera(CamEnum::EDITORCITYBUILDING);
}

void CameraManager::ExitEditorToBigWorld() {
  LUA_METHOD(ExitEditorToBigWorld);
  // The new mode is loaded first, so that the editor's helper gets its Exit and is no longer
  // current when it is deleted. The other way round, the mode would be NONE in between.
  LoadCamera(CamEnum::BIGWORLD);
  DeleteCamera(CamEnum::EDITORCITYBUILDING);
}

CamEnum CameraManager::GetCurCameraEnum() const {
  LUA_METHOD(GetCurCameraEnum);
  return mode_;
}

Ref<SceneCameraHelper> CameraManager::GetSceneCameraInfo(CamEnum mode) const {
  LUA_METHOD(GetSceneCameraInfo, mode);
  auto found = helpers_.find(mode);
  return found == helpers_.end() ? none : found->second;
}

std::vector<Ref<SceneCameraController>> CameraManager::AllControllers() {
  LUA_STATIC(CameraManager, AllControllers);
  std::vector<Ref<SceneCameraController>> all;
  // Doesn't make a manager just to ask it: without one, the list is empty. Helpers that have no
  // controller are left out.
  Ref<CameraManager> cameras = InstanceIfAlive();
  if (!cameras) return all;
  for (const auto& [mode, helper] : cameras->helpers_) {
    if (auto controller = helper->GameCameraController()) all.push_back(controller);
  }
  return all;
}

Ref<WorldCameraHelper> CameraManager::GetWorldCamHelper() const {
  LUA_METHOD(GetWorldCamHelper);
  // Gives none in every other mode, even if the world's helper is still kept; GetSceneCameraInfo
  // finds it there, too.
  return mode_ == CamEnum::BIGWORLD ? refCast<WorldCameraHelper>(helper_) : none;
}

Ref<EndlessCameraHelper> CameraManager::GetEndlessCamHelper() const {
  LUA_METHOD(GetEndlessCamHelper);
  return mode_ == CamEnum::ENDLESSLAND ? refCast<EndlessCameraHelper>(helper_) : none;
}

Ref<Camera> CameraManager::CameraOf(CamEnum mode) const {
  LUA_METHOD(CameraOf, mode);
  Ref<SceneCameraHelper> helper = GetSceneCameraInfo(mode);
  return helper ? helper->GameCamera() : none;
}
Ref<Camera> CameraManager::GetBigWorldCamera() const {
  LUA_METHOD(GetBigWorldCamera);
  return CameraOf(CamEnum::BIGWORLD);
}
Ref<Camera> CameraManager::GetEditorCityCamera() const {
  LUA_METHOD(GetEditorCityCamera);
  return CameraOf(CamEnum::EDITORCITYBUILDING);
}
Ref<Camera> CameraManager::GetEndlessCamera() const {
  LUA_METHOD(GetEndlessCamera);
  return CameraOf(CamEnum::ENDLESSLAND);
}

bool CameraManager::GetCameraShootValid() const {
  LUA_METHOD(GetCameraShootValid);
  // Asks the helper of this mode whether or not it is the current one.
  Ref<SceneCameraHelper> helper = GetSceneCameraInfo(CamEnum::Shoot);
  return helper && helper->GameCamera() && helper->GameCameraData();
}

// What belongs to the current mode.

Ref<Camera> CameraManager::GetCurCamera() const {
  LUA_METHOD(GetCurCamera);
  return helper_ ? helper_->GameCamera() : none;
}
Ref<SceneCameraController> CameraManager::GetCurCameraController() const {
  LUA_METHOD(GetCurCameraController);
  return helper_ ? helper_->GameCameraController() : none;
}
Ref<engine::Light> CameraManager::GetCurSceneMainLight() const {
  LUA_METHOD(GetCurSceneMainLight);
  return helper_ ? helper_->GetMainDirectLight() : none;
}
std::optional<CameraData> CameraManager::GetCurCamData() const {
  LUA_METHOD(GetCurCamData);
  return helper_ ? helper_->GameCameraData() : std::nullopt;
}
bool CameraManager::IsMainCameraVisible() const {
  LUA_METHOD(IsMainCameraVisible);
  return helper_ && helper_->isValid() && helper_->CameraVisible();
}
void CameraManager::SetCameraVisible(bool visible) {
  LUA_METHOD(SetCameraVisible, visible);
  // The local reference keeps the helper alive until the call ends, even if helper_ is replaced
  // meanwhile.
  if (Ref<SceneCameraHelper> helper = helper_) helper->SetCameraVisible(visible);
}
float CameraManager::GetCurCameraFov() const {
  LUA_METHOD(GetCurCameraFov);
  Ref<Camera> camera = GetCurCamera();
  // 0 stands for no camera, so callers that divide by the result or take its tangent must expect
  // it.
  return camera ? camera->fieldOfView : 0;
}
float CameraManager::GetCurCameraHeight() const {
  LUA_METHOD(GetCurCameraHeight);
  Ref<Camera> camera = GetCurCamera();
  return camera ? camera->transform()->localPosition().y : 0;
}
void CameraManager::MoveBigWorldCamera(Vec3 worldPos, bool isInstance) {
  LUA_METHOD(MoveBigWorldCamera, worldPos, isInstance);
  // Helper and controller are fetched once, so that all the steps reach the same camera even if
  // one of them leads to a change of mode.
  Ref<SceneCameraHelper> helper = helper_;
  if (!helper) return;
  Ref<SceneCameraController> controller = helper->GameCameraController();
  if (controller) controller->TakeOver(none);
  helper->MoveBigWorldCamera(worldPos, isInstance, true);
  if (!controller) return;
  controller->StayHere();
  controller->Tell();
}
bool CameraManager::IsBeyoundServerMaxLayer() const {
  LUA_METHOD(IsBeyoundServerMaxLayer);
  Ref<WorldCameraHelper> world = GetWorldCamHelper();
  return world && world->IsBeyoundServerMaxLayer();
}
bool CameraManager::IsCurControllerTicking() const {
  LUA_METHOD(IsCurControllerTicking);
  return helper_ && helper_->IsCameraControllerTicking();
}
void CameraManager::RequestUpdateView() {
  LUA_METHOD(RequestUpdateView);
  if (helper_) helper_->RequestUpdateView();
}
void CameraManager::RequestRandomUpdateView(int count) {
  LUA_METHOD(RequestRandomUpdateView, count);
  auto random = [](int from) {
    auto x = static_cast<float>(engine::Random::range(from, 480));
    return Vec2{x, static_cast<float>(engine::Random::range(from, 480))};
  };
  // Only the lower limit differs: coordinates of the center start at 1, and no side is shorter
  // than 20.
  Vec2 center = random(1), size = random(20);
  TellRules(LuaEventKey::UpdateMapInfo, {center, size, 100, IsBeyoundServerMaxLayer()});
}

// The ground that the current camera sees.

ViewPort CameraManager::GetCurViewPort() const {
  LUA_METHOD(GetCurViewPort);
  return helper_ ? helper_->CurViewPort : ViewPort();
}
ViewPort CameraManager::GetDefShadowViewPort() const {
  LUA_METHOD(GetDefShadowViewPort);
  return helper_ ? helper_->DefShadowPort : ViewPort();
}
ViewPort CameraManager::GetPreviewPort() const {
  LUA_METHOD(GetPreviewPort);
  Ref<SceneCameraHelper> world = GetSceneCameraInfo(CamEnum::BIGWORLD);
  if (!world) return {};
  // Asks the world's helper even while another mode is current. During a quick move it gives the
  // ground at the target, not the ground passed on the way.
  return world->IsCameraQuickMove ? world->CameraDiveTargetPreviewPort : world->PreviewPort;
}
ViewPort CameraManager::GetLodPort() const {
  LUA_METHOD(GetLodPort);
  return helper_ ? helper_->LodPort : ViewPort();
}
Vec2 CameraManager::GetCurViewPortCenter() const {
  LUA_METHOD(GetCurViewPortCenter);
  return GetCurViewPort().Center;
}
Vec2 CameraManager::GetCurCameraCenter() const {
  LUA_METHOD(GetCurCameraCenter);
  // Another field of the same port than GetCurViewPortCenter reads, so the two can't be swapped.
  return GetCurViewPort().ViewPortCenter;
}

bool CameraManager::IsInViewRect(Vec3 pos) const {
  LUA_METHOD(IsInViewRect, pos);
  return helper_ && helper_->IsInCurViewPort(pos);
}
bool CameraManager::IsInViewRect(Vec2 pos) const {
  LUA_METHOD_N(2, IsInViewRect, pos);
  return helper_ && helper_->IsInCurViewPort(pos);
}
bool CameraManager::IsInPreviewRect(Vec3 pos) const {
  LUA_METHOD(IsInPreviewRect, pos);
  // helper_ needs no test of its own, since it is set whenever the mode is BIGWORLD: LoadCamera
  // sets both, and DeleteCamera clears both.
  return mode_ == CamEnum::BIGWORLD && helper_->IsInPreviewPort(pos);
}
bool CameraManager::IsInPreviewRect(const Rect& rect) const {
  LUA_METHOD_N(2, IsInPreviewRect, rect);
  return mode_ == CamEnum::BIGWORLD && helper_->IsInPreviewPort(rect);
}
bool CameraManager::IsRectInViewRect(const Rect& rect) const {
  LUA_METHOD(IsRectInViewRect, rect);
  // Without a current mode this says yes, whereas both forms of IsInViewRect say no.
  return !helper_ || helper_->IsInCurViewPort(rect);
}
bool CameraManager::IsOverLapAOIView(float x, float y, float w, float h) const {
  LUA_METHOD(IsOverLapAOIView, x, y, w, h);
  // x and y are the middle of the area, while the rectangle starts at its corner: x = 10 with w =
  // 4 gives a start at 8.
  return mode_ == CamEnum::BIGWORLD && GetLodPort().IsOverlaps({x - w / 2, y - h / 2, w, h});
}

Vec2 CameraManager::CalMaxCameraViewAreaSize() const {
  LUA_METHOD(CalMaxCameraViewAreaSize);
  Ref<Camera> camera = GetCurCamera();
  if (!camera) return {};
  Ref<MapConfigManager> map = MapConfigManager::Instance();
  Ref<MapLod> bands = map->GetMapLod();
  // The upper limit of the last band serves as the greatest height. Without bands it is 0, and so
  // are both sides of the result.
  float height = bands && !bands->LodDatas.empty() ? bands->LodDatas.back().Max : 0;
  // The largest field of view that the map allows, not the present one of the camera.
  float fov = map->MaxCameraFov;
  float wide = GameUtility::ConvertHorizonFov(fov, camera->ratio());
  // The camera's angle away from straight down: a pitch of 60 degrees gives 30.
  float ro = 90 - camera->transform()->eulerAngles().x;
  // The width is that of the far edge, where the view is widest; the depth lies between the far
  // and the near ray. With height 100, ro 30, fov 30 and wide 90, the rays are at 45 and 15
  // degrees: the width is 100 / cos 45 * 2, about 283, and the depth 100 - 26.8, about 73. The far
  // ray must stay below 90 degrees, or it never meets the ground.
  return {std::tan(Radians(wide / 2)) * height / std::cos(Radians(ro + fov / 2)) * 2,
          height * std::tan(Radians(ro + fov / 2)) - height * std::tan(Radians(ro - fov / 2))};
}

// Shadows in the current mode.

void CameraManager::OpenMixShadowMode() {
  LUA_METHOD(OpenMixShadowMode);
  // Like the other shadow calls below, this does nothing while no mode is current.
  if (helper_) helper_->OpenMixShadowMode();
}
void CameraManager::OpenDynamicShadowMode() {
  LUA_METHOD(OpenDynamicShadowMode);
  if (helper_) helper_->OpenDynamicShadowMode();
}
void CameraManager::ChangeDynamicShadowPass(const Ref<engine::Renderer>& renderer) {
  LUA_METHOD(ChangeDynamicShadowPass, renderer);
  if (helper_) helper_->SwitchDynamicShadowPass(renderer);
}
void CameraManager::ChangeStaticShadowPass(const Ref<engine::Renderer>& renderer) {
  LUA_METHOD(ChangeStaticShadowPass, renderer);
  if (helper_) helper_->ChangeStaticShadowPass(renderer);
}
void CameraManager::RefreshShadowPass() {
  LUA_METHOD(RefreshShadowPass);
  if (helper_) helper_->RefreshShadowPass();
}

// The camera of the user interface.

void CameraManager::SetUICamera(const Ref<Camera>& camera) {
  LUA_METHOD(SetUICamera, camera);
  uiCamera_ = camera;
  // Kept beside the camera, since FallbackBaseCamera changes them later. Passing none clears both.
  uiCameraSettings_ = camera ? camera->object()->get<CameraSettings>() : none;
}
Ref<Camera> CameraManager::GetUICamera() const {
  LUA_METHOD(GetUICamera);
  return uiCamera_;
}

void CameraManager::SetBaseCamera(const Ref<Camera>& camera, const Ref<CameraSettings>& settings) {
  LUA_METHOD(SetBaseCamera, camera, settings);
  // Built anew even for a camera that is known already, so a repeated call picks up a user
  // interface camera that was set in the meantime.
  settings->stack.clear();
  if (uiCamera_) settings->stack.push_back(uiCamera_);
  RenderPipeLineManager::Instance()->Smooth(settings);
  std::erase_if(baseCameras_, [](const Weak<Camera>& known) { return !known; });
  auto isIt = [&](const Weak<Camera>& known) { return known == camera; };
  // A known camera keeps its place in the list and doesn't take the sound over again; what follows
  // is for newcomers only.
  if (std::ranges::any_of(baseCameras_, isIt)) return;
  AudioListenerManager::Instance()->SetFollowCamera(camera);
  baseCameras_.emplace_back(camera);
  UIHelper::ChangeCameraRenderType(uiCamera_, true);  // the camera may have drawn alone meanwhile
}

void CameraManager::RemoveBaseCamera(const Ref<Camera>& camera,
                                     const Ref<CameraSettings>& settings) {
  LUA_METHOD(RemoveBaseCamera, camera, settings);
  // The erase is part of the test: a camera that was never added, or is removed twice, changes
  // neither the sound nor its stack.
  if (!camera || !settings || std::erase(baseCameras_, camera) == 0) return;
  // May pass on none when no other base camera shows; FallbackBaseCamera then looks for another
  // camera to hear from.
  AudioListenerManager::Instance()->SetFollowCamera(ShownBaseCamera());
  settings->stack.clear();
  FallbackBaseCamera();
}

bool CameraManager::NonBaseCamera() const {
  LUA_METHOD(NonBaseCamera);
  // Cameras that were destroyed stay in the list until the next SetBaseCamera, so an empty list is
  // not the test.
  return std::ranges::none_of(baseCameras_, [](const Weak<Camera>& camera) { return !!camera; });
}

Ref<Camera> CameraManager::ShownBaseCamera() const {
  LUA_METHOD(ShownBaseCamera);
  // From the newest to the oldest, so the camera added last wins as long as its object is active.
  for (const Weak<Camera>& camera : std::views::reverse(baseCameras_)) {
    if (camera && camera->object()->activeInHierarchy()) return camera;
  }
  return none;
}

void CameraManager::FallbackBaseCamera() {
  LUA_METHOD(FallbackBaseCamera);
  // Nothing to do while a base camera shows, and nothing to fall back on without the user
  // interface's settings.
  if (ShownBaseCamera() || !uiCameraSettings_) return;
  Ref<Camera> heard = GetCurCamera();  // may show the scene without the user interface
  if (!heard || !heard->object()->activeInHierarchy()) heard = uiCamera_;
  AudioListenerManager::Instance()->SetFollowCamera(heard);
  // No base camera is left to carry the user interface's camera on its stack, so it has to draw as
  // a base itself.
  uiCameraSettings_->kind = CameraSettings::Kind::Base;
}

// The screen capture that panels share.

void CameraManager::CacheCameraCapture(const Ref<RenderTexture>& capture) {
  LUA_METHOD(CacheCameraCapture, capture);
  if (!helper_) return;
  // The earlier picture is given up only if it is another one; otherwise the picture that is about
  // to be kept would be released.
  if (helper_->cameraBlurRT != capture) engine::release(helper_->cameraBlurRT);
  helper_->cameraBlurRT = capture;
  // Whoever stores the capture counts as a user, too, and owes a ReleaseCameraCapture.
  helper_->BlurRefAdd();
}
Ref<RenderTexture> CameraManager::GetCurCameraCapture() {
  LUA_METHOD(GetCurCameraCapture);
  if (!helper_ || !helper_->cameraBlurRT) return none;
  // Counted only when there is a picture: a caller that got none has nothing to release.
  helper_->BlurRefAdd();
  return helper_->cameraBlurRT;
}
void CameraManager::ReleaseCameraCapture() {
  LUA_METHOD(ReleaseCameraCapture);
  Ref<SceneCameraHelper> keeper = helper_;
  if (!keeper || !keeper->HasBlurUsers()) {  // the panel was opened in another mode
    for (const auto& [mode, helper] : helpers_) {
      if (helper->HasBlurUsers()) keeper = helper;
    }
  }
  if (keeper) keeper->BlurRefDel();
}

// The cameras' frames.

// Moves the camera and tells what has changed. The bands of heights come first, so that
// what comes into view shows as it should. Whoever hears of something may send the
// camera elsewhere, which shows in the same picture, too.
void CameraManager::Step(float deltaTime) {
  LUA_METHOD(Step, deltaTime);
  Ref<SceneCameraController> sent = GetCurCameraController();
  auto fingers = BigWorldInputManager::InstanceIfAlive();
  if (fingers && sent && sent->IsSent()) fingers->MoveCamera(deltaTime);
  GameUtility::ResetScreenCenterToTerrainPos();  // cameras of all modes may have moved
  // Three turns at most, so listeners that send the camera on every time can't hold up the frame.
  for (int turns = 3; helper_ && turns > 0; --turns) {
    Ref<SceneCameraHelper> helper = helper_;
    Vec3 place = helper->CameraPositon();
    {
      engine::OwnTurn turn;
      if (auto controller = helper->GameCameraController()) controller->Tell(true);
      if (auto bands = LodManager::InstanceIfAlive()) bands->FollowCamera();
      HeldNews::TellNow();  // the rules may leave the world when they hear of a new height
      // Time passes only in the first turn: with a deltaTime of 0.02, the turns get 0.02, 0 and 0.
      helper->Tick(std::exchange(deltaTime, 0));
    }
    // Done once neither the mode nor the place has changed during a turn. After a change of mode,
    // the new helper gets a turn in the same frame.
    if (helper == helper_ && helper->CameraPositon() == place) break;
  }
  // Goes through resting modes as well, since they may still hold a capture from their own time.
  for (const auto& [mode, helper] : helpers_) helper->TickDestroyBlurRT();
}

void CameraManager::Destroy() {
  LUA_METHOD(Destroy);
  // The map is emptied before the first helper ends, so calls from within find no helper, and
  // changes to helpers_ can't disturb the loop. One that fails doesn't keep the others from
  // ending.
  for (auto& [mode, helper] : std::exchange(helpers_, {})) {
    engine::guarded("end of a camera mode", [&] { helper->Destory(); });
  }
  mode_ = CamEnum::NONE;
  helper_ = none;
  uiCamera_ = none;
  uiCameraSettings_ = none;
  baseCameras_.clear();
}

}  // namespace client

// Creates the base templates' members here, since their bodies come from manager_bodies.h and not
// from the class's own header.
template class client::ManagerBase<client::CameraManager>;
template class client::ModuleManager<client::CameraManager>;
