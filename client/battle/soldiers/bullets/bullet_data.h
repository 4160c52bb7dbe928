#pragma once
#include "client/core/object.h"
#include "client/presentation/effects/bullet_type.h"
#include "engine/math/math.h"

namespace client {

// The numbers of a bullet whose flight a job would work out. There is no such job:
// bullets fly by their own code.
struct BulletData {
  engine::Vec3 initPos, initDir;
  float scale = 0;
  engine::Vec3 startPos, endPos, position;
  engine::Quat rotation;
  float startTime = 0, endTime = 0, currTime = 0;
  int eftIdx = 0;
  BulletType type = BulletType::showEffect;
  float turnTime = 0, rotationRat = 0, turnAddSpeed1 = 0, turnAddSpeed2 = 0;
  float acceleratedVeocity = 0, speed = 0;
};
BOOST_DESCRIBE_STRUCT(BulletData, (),
                      (initPos, initDir, scale, startPos, endPos, position, rotation, startTime,
                       endTime, currTime, eftIdx, type, turnTime, rotationRat, turnAddSpeed1,
                       turnAddSpeed2, acceleratedVeocity, speed))

// Place and rotation that the job of a flying effect works out.
struct ResultData {
  engine::Vec3 position;
  engine::Quat rotation;
  engine::Vec3 localScale, endPos;
  float sqrDist = 0, rotationRat = 0, speed = 0;
};
BOOST_DESCRIBE_STRUCT(ResultData, (),
                      (position, rotation, localScale, endPos, sqrDist, rotationRat, speed))

}  // namespace client
