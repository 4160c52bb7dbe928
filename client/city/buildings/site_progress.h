#pragma once
#include "client/city/buildings/model_parts.h"

namespace client {

// How far a building site has risen. It goes on in real time, whether somebody sees it or not, and
// while the game is in the background.
class SiteProgress {
 public:
  // A site that doesn't rise looks finished.
  void Begin(float secondsLeft, float secondsInAll, bool rises);
  void End() { rises_ = false; }
  bool isRising() const { return rises_ && Share() < 1; }

  // Shows the progress on a part of the model, of that height.
  void Show(engine::Renderer& renderer, float height) const;

 private:
  float Share() const;  // how much of the building time is over, up to 1

  bool rises_ = false;
  double began_ = 0;
  float inAll_ = 0;  // seconds that the site takes in all
};

}  // namespace client
