#pragma once
#include "client/city/buildings/model_parts.h"

namespace client {

// The flash of a building that is hit: a red rim that comes and goes, and begins at its strongest.
class HitFlash {
 public:
  // Begins a flash; one of 0 seconds goes on until it is ended.
  void Begin(float seconds, bool darkens);
  bool isOn() const { return isOn_; }
  void Show(const ModelParts& parts);  // lets a new model flash, too, while the flash is on
  void Tick(const ModelParts& parts);  // the flash ends in time even if its model hasn't come
  // Ends the flash at once, or when it is at its weakest.
  void End(const ModelParts& parts, bool immediately);

 private:
  bool isOn_ = false, isEnding_ = false, darkens_ = false;
  double since_ = 0;  // real time at which the flash began
  float seconds_ = 0;
  float shownAt_ = 0;  // how long the flash had lasted in the last frame, in seconds
};

}  // namespace client
