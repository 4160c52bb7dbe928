#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/pipeline/command_buffer.h"
#include "engine/pipeline/frame_data.h"

namespace engine {

// Which of a camera's renderers to draw.
struct DrawFilter {
  std::string pass = Shader::surface;  // of their materials; others are left out
  int queueMin = 0, queueMax = 5000;   // both included
  int layers = -1;
  int renderingLayers = -1;

  bool operator==(const DrawFilter&) const = default;
};

// What was drawn in one pass of a camera.
struct DrawnPass {
  std::string camera;                // none for what begins or ends the frame
  std::string name;                  // none for what begins the camera
  std::vector<std::string> targets;  // in the order of their first draw
  int draws = 0;
  std::vector<std::string> steps;  // after the names of their command buffers
};
BOOST_DESCRIBE_STRUCT(DrawnPass, (), (camera, name, targets, draws, steps))

// Carries out what passes, listeners and cameras want drawn, now and in this order, and writes it down.
class DrawContext final : public Object {
 public:
  void execute(const Ref<CommandBuffer>& buffer);
  // Asked for again in the same pass, it draws the same once more.
  void draw(const Ref<FrameData>& frame, const DrawFilter& filter);
  void drawCasters(const Ref<FrameData>& frame, const CasterFilter& filter);
  BOOST_DESCRIBE_CLASS(DrawContext, (Object), (), (), ())

 private:
  friend class CameraDrawing;
  friend class CommandBuffer;
  friend class Rendering;

  // What belongs to the camera that draws.
  struct Place {
    size_t pass = 0;      // in the list
    std::string picture;  // name of what the camera draws to
    std::string target;   // of the next draws
    std::map<std::string, Ref<RenderTexture>> taken;
  };

  void beginPass(const std::string& camera, const std::string& name);
  void note(const std::string& step, int draws = 0);
  // Throws when the target is gone or was never taken.
  std::string nameOf(const DrawTarget& target) const;
  void take(const std::string& name, const RenderTexture::Description& description);
  void releaseTaken(const std::string& name);
  void releaseAllTaken();

  struct Draw {
    int queue;
    const std::string* name;
  };
  struct DrawList {
    std::string step;  // none when nothing is drawn
    int draws = 0;
  };
  // Names in the order of drawing: what has the lowest queue is first.
  static DrawList listed(const std::string& pass, std::vector<Draw>& draws);
  static DrawList listed(const FrameData& frame, const DrawFilter& filter);
  void note(const DrawList& list);

  std::vector<DrawnPass> passes_;
  Place place_;
  std::string buffer_;  // that is carried out
  struct {
    size_t pass = SIZE_MAX;
    DrawFilter filter;
    DrawList list;
  } last_;  // draw
};

}  // namespace engine
