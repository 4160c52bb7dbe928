#pragma once
#include <optional>
#include <string>

#include "engine/pipeline/draw_context.h"
#include "engine/pipeline/draw_event.h"

namespace engine {

// One piece of a camera's drawing, added by a feature for one camera and frame. When one of its
// functions fails, the others are called all the same.
class RenderPass : public Object {
 public:
  // The name of the pass stands in the record.
  explicit RenderPass(std::string name, DrawEvent event = DrawEvent::AfterOpaques)
      : event(event), name_(std::move(name)) {}

  const std::string& name() const { return name_; }
  DrawEvent event;  // passes of the same event run in the order of adding
  BOOST_DESCRIBE_CLASS(RenderPass, (Object), (), (), ())

  // The life of a pass: these are called in this order. `camera` tells what the camera draws to.
  virtual void configure(const Ref<CommandBuffer>& buffer,
                         const RenderTexture::Description& camera);
  virtual void execute(const Ref<DrawContext>& context, const Ref<FrameData>& frame) = 0;
  virtual void frameCleanup(const Ref<CommandBuffer>& buffer);  // called after the camera has drawn
  virtual void finishStack() {}  // called after all cameras of its stack have drawn

 protected:
  // To be called in `configure`: sets what the pass draws into, instead of what the camera draws
  // to, and the colour with which that is cleared before. The depth is cleared, too.
  void drawInto(const DrawTarget& target, std::optional<Color> clear = {});

 private:
  friend class CameraDrawing;

  std::string name_;
  DrawTarget target_;
  std::optional<Color> clear_;
};

}  // namespace engine
