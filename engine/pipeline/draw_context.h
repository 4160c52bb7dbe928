#pragma once
#include <string>

#include "engine/pipeline/command_buffer.h"
#include "engine/pipeline/frame_data.h"

namespace engine {

// Which of a camera's renderers to draw.
struct DrawFilter {
  std::string pass = Shader::surface;  // of their materials; others are left out
  int queueMin = 0, queueMax = 5000;   // both included
  int layers = -1;
  int renderingLayers = -1;
};

// Which casters to draw into a light's shadow map.
struct CasterFilter {
  int light = 0;  // in FrameData::lights
  Vec3 center;    // the shadow of a caster reaches this sphere
  float radius = 0;
  bool byRenderingLayers = false;  // those that share one with the light
};

// Carries out what passes, listeners and cameras want drawn, now and in this order.
class DrawContext final : public Object {
 public:
  void execute(const Ref<CommandBuffer>& buffer);
  void draw(const Ref<FrameData>& frame, const DrawFilter& filter);
  void drawCasters(const Ref<FrameData>& frame, const CasterFilter& filter);
  BOOST_DESCRIBE_CLASS(DrawContext, (Object), (), (), ())

  // For command buffers: what a step did.
  void note(const std::string& step, int draws = 0);
  void setTarget(const std::string& name);
};

}  // namespace engine
