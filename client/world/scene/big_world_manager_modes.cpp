/*
 * Switches between the camera modes of the world and prepares the preview of another place.
 * Entering a mode loads its camera; leaving it goes back to the world's camera and deletes the
 * mode's, after which the input manager is told to follow. A preview sets flags on the camera
 * helper, the LOD manager and the shadows, which hold until CancelPreviewWorldMap takes them back.
 * ChagnePreviewWorldMap moves the view in between.
 */
#include "client/render/shadows/shadow_mananger.h"
#include "client/scene/camera_manager.h"
#include "client/scene/lod/lod_manager.h"
#include "client/ui/panels/over_mask_ui_camera.h"
#include "client/ui/panels/ui_helper.h"
#include "client/world/map/blocks/map_manager.h"
#include "client/world/map/pages/kbig_world_land_bake_render_feature.h"
#include "client/world/scene/big_world_input_manager.h"
#include "client/world/scene/big_world_manager.h"
#include "client/world/scene/endless_camera_helper.h"
#include "client/world/scene/side/card_camera_helper.h"
#include "client/world/scene/world_camera_helper.h"

namespace client {

using engine::Vec3;
using LandBake = Vorn::Rendering::KBigWorldLandBakeRenderFeature;

namespace {

// One bit for each layer, 8, 9, 10 and 20. The picture and its shadows must use the same mask, or
// things would lack their shadow or cast one without being seen.
constexpr int previewLayers = 1 << 8 | 1 << 9 | 1 << 10 | 1 << 20;

auto Cameras() { return CameraManager::Instance(); }

// The world's camera is loaded before the mode's is deleted, so the camera in use is never the one
// that goes.
void ChangeMode(CamEnum mode, bool enter) {
  Cameras()->LoadCamera(enter ? mode : CamEnum::BIGWORLD);
  if (!enter) Cameras()->DeleteCamera(mode);
}

// The user interface's camera draws over the scene's, or by itself.
void DrawUserInterface(bool byItself) {
  // Works on the current camera, so a mode must have been loaded before. The scene's camera may be
  // missing or have no OverMaskUICamera; the user interface's own camera is switched all the same.
  Ref<engine::Camera> camera = Cameras()->GetCurCamera();
  auto stacked = camera ? camera->object()->get<OverMaskUICamera>() : none;
  if (stacked) stacked->setEnabled(!byItself);
  UIHelper::ChangeCameraRenderType(Cameras()->GetUICamera(), !byItself);
}

// Enters a camera mode, or leaves it. It may be entered again, with the user interface
// drawn otherwise.
void ChangeMode(CamEnum mode, bool enter, bool bRenderUI) {
  // The mode's name alone doesn't suffice: its camera must exist too, or it is loaded again.
  bool isThere = Cameras()->GetCurCameraEnum() == mode && Cameras()->GetCurCamera();
  // Entering twice, first with bRenderUI false and then with true, loads the camera once; the
  // second call goes straight to DrawUserInterface. Leaving is carried out in any case.
  if (!enter || !isThere) ChangeMode(mode, enter);
  if (enter) DrawUserInterface(bRenderUI);
}

// Must follow the change of mode, since the input manager is to take up the controller of the new
// camera.
void TellInput() { BigWorldInputManager::Instance()->UpdateCameraController(); }

}  // namespace

void BigWorldManager::ChangeEditorModel(bool enter, bool bRenderUI) {
  LUA_METHOD(ChangeEditorModel, enter, bRenderUI);
  ChangeMode(CamEnum::EDITORCITYBUILDING, enter, bRenderUI);
  // The land bake rests as long as the editor is open and comes back on leaving.
  LandBake::Enable(!enter);
  TellInput();
}

void BigWorldManager::ChangeEndlessModel(bool enter, bool bRenderUI) {
  LUA_METHOD(ChangeEndlessModel, enter, bRenderUI);
  ChangeMode(CamEnum::ENDLESSLAND, enter, bRenderUI);
  TellInput();
}

void BigWorldManager::ChangePVEModel(bool enter) {
  LUA_METHOD(ChangePVEModel, enter);
  // The form with two arguments doesn't look whether the mode is already there, so each entry asks
  // for the camera to be loaded.
  ChangeMode(CamEnum::PVEBATTLE, enter);
  // The city's editor may have left the user interface otherwise.
  if (enter) DrawUserInterface(false);
  TellInput();
}
void BigWorldManager::ChangeGuideCamera(bool enter) {
  LUA_METHOD(ChangeGuideCamera, enter);
  ChangeMode(CamEnum::GUIDEWORLD, enter);
  TellInput();
}
void BigWorldManager::ChangeCardCamera(bool enter) {
  LUA_METHOD(ChangeCardCamera, enter);
  ChangeMode(CamEnum::Card, enter);
  TellInput();
}
void BigWorldManager::SetCardCamParam(Vec3 centerPos, Vec3 tarPos, float minHeight, float maxHeight,
                                      float scaleSpeed) {
  LUA_METHOD(SetCardCamParam, centerPos, tarPos, minHeight, maxHeight, scaleSpeed);
  // The parameters reach only a card camera that is current, so ChangeCardCamera(true) has to come
  // first. With another controller they are dropped, not kept for later.
  auto cards = refCast<CardCameraController>(Cameras()->GetCurCameraController());
  if (cards) cards->SetCardCamParam(centerPos, tarPos, minHeight, maxHeight, scaleSpeed);
}

void BigWorldManager::SetCameraActive(bool visible, bool multiUITouchEnabled) {
  LUA_METHOD(SetCameraActive, visible, multiUITouchEnabled);
  ShadowMananger::Instance()->SetShadowCameraVisible(visible);
  UIHelper::SetMultiTouchEnabled(multiUITouchEnabled);
  Cameras()->SetCameraVisible(visible);  // switched last, since the rules may answer it
}
void BigWorldManager::SetGuideShadowCameraVisible(bool enable) {
  LUA_METHOD(SetGuideShadowCameraVisible, enable);
  // The sense is turned round: while the guide's shadow camera is off, the LOD manager ignores
  // update messages.
  LodManager::Instance()->IsIgnoreUpdateMessage = !enable;
  ShadowMananger::Instance()->SetShadowCameraVisible(enable);
}
void BigWorldManager::SetGuideRenderPass(bool guide) { LUA_METHOD(SetGuideRenderPass, guide); }

// Preview of another place

Ref<engine::RenderTexture> BigWorldManager::PreviewWorldMap(Vec3 fodcusPos,
                                                            engine::Vec2i resolution) {
  LUA_METHOD(PreviewWorldMap, fodcusPos, resolution);
  Ref<ShadowMananger> shadows = ShadowMananger::Instance();
  // The shadows are set up before the picture is taken, as Preview draws with them.
  shadows->SetShadowCameraVisible(true);
  shadows->SetCullingMask(previewLayers);
  shadows->UseBigWorldPreviewShadow(true);
  Ref<WorldCameraHelper> world = Cameras()->GetWorldCamHelper();
  // The world's helper comes first and the endless land's stands in for it. Both are used as a
  // PreviewCameraHelper, but the map below needs the world's own.
  Ref<PreviewCameraHelper> helper = world;
  if (!helper) helper = Cameras()->GetEndlessCamHelper();
  Ref<engine::RenderTexture> picture;
  if (helper) {
    // Both flags stay set after the return, so that the previewed view isn't updated away.
    // CancelPreviewWorldMap clears them.
    helper->IsIgnoreCheckUpdate = true;
    LodManager::Instance()->IsIgnoreUpdateMessage = true;
    picture = helper->Preview(fodcusPos, resolution, previewLayers);
  }
  // Asked after Preview, when the view port is that of the previewed place. The endless land has
  // no world helper and so loads no map blocks.
  if (world && picture) MapManager::Instance()->LoadPreviewMap(world->GetCurViewPort());
  if (auto controller = Cameras()->GetCurCameraController()) controller->StopCamera();
  // Null if neither helper was there. The shadows are in preview mode even then, so the caller has
  // to cancel all the same.
  return picture;
}

void BigWorldManager::ChagnePreviewWorldMap(Vec3 fodcusPos) {
  LUA_METHOD(ChagnePreviewWorldMap, fodcusPos);
  Ref<WorldCameraHelper> world = Cameras()->GetWorldCamHelper();
  if (!world) return;
  world->MoveBigWorldCamera(fodcusPos, true, false);
  // The map follows the camera: the view port is read after the move. A map that isn't alive isn't
  // made just for a preview.
  if (auto map = MapManager::InstanceIfAlive()) map->LoadPreviewMap(world->GetCurViewPort());
}

void BigWorldManager::CancelPreviewWorldMap() {
  LUA_METHOD(CancelPreviewWorldMap);
  Ref<ShadowMananger> shadows = ShadowMananger::Instance();
  shadows->UseBigWorldPreviewShadow(false);
  // The preview may be of a mode that was left.
  for (CamEnum mode : {CamEnum::BIGWORLD, CamEnum::ENDLESSLAND}) {
    // Looks the helpers up by mode and not through the current camera, which may belong to another
    // mode by now.
    auto helper = refCast<PreviewCameraHelper>(Cameras()->GetSceneCameraInfo(mode));
    if (!helper) continue;
    helper->IsIgnoreCheckUpdate = false;
    helper->CancelPreview();
  }
  if (auto map = MapManager::InstanceIfAlive()) map->CancelPreviewMap();
  // The LOD manager listens again only after the camera and the map have left the preview, so it
  // doesn't act on the previewed place.
  LodManager::Instance()->IsIgnoreUpdateMessage = false;
  shadows->SetCullingDefautMask();
}

}  // namespace client
