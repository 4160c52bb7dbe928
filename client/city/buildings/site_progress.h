#pragma once
#include "client/city/buildings/model_parts.h"

namespace client {

// How far a building site has risen. It goes on with the time, whether somebody sees it or not.
class SiteProgress {
 public:
  void Begin(float secondsLeft, float secondsInAll, bool rises);  // else it looks finished
  void Tick(float seconds) { passed_ += seconds; }
  void End() { rises_ = false; }
  bool isRising() const { return rises_ && passed_ < inAll_; }

  // On a part of that height.
  void Show(engine::Renderer& renderer, float height) const;

 private:
  bool rises_ = false;
  float passed_ = 0, inAll_ = 0;
};

}  // namespace client
