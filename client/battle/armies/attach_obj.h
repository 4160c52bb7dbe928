#pragma once
#include <string>

#include "client/core/object.h"
#include "engine/math/math.h"

namespace client {

// The effect that shows on whatever was hit.
class AttachObj : public Object {
 public:
  int id = 0;
  std::string targetType;    // the kinds of targets that it is for, with "|" between them
  std::string attachEffect;  // the path of its model
  float attachTime = 1;      // seconds that it shows
  engine::Vec3 attachQua;    // degrees
  float attachScle = 1;
  float delay = 0;  // seconds
  std::string soundSetPath, soundPath;
  bool isLoop = false;
  BOOST_DESCRIBE_CLASS(AttachObj, (Object),
                       (id, targetType, attachEffect, attachTime, attachQua, attachScle, delay,
                        soundSetPath, soundPath, isLoop),
                       (), ())
};

}  // namespace client
