#pragma once
#include <deque>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "engine/pipeline/draw_context.h"
#include "host/watch/photographer.h"

namespace host {

// Looks at each picture, and finds what is wrong for a moment:
//
//   first …  The first picture of something is unlike the next one in place, size, turn, colour or look, on the screen
//            or off it.
//   once …   One picture is unlike those before and after it.
//   flash    Something is there for one picture.
//   gap      It stood still, is gone for up to 15 pictures, and comes back, though the camera hasn't turned back.
//   late …   It changes in a frame in which no time passes: the picture before was drawn too early.
//
// Things without a renderer, such as rain, aren't seen. While the camera sweeps through many heights only its own way is
// compared.
class Watch : public engine::Object {
 public:
  // What to look for: faults of single moments, or changes that show late. For the latter each
  // frame is followed by one without time.
  enum class For { Moments, Late };
  explicit Watch(For what) : what_(what) {}
  void Made() override;

  void afterFrame();
  // A line for each kind and thing: how often, kind, path, and the first case picture by picture. Places and sizes are in
  // heights of the screen.
  std::vector<std::string> faults() const;

 private:
  struct Gone {
    Seen seen;
    int since = 0;           // number of the first picture without the thing
    engine::Vec3 eyes, way;  // where the cameras were in that picture, and how they had come there
  };
  struct Group {
    int count = 0;
    std::string first;
  };

  void look(const engine::Ref<engine::DrawContext>&);
  void findMoments();
  void findMomentOf(int64_t id, const Seen& now);
  void findGone();
  void findGaps();
  void findLate(const Picture& real, const Picture& still);
  void note(const std::string& kind, const Seen& seen, const std::string& example, int picturesAgo);

  const For what_;
  bool looks_ = true;
  int count_ = 0;             // number of pictures so far
  std::deque<Picture> last_;  // up to four pictures, the newest at the end
  std::vector<Gone> gone_;
  // Faults by their kind and the thing's path.
  std::map<std::pair<std::string, std::string>, Group> groups_;
};

}  // namespace host
