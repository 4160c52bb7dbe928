/*
 * Puts a blurred picture of the screen behind a panel. A request waits in request_ until the late
 * update, which drops the former picture, then takes the one shared by the current camera mode or
 * starts a routine that grabs a frame and blurs it a frame later. The caller hears through
 * screenFinishAction_ once the frame is grabbed, so before the blurred picture shows, and also
 * when no picture can be taken. With keeper_ set, picture_ is shared and goes back to that mode;
 * otherwise this component releases it.
 */
#include "client/ui/panels/uscreen_blur.h"

#include <cmath>

#include "client/core/engine_object_extensions.h"
#include "client/core/logger.h"
#include "client/core/lua_manager.h"
#include "client/core/threads/task.h"
#include "client/render/quality/game_quality.h"
#include "client/scene/camera_manager.h"
#include "client/shell/game_settings.h"
#include "client/ui/panels/safe_area.h"
#include "client/ui/panels/ui_prefab_manifest.h"
#include "engine/base/record.h"
#include "engine/graphics/camera_settings.h"
#include "engine/pipeline/command_buffer.h"
#include "engine/scene/scene.h"

namespace client::Vorn::UI {

using client::UI::StaticBindComponent::UIPrefabManifest;
using engine::Camera;
using engine::CameraSettings;
using engine::RenderTexture;
using engine::toInt;
using engine::Transform;
using engine::Vec2;

namespace {

// The present camera mode, which keeps the pictures that its panels share; none before the world.
Ref<SceneCameraHelper> CurrentMode() {
  Ref<CameraManager> cameras = CameraManager::Instance();
  return cameras->GetSceneCameraInfo(cameras->GetCurCameraEnum());
}

}  // namespace

UScreenBlur::UScreenBlur() {
  LUA_CONSTRUCTOR(UScreenBlur);
  join(engine::Pass::LateUpdate);
}

// Setting up the blur

void UScreenBlur::wake() {
  LUA_METHOD(wake);
  if (auto panel = object()->inParents<UIPrefabManifest>(true)) {
    panelRoot = panel->object();
    // The first blur to wake becomes the panel's own; a second one below the same panel doesn't
    // displace it.
    if (!panel->ScreenBlur()) panel->ScreenBlur(Ref(this));
  }
  InitParams();
}

void UScreenBlur::InitParams() {
  LUA_METHOD(InitParams);
  using Format = RenderTexture::Format;
  format_ = RenderTexture::supports(Format::SmallFloat) ? Format::SmallFloat : Format::Color32;
  BoxBlurMat = New<engine::Material>(engine::Shader::find("VornUI/BoxBlur"));
  blitMat_ = New<engine::Material>(engine::Shader::find("VornUI/UI-Flipped"));
}

void UScreenBlur::start() {
  LUA_METHOD(start);
  if (!BlurMat) Logger::LogError("UScreenBlur : {0} is null.", {""});
  if (!camera) {
    Ref<engine::SceneObject> tagged = engine::findByTag("UICamera");
    camera = tagged ? tagged->get<Camera>() : none;
  }
  // Without a camera the rest of the setup is left out, and later requests are answered at once
  // without a picture.
  hasNoCamera_ = !camera;
  if (hasNoCamera_) return Logger::LogError("uicamera no find");
  Ref<Transform> canvas = camera->transform()->parent();
  if (canvas && canvas->isRect()) {
    uiCanvas_ = canvas;
    const Vec2 screen = GameSettings::ScreenSize();
    // Canvas units for one screen pixel: a canvas 1280 wide on a screen of 2560 pixels gives 0.5.
    scale_factory_x = canvas->sizeDelta().x / screen.x;
    scale_factory_y = canvas->sizeDelta().y / screen.y;
  }
  if (Ref<Transform> place = transform(); place->isRect()) {
    // This must be decided before the anchors change below, since the check asks for stretched
    // anchors and would fail afterwards. That is why the answer is kept in isFull_.
    isFull_ = checkisFullRect(place->rect().width, place->rect().height);
  }
  if (isFull_) {
    // With both anchors at one point the size delta is the size itself, so ChangeRectPos can set
    // the canvas size directly.
    transform()->setAnchorMin({0.5f, 0.5f});
    transform()->setAnchorMax({0.5f, 0.5f});
    SafeArea::Changed().add({this, [this] { ChangeRectPos(none); }});
  }
  InitRect();
  image_ = object()->get<engine::RawImage>();
  // The image stays off until it has a picture.
  if (image_ && !image_->texture()) image_->setEnabled(false);
  std::string panel = panelRoot ? panelRoot->name() : "";
  Ref<LuaManager> rules = LuaManager::Instance();
  isCacheCapture_ = rules->CallLuaBoolFunc("UIManager.IsPanelNeedCacheCapture", {panel});
  isOpenSelf_ = rules->CallLuaBoolFunc("UIManager.IsPanelNeedOpenSelf", {panel});
}

// Works out the rectangle of the picture as the panel lies now: it may have come to its canvas
// since the last time.
void UScreenBlur::InitRect() {
  LUA_METHOD(InitRect);
  Ref<Transform> place = transform();
  if (!place->isRect()) return;
  if (isFull_) {
    rectWidth = GameSettings::GetScreenWidth();
    rectHeight = GameSettings::GetScreenHeight();
    return ChangeRectPos(none);
  }
  // Rounded down to whole numbers for the texture: a width of 300.7 gives 300.
  rectWidth = toInt(std::floor(place->rect().width));
  rectHeight = toInt(std::floor(place->rect().height));
  engine::Vec3 low = camera->worldToScreen(place->worldCorners()[0]);
  rectMinPosX = toInt(std::floor(low.x));
  rectMinPosY = toInt(std::floor(low.y));
}

bool UScreenBlur::checkisFullRect(float rectx, float recty) const {
  LUA_METHOD(checkisFullRect, rectx, recty);
  if (!panelRoot || !panelRoot->transform()->isRect()) return false;
  engine::Rect panel = panelRoot->transform()->rect();
  Ref<Transform> place = transform();
  // Small differences in size are allowed: beside a panel 1920 wide, a stretched rectangle of 1912
  // counts as full, one of 1900 doesn't.
  return place->anchorMin() == Vec2{0, 0} && place->anchorMax() == Vec2{1, 1} &&
         std::abs(panel.width - rectx) <= 10 && std::abs(panel.height - recty) <= 10;
}

// Lays the image over the whole screen, wherever cut-outs have moved the panel.
void UScreenBlur::ChangeRectPos(const Ref<IMessage>& message) {
  LUA_METHOD(ChangeRectPos, message);
  if (!uiCanvas_) return;
  Ref<Transform> place = transform();
  engine::Vec3 middle = uiCanvas_->position();
  place->setSizeDelta(uiCanvas_->rect().size());
  // Only x and y follow the canvas; z stays, so the image keeps its depth.
  place->setPosition({middle.x, middle.y, place->position().z});
}

void UScreenBlur::onDestroy() {
  LUA_METHOD(onDestroy);
  ReleaseCapture();
}

// Showing the blurred picture

void UScreenBlur::Show(const Ref<RenderTexture>& picture) {
  LUA_METHOD(Show, picture);
  // Kept even when there is no image, so that GiveBack can still find the picture and release it.
  picture_ = picture;
  if (!image_) return;
  image_->setTexture(picture);
  ShowCovered();
  image_->setEnabled(static_cast<bool>(picture));
}

// Shows the part of the picture that the panel covers. The picture is of the whole screen, since
// the panel may still grow or glide into view.
void UScreenBlur::ShowCovered() {
  LUA_METHOD(ShowCovered);
  if (!picture_ || !image_ || isFull_ || !camera || !transform()->isRect()) return;
  const auto corners = transform()->worldCorners();
  engine::Vec3 low = camera->worldToScreen(corners[0]), high = camera->worldToScreen(corners[2]);
  const Vec2 screen = GameSettings::ScreenSize();
  // The rectangle is in fractions of the screen. On a screen of 1000 by 500, corners at (250, 100)
  // and (750, 400) give the start (0.25, 0.2) and the size (0.5, 0.6).
  image_->setUvRect({engine::divide(low.x, screen.x), engine::divide(low.y, screen.y),
                     engine::divide(high.x - low.x, screen.x),
                     engine::divide(high.y - low.y, screen.y)});
}

bool UScreenBlur::TakeShared() {
  LUA_METHOD(TakeShared);
  Ref<RenderTexture> shared = CameraManager::Instance()->GetCurCameraCapture();
  if (!shared) return false;
  // Remembers which mode lent the picture, since another mode may be current by the time it goes
  // back.
  keeper_ = CurrentMode();
  Show(shared);
  return true;
}

// Shares the picture with other panels. When another panel was faster, its picture is used instead.
// A picture of another camera mode stays the panel's own.
void UScreenBlur::Share(const Ref<SceneCameraHelper>& mode) {
  LUA_METHOD(Share, mode);
  if (!mode || mode != CurrentMode()) return;
  // TakeShared replaces picture_ when it succeeds, so the own picture has to be held here to be
  // released.
  Ref<RenderTexture> own = picture_;
  if (TakeShared()) return engine::release(own);
  CameraManager::Instance()->CacheCameraCapture(own);
  keeper_ = mode;
}

void UScreenBlur::GiveBack() {
  LUA_METHOD(GiveBack);
  Ref<RenderTexture> picture = picture_;
  // The image lets go of the picture before it is given back. Show also empties picture_, hence
  // the copy above.
  if (picture) Show(none);
  // Emptying keeper_ here means that the mode is told only once for a picture, even if GiveBack
  // runs again.
  if (Ref<SceneCameraHelper> keeper = std::exchange(keeper_, none)) {
    keeper->BlurRefDel();
  } else {
    engine::release(picture);
  }
}

// Taking a picture for the blur

void UScreenBlur::manualReset(const Delegate<void()>& finishCb) {
  LUA_METHOD(manualReset, finishCb);
  if (!running() || hasNoCamera_) return finishCb();
  // Only notes the request; lateUpdate does the work, when the panel's place for this frame can be
  // measured.
  request_ = finishCb;
}

void UScreenBlur::onDisable() {
  LUA_METHOD(onDisable);
  // A disabled component would leave the request waiting, so it is answered now, without a
  // picture.
  if (request_) (*std::exchange(request_, {}))();
}

void UScreenBlur::lateUpdate() {
  LUA_METHOD(lateUpdate);
  ShowCovered();
  if (!request_) return;
  // The running capture must stop first, since its routine still uses the picture that GiveBack
  // gives away.
  GiveUpCapture();
  GiveBack();
  screenFinishAction_ = *std::exchange(request_, {});
  if (hasNoCamera_) return TellGrabbed();
  // Measured again for each request, because the textures of the capture take their size from
  // here.
  InitRect();
  if (isCacheCapture_ && TakeShared()) return TellGrabbed();
  CaptureScreenImmediate();
}

void UScreenBlur::ReleaseCapture() {
  LUA_METHOD(ReleaseCapture);
  GiveUpCapture();
  GiveBack();
  // A request that lateUpdate hasn't taken up yet is answered as well, so its caller doesn't wait
  // for a picture that won't come.
  if (request_) screenFinishAction_ = *std::exchange(request_, {});
  TellGrabbed();
}

void UScreenBlur::TellGrabbed() {
  LUA_METHOD(TellGrabbed);
  // The callback is taken out before it is called, so it can release the capture from within
  // without being called again.
  engine::guarded("a grabbed picture", std::exchange(screenFinishAction_, none));
}

void UScreenBlur::CaptureScreenImmediate() {
  LUA_METHOD(CaptureScreenImmediate);
  if (!isOpenSelf_) EngineObjectExtensions::SetUIActive(panelRoot.lock(), false);
  capturedCamera_ = CapturedCamera();
  // The caller is still told, but the image stays off, as GiveBack left it.
  if (!capturedCamera_ || !GameQuality::Instance()->ISUICanBlur()) return TellGrabbed();
  capture_ = TaskManager::CreateTask(CaptureScreen(), none);
}

// The camera whose picture is taken: the one on which the camera of the user interface draws.
Ref<Camera> UScreenBlur::CapturedCamera() const {
  LUA_METHOD(CapturedCamera);
  auto isOfKind = [](const Ref<Camera>& one, CameraSettings::Kind kind) {
    auto settings = one->object()->get<CameraSettings>();
    return settings && settings->kind == kind;
  };
  // Any camera that isn't an overlay is captured itself. For an overlay the search below takes the
  // first base camera without a texture as its target, which leaves out cameras that draw into
  // pictures of their own.
  if (!camera || !isOfKind(camera, CameraSettings::Kind::Overlay)) return camera;
  for (const Ref<Camera>& one : Camera::all()) {
    bool isSeen = one->name() != "ShadowProxyCamera" && !one->target;
    if (isSeen && isOfKind(one, CameraSettings::Kind::Base)) return one;
  }
  return none;
}

engine::Routine UScreenBlur::CaptureScreen() {
  LUA_ROUTINE(CaptureScreen);
  // Noted before the waits: if the mode changes meanwhile, Share sees the difference and doesn't
  // share the picture.
  Ref<SceneCameraHelper> mode = CurrentMode();
  picture_ = RenderTexture::temporary({rectWidth, rectHeight}, 0, format_);
  grabbed_ = RenderTexture::temporary({rectWidth, rectHeight}, 0, format_);
  grab_ = {this, [this](const Ref<engine::CommandBuffer>& buffer, const engine::DrawTarget&) {
             CaptureAction(buffer);
           }};
  capturedCamera_->onPicture.add(grab_);
  co_await TaskManager::EndFrame;
  // The handler is removed after one frame, so later frames can't overwrite the grabbed one.
  StopGrabbing();
  TellGrabbed();  // the panel may give up its picture when it hears of this
  // If the callback has stopped the capture, the routine doesn't go on from here, and the steps
  // below don't touch textures that were released.
  co_await engine::nextFrame();
  Blur(grabbed_, rectWidth, rectHeight);
  Show(picture_);
  if (isCacheCapture_) Share(mode);
  engine::release(std::exchange(grabbed_, none));
  // Marks the capture as over, so that GiveUpCapture won't stop a finished task.
  capture_ = none;
}

// Keeps the frame that the camera has drawn.
void UScreenBlur::CaptureAction(const Ref<engine::CommandBuffer>& buffer) {
  LUA_METHOD(CaptureAction, buffer);
  if (grabbed_) buffer->copy({}, grabbed_);
}

void UScreenBlur::StopGrabbing() {
  LUA_METHOD(StopGrabbing);
  // Removal needs the same delegate that was added, which is why it is kept in grab_.
  if (capturedCamera_) capturedCamera_->onPicture.remove(grab_);
  grab_ = none;
}

void UScreenBlur::GiveUpCapture() {
  LUA_METHOD(GiveUpCapture);
  // The task stops before grabbed_ is released, since its next step would read that texture.
  // picture_ is left to GiveBack.
  if (Ref<Task> capture = std::exchange(capture_, none)) capture->Stop();
  StopGrabbing();
  engine::release(std::exchange(grabbed_, none));
}

}  // namespace client::Vorn::UI
