#pragma once
#include "client/city/buildings/model_parts.h"

namespace client {

// How far a building site has risen. It goes on in real time, whether somebody sees it or not, and while the game is in
// the background.
class SiteProgress {
 public:
  void Begin(float secondsLeft, float secondsInAll, bool rises);  // else it looks finished
  void End() { rises_ = false; }
  bool isRising() const { return rises_ && Share() < 1; }

  // On a part of that height.
  void Show(engine::Renderer& renderer, float height) const;

 private:
  float Share() const;  // 1: its time is over

  bool rises_ = false;
  double began_ = 0;
  float inAll_ = 0;  // seconds
};

}  // namespace client
