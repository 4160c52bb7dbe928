#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/pipeline/command_buffer.h"
#include "engine/pipeline/frame_data.h"

namespace engine {

// Chooses which of a camera's renderers to draw.
struct DrawFilter {
  std::string pass = Shader::surface;  // only materials with this pass are drawn
  int queueMin = 0, queueMax = 5000;   // queues of the materials, both ends included
  int layers = -1;
  int renderingLayers = -1;

  bool operator==(const DrawFilter&) const = default;
};

// What one pass of a camera has drawn, for the record.
struct DrawnPass {
  std::string camera;  // the camera's name; empty for what begins or ends the frame
  std::string name;    // the pass's name; empty for what begins the camera
  // Names of what was drawn into, in the order of the first draws.
  std::vector<std::string> targets;
  int draws = 0;
  // Descriptions of the steps, each after the name of its command buffer.
  std::vector<std::string> steps;
};
BOOST_DESCRIBE_STRUCT(DrawnPass, (), (camera, name, targets, draws, steps))

// Carries out what passes, listeners and cameras want drawn, at once and in this order, and
// writes it down.
class DrawContext final : public Object {
 public:
  void execute(const Ref<CommandBuffer>& buffer);
  // Draws a camera's renderers. When asked for the same again in the same pass, it draws
  // them once more.
  void draw(const Ref<FrameData>& frame, const DrawFilter& filter);
  void drawCasters(const Ref<FrameData>& frame, const CasterFilter& filter);
  BOOST_DESCRIBE_CLASS(DrawContext, (Object), (), (), ())

 private:
  friend class CameraDrawing;
  friend class CommandBuffer;
  friend class Rendering;

  // Where the drawing stands; each camera that draws has a place of its own.
  struct Place {
    size_t pass = 0;      // index of the present pass
    std::string picture;  // name of the texture or screen that the camera draws to
    std::string target;   // name of what the next draws go into
    std::map<std::string, Ref<RenderTexture>> taken;
  };

  void beginPass(const std::string& camera, const std::string& name);
  void note(const std::string& step, int draws = 0);
  // The name of a target for the record. Throws when the target is gone or was never taken.
  std::string nameOf(const DrawTarget& target) const;
  void take(const std::string& name, const RenderTexture::Description& description);
  void releaseTaken(const std::string& name);
  void releaseAllTaken();

  struct Draw {
    int order;
    const std::string* name;
  };
  struct DrawList {
    std::string step;  // description of the draws; empty when there are none
    int draws = 0;
  };
  // Describes draws for the record, by their names in the order of drawing: the lowest one is
  // first.
  static DrawList listed(const std::string& pass, std::vector<Draw>& draws);
  static DrawList listed(const FrameData& frame, const DrawFilter& filter);
  void note(const DrawList& list);

  std::vector<DrawnPass> passes_;
  Place place_;
  std::string buffer_;  // the name of the command buffer that is carried out
  struct {
    size_t pass = SIZE_MAX;
    DrawFilter filter;
    DrawList list;
  } last_;  // the last draw of renderers, in case it is asked for again
};

}  // namespace engine
