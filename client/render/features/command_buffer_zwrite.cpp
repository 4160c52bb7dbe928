/*
 * Loads a shader, makes a material of it and attaches a command buffer with the object's mesh to
 * the main camera. The shader and the camera may each come late, so onEnable is also called by the
 * load callback and by the waiting routine, and goes on only when both are there.
 */
#include "client/render/features/command_buffer_zwrite.h"

#include "client/assets/res_manager.h"
#include "engine/base/record.h"
#include "engine/scene/scene_object.h"

namespace client {

void CommandBufferZWrite::wake() {
  LUA_METHOD(wake);
  ResManager::Instance()->AsynLoadShader("Transparent/DiffuseZWrite",
                                         {this, &CommandBufferZWrite::LoadCityRulerShader});
}

void CommandBufferZWrite::LoadCityRulerShader(Ref<engine::Shader> shader) {
  LUA_METHOD(LoadCityRulerShader, shader);
  if (!shader) return;
  _material = New<engine::Material>(shader);
  _material->setName(shader->name());
  if (running()) onEnable();
}

void CommandBufferZWrite::onEnable() {
  LUA_METHOD(onEnable);
  // A set camera_ means the buffer is attached already, so repeated calls don't attach a second
  // one.
  if (!_material || camera_) return;
  Ref<engine::Camera> camera = engine::Camera::main();
  if (!camera) {
    engine::start(*this, WaitForCamera());
    return;
  }
  buffer = New<engine::CommandBuffer>("CommandBufferZWrite");
  buffer->draw(object()->get<engine::MeshRenderer>(), _material);
  camera->attach(buffer, engine::DrawEvent::AfterSky);
  camera_ = camera;
}

// Waits for a main camera, since a panel may cover the world just now.
engine::Routine CommandBufferZWrite::WaitForCamera() {
  LUA_ROUTINE(WaitForCamera);
  while (!engine::Camera::main()) co_await engine::nextFrame();
  // The component may have been switched off during the wait.
  if (running()) onEnable();
}

void CommandBufferZWrite::onDisable() {
  LUA_METHOD(onDisable);
  if (Ref<engine::Camera> camera = camera_) camera->detach(buffer);
  camera_ = none;
}

REGISTER_TYPE(CommandBufferZWrite);

}  // namespace client
