#pragma once
#include "client/battle/soldiers/effects/data_ptr_array.h"
#include "client/presentation/effects/bullet_type.h"
#include "engine/math/math.h"

namespace client {

// The numbers of one attack effect. Its seconds count on its own clock, `currTime`.
struct AffectData {
  struct Missile {
    float turnTime, rotationRat, turnAddSpeed1, turnAddSpeed2, acceleratedVeocity, speed;
  };
  struct Tile {
    float showTime;
  };

  engine::Vec3 position;
  engine::Quat rotation;
  float currTime = 0, startTime = 0;
  float endTime = 0;              // negative for an effect without an end
  engine::Vec3 endPos, startPos;  // both ends of the flight
  engine::Vec3 initPos;           // distance from the shooter to the start
  engine::Vec3 initDir;           // rotation relative to the shooter, in degrees
  float initScale = 0;
  BulletType type = BulletType::showEffect;
  int16_t hubIdx = 0;  // slot of the emitter's record; negative without one
  int16_t flags = 0;   // 1 while the effect is shown, else 0
  float speedScale = 0;
  union {
    Missile missileData{};
    Tile tileData;
  };
};

// The handle of an effect's record.
class EffectDataPtr : public com::VORN::FastGeneric::DataPtr {
 public:
  AffectData& dataptr() const {
    if (!rawPtr) throw engine::NoObject();
    return *static_cast<AffectData*>(rawPtr);
  }
  BOOST_DESCRIBE_CLASS(EffectDataPtr, (com::VORN::FastGeneric::DataPtr), (), (), ())
};

class EffectDataPtrArray : public com::VORN::FastGeneric::DataPtrArray<EffectDataPtr> {
 public:
  explicit EffectDataPtrArray(int capacity);
  BOOST_DESCRIBE_CLASS(EffectDataPtrArray, (com::VORN::FastGeneric::DataPtrArray<EffectDataPtr>),
                       (), (), ())
};

}  // namespace client
