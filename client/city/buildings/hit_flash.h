#pragma once
#include "client/city/buildings/model_parts.h"

namespace client {

// The flash of a building that is hit: a red rim that comes and goes, and begins at its strongest.
class HitFlash {
 public:
  void Begin(float seconds, bool darkens);  // 0 seconds: until it is ended
  bool isOn() const { return isOn_; }
  void Show(const ModelParts& parts);  // if there is one
  void Tick(const ModelParts& parts);  // it ends in time, though its model hasn't come
  void End(const ModelParts& parts, bool immediately);  // or when it is at its weakest

 private:
  bool isOn_ = false, isEnding_ = false, darkens_ = false;
  double since_ = 0;  // real time
  float seconds_ = 0;
  float shownAt_ = 0;  // seconds after that, in the last frame
};

}  // namespace client
