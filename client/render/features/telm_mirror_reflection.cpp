/*
 * Draws the scene mirrored at the ground into a texture, once at the beginning of each frame while
 * the component is enabled. Init collects what that takes: the player's camera, the surface's
 * material, the mirrored camera and its texture. Render then places the mirrored camera, hands the
 * texture to the material and draws. If something is missing, Init switches the component off;
 * enabling it again runs Init once more. Both tasks that enable it later share enableMirrorTask_,
 * so a new wait replaces the one before.
 */
#include "client/render/features/telm_mirror_reflection.h"

#include "client/scene/camera_messages.h"
#include "client/ui/panels/urender_utility.h"
#include "engine/base/log.h"
#include "engine/base/record.h"
#include "engine/graphics/camera_settings.h"
#include "engine/graphics/renderer.h"
#include "engine/pipeline/rendering.h"
#include "engine/scene/scene.h"

namespace client {
namespace {

const engine::ShaderName reflectionMap = "_ReflectionMap";
const engine::ShaderName mirrorNoShadow = "_MIRROR_NO_SHADOW";

}  // namespace

void TelmMirrorReflection::wake() {
  LUA_METHOD(wake);
  Init();
  // The event is listened to from here on rather than from onEnable, so that the message can still
  // reach a component that is switched off and bring it back.
  InitCameraEvent(true);
}

void TelmMirrorReflection::onEnable() {
  LUA_METHOD(onEnable);
  auto& listeners = engine::Rendering::onBeginFrame();
  // The rules may call this method, too, so the component may be listening already.
  listeners.remove({this, &TelmMirrorReflection::Render});
  // The listener is added before Init, since Init may switch the component off. The other way
  // round, a listener would be added after the component had given up.
  listeners.add({this, &TelmMirrorReflection::Render});
  Init();
}

void TelmMirrorReflection::onDisable() {
  LUA_METHOD(onDisable);
  engine::Rendering::onBeginFrame().remove({this, &TelmMirrorReflection::Render});
}

void TelmMirrorReflection::onDestroy() {
  LUA_METHOD(onDestroy);
  // A task that is still waiting would otherwise enable the component after its end.
  if (enableMirrorTask_) enableMirrorTask_->Stop();
  engine::release(refTexture);
  // MakeCamera gives the camera an object of its own, so the whole object has to go.
  if (RefCamera) engine::destroy(RefCamera->object());
}

// May be called again at any time: each step fills in only what is still missing. The player's
// camera comes first, because MakeCamera copies it and MakeTexture measures it.
void TelmMirrorReflection::Init() {
  LUA_METHOD(Init);
  if (!Camera) Camera = engine::Camera::main();
  if (!Camera) return WaitForCamera();
  Ref<engine::Renderer> renderer = object()->get<engine::Renderer>();
  if (!RefMat && renderer) RefMat = renderer->sharedMaterial();
  if (!RefMat) return GiveUp("!RefMat");
  if (!RefMat->has(reflectionMap)) return GiveUp("wrong Shader");
  if (!RefCamera) MakeCamera();
  if (!refTexture) MakeTexture();
  RefCamera->target = refTexture;
}

void TelmMirrorReflection::GiveUp(const std::string& reason) {
  LUA_METHOD(GiveUp, reason);
  setEnabled(false);
  engine::Log::warning("TelmMirrorReflection: " + reason);
}

// Switches the component off until there is a main camera, since a panel may cover the world just
// now.
void TelmMirrorReflection::WaitForCamera() {
  LUA_METHOD(WaitForCamera);
  GiveUp("!Camera");
  if (enableMirrorTask_) enableMirrorTask_->Stop();
  enableMirrorTask_ = TaskManager::CreateTask(EnableWithCamera(), none);
}

// Looks for the camera once a frame. Enabling the component leads through onEnable back to Init,
// which then goes on from where it gave up.
engine::Routine TelmMirrorReflection::EnableWithCamera() {
  LUA_ROUTINE(EnableWithCamera);
  while (!engine::Camera::main()) co_await engine::nextFrame();
  setEnabled(true);
}

void TelmMirrorReflection::MakeCamera() {
  LUA_METHOD(MakeCamera);
  RefCamera = engine::createObject("refCamera")->add<engine::Camera>();
  RefCamera->setEnabled(false);  // the mirrored camera only draws when told to
  // The copy has to come before the changes below, or it would overwrite the viewport with that of
  // the player's camera.
  RefCamera->copyFrom(*Camera);
  // The player's camera may fill only a part of the screen, while the reflection fills its texture.
  RefCamera->viewport = {0, 0, 1, 1};
  Ref<engine::CameraSettings> settings = RefCamera->object()->add<engine::CameraSettings>();
  settings->rendersShadows = false;
  settings->depthTexture = settings->opaqueTexture = false;
  settings->skipFinalPass = true;
}

void TelmMirrorReflection::MakeTexture() {
  LUA_METHOD(MakeTexture);
  engine::Rect full = Camera->pixelRect();
  refTexture = URenderUtility::GetRenderTexture(engine::toInt(pixelDownScale * full.width),
                                                engine::toInt(pixelDownScale * full.height), 8,
                                                engine::RenderTexture::Format::Color32);
  refTexture->setName("reflection");
  refTexture->wrap = engine::Texture::Wrap::Repeat;
}

void TelmMirrorReflection::Render(const Ref<engine::DrawContext>& context) {
  LUA_METHOD(Render, context);
  // While the player's camera is hidden nothing is drawn, and the texture keeps its last picture.
  if (!Camera || !Camera->object()->activeInHierarchy() || !RefCamera) return;
  std::string name = "Mirror " + std::to_string(object()->id());
  auto buffer = New<engine::CommandBuffer>(name);
  buffer->beginScope(name);
  ExecuteCommand(context, buffer);
  RenderRefection();
  // The surface's texture is set each time, since surfaces may share the material.
  if (RefMat) RefMat->set(reflectionMap, refTexture);
  buffer->setGlobal(mirrorNoShadow, 1);
  buffer->invertCulling(true);  // mirroring turns triangles inside out
  // The commands must be executed before drawNow, since the camera draws at once and not through
  // this buffer.
  ExecuteCommand(context, buffer);
  RefCamera->drawNow();
  // Both switches would otherwise still hold for the cameras that draw after this one.
  buffer->invertCulling(false);
  buffer->setGlobal(mirrorNoShadow, -1);
  ExecuteCommand(context, buffer);
  buffer->endScope(name);
  ExecuteCommand(context, buffer);
}

void TelmMirrorReflection::RenderRefection() {
  LUA_METHOD(RenderRefection);
  // The mirror lies at height 0, whatever the height of the surface. A camera at (3, 10, 5) is
  // moved to (3, -10, 5), and one that looks down then looks up.
  engine::Mat4 mirrored = engine::mirror({engine::Vec3::up, 0});
  // Read from the right: a point of the world is mirrored first and then seen by the player's
  // camera. Position and rotation alone can't express such a view, as mirroring swaps left and
  // right; hence the explicit matrix.
  engine::Mat4 view = Camera->viewMatrix() * mirrored;
  RefCamera->setViewMatrix(view);
  RefCamera->transform()->setPosition(transformPoint(mirrored, Camera->transform()->position()));
  RefCamera->transform()->setForward(transformDirection(mirrored, Camera->transform()->forward()));
  // The mirrored camera looks up from below the ground, so things under the surface would stand in
  // its way. The surface becomes the near plane, which cuts them off. It has to be given in the
  // space of the mirrored view, not of the player's.
  engine::Plane surface = CameraSpacePlane(view, transform()->position(), engine::Vec3::up);
  // The lens is copied in every frame, since the player's camera may have another one by now.
  RefCamera->setProjectionMatrix(withNearPlane(Camera->projectionMatrix(), surface));
}

engine::Plane TelmMirrorReflection::CameraSpacePlane(const engine::Mat4& view, engine::Vec3 point,
                                                     engine::Vec3 normal) const {
  // The point moves with the camera's position, while the normal is only turned, as a direction
  // has no place.
  LUA_METHOD(CameraSpacePlane, view, point, normal);
  return engine::Plane::through(transformPoint(view, point),
                                normalized(transformDirection(view, normal)));
}

void TelmMirrorReflection::ExecuteCommand(const Ref<engine::DrawContext>& context,
                                          const Ref<engine::CommandBuffer>& buffer) {
  LUA_METHOD(ExecuteCommand, context, buffer);
  context->execute(buffer);
  // The buffer is used several times in a frame. Without clearing it, the next call would execute
  // the earlier commands again.
  buffer->clear();
}

void TelmMirrorReflection::InitCameraEvent(bool listen) {
  LUA_METHOD(InitCameraEvent, listen);
  auto set = listen ? &EventManager::AddListener : &EventManager::RemoveListener;
  (*EventManager::Instance().*set)(EEventType::ControlAdditiveSceneCam,
                                   {this, &TelmMirrorReflection::SetCameraVisible});
}

void TelmMirrorReflection::SetCameraVisible(const Ref<IMessage>& message) {
  LUA_METHOD(SetCameraVisible, message);
  auto wish = refCast<AdditiveSceneCameraVisible>(message);
  // Only the showing of a camera counts; a message that one is hidden changes nothing here.
  if (!object()->active() || !wish || !wish->visible) return;
  // This may also stop the wait for a main camera. If there is still none after the three frames,
  // enabling runs Init, which starts that wait anew.
  if (enableMirrorTask_) enableMirrorTask_->Stop();
  enableMirrorTask_ = TaskManager::CreateTask(DelayTelmMirrorReflectionEnable(true), none);
}

engine::Routine TelmMirrorReflection::DelayTelmMirrorReflectionEnable(bool enable) {
  LUA_ROUTINE(DelayTelmMirrorReflectionEnable, enable);
  for (int frame = 0; frame < 3; ++frame) co_await engine::nextFrame();
  setEnabled(enable);
}

REGISTER_TYPE(TelmMirrorReflection);

}  // namespace client
