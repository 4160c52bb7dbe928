#pragma once
#include "client/core/object.h"
#include "engine/frame/routine.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/material.h"
#include "engine/pipeline/command_buffer.h"

namespace client {

// Draws the depth of its object's mesh after the sky, though the mesh itself may be transparent.
// That takes a shader of its own, so it begins once the shader is loaded.
class CommandBufferZWrite : public engine::Component {
 public:
  void LoadCityRulerShader(Ref<engine::Shader> shader);

  Ref<engine::Material> _material;
  Ref<engine::CommandBuffer> buffer;
  BOOST_DESCRIBE_CLASS(CommandBufferZWrite, (engine::Component), (_material, buffer), (), ())

 protected:
  void wake() override;
  void onEnable() override;
  void onDisable() override;

 private:
  engine::Routine WaitForCamera();

  Weak<engine::Camera> camera_;  // camera that has the drawing commands
};

}  // namespace client
