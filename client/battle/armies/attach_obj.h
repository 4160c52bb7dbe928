#pragma once
#include <string>

#include "client/core/object.h"
#include "engine/math/math.h"

namespace client {

// The effect that shows on whatever was hit, as a stored table describes it.
class AttachObj : public Object {
 public:
  int id = 0;
  std::string targetType;  // the kinds of targets on which the effect shows, with "|" between them
  std::string attachEffect;  // the path of the effect's model
  float attachTime = 1;      // seconds for which the effect shows
  engine::Vec3 attachQua;    // the model's rotation in degrees
  float attachScle = 1;
  float delay = 0;  // seconds from the hit to the effect
  std::string soundSetPath, soundPath;
  bool isLoop = false;
  static constexpr engine::Limit limits[] = {{"attachTime", 0, 100}, {"delay", 0, 100}};
  BOOST_DESCRIBE_CLASS(AttachObj, (Object),
                       (id, targetType, attachEffect, attachTime, attachQua, attachScle, delay,
                        soundSetPath, soundPath, isLoop),
                       (), ())
};

}  // namespace client
