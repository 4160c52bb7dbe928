#pragma once
#include "client/core/object.h"
#include "engine/frame/routine.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/material.h"
#include "engine/pipeline/command_buffer.h"

namespace client {

// Lets its object's mesh leave its depth after the sky, by a shader of its own, once that is there.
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

  Weak<engine::Camera> camera_;  // that has the buffer
};

}  // namespace client
