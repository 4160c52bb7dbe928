#pragma once
#include "client/battle/soldiers/effects/effect_data_ptr.h"
#include "client/battle/soldiers/effects/p_object.h"

namespace client {

// Where the job has moved an effect.
struct AffectRetData {
  engine::Vec3 position;
  engine::Quat rotation;
  engine::Vec3 localScale;
  engine::Vec3 endPos;
  float sqrDist = 0;                 // from the new place to the end point
  float rotationRat = 0, speed = 0;  // of a missile
};
BOOST_DESCRIBE_STRUCT(AffectRetData, (),
                      (position, rotation, localScale, endPos, sqrDist, rotationRat, speed))

namespace Parallal {

// An effect's view on its record.
class PEffectBase : public PObject {
 public:
  void Made() override;     // begins the record
  void Destroy() override;  // lets go of it
  virtual void InitData();

  virtual BulletType bulletType() const = 0;
  bool isValid() const;  // it is shown, and the job moves it

  Ref<EffectDataPtr> dataptr;
  BOOST_DESCRIBE_CLASS(PEffectBase, (PObject), (dataptr), (), ())

 protected:
  explicit PEffectBase(const Ref<EffectDataPtr>& dataptr);
};

// One attack effect in flight or on show. So far it only lives: nobody fires any.
class PEffect : public PEffectBase {
 public:
  virtual void SetResultData(const AffectRetData& ret);
  BOOST_DESCRIBE_CLASS(PEffect, (PEffectBase), (), (), ())

 protected:
  explicit PEffect(const Ref<EffectDataPtr>& dataptr);
};

}  // namespace Parallal
}  // namespace client
