#pragma once
#include <optional>
#include <string>

#include "engine/pipeline/draw_context.h"
#include "engine/pipeline/draw_event.h"

namespace engine {

// One piece of a camera's drawing, added by a feature for one camera and frame. A failure costs that
// one call.
class RenderPass : public Object {
 public:
  // The name stands in the record.
  explicit RenderPass(std::string name, DrawEvent event = DrawEvent::AfterOpaques)
      : event(event), name_(std::move(name)) {}

  const std::string& name() const { return name_; }
  DrawEvent event;  // equal ones run in the order of adding
  BOOST_DESCRIBE_CLASS(RenderPass, (Object), (), (), ())

  // The life of a pass. `camera` tells what the camera draws to.
  virtual void configure(const Ref<CommandBuffer>& buffer,
                         const RenderTexture::Description& camera);
  virtual void execute(const Ref<DrawContext>& context, const Ref<FrameData>& frame) = 0;
  virtual void frameCleanup(const Ref<CommandBuffer>& buffer);  // the camera has drawn
  virtual void finishStack() {}                                 // and so have all on its stack

 protected:
  // For `configure`: where it draws, instead of what the camera draws to, and with what colour that is
  // cleared before, depth too.
  void drawInto(const DrawTarget& target, std::optional<Color> clear = {});

 private:
  friend class CameraDrawing;

  std::string name_;
  DrawTarget target_;
  std::optional<Color> clear_;
};

}  // namespace engine
