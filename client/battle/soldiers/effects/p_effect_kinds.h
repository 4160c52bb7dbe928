#pragma once
#include "client/battle/soldiers/effects/p_effect.h"

namespace client::Parallal {

// Stands where it is fired, or follows the shooter.
class PEffectShow : public PEffect {
 public:
  explicit PEffectShow(const Ref<EffectDataPtr>& dataptr);
  BulletType bulletType() const override;
  BOOST_DESCRIBE_CLASS(PEffectShow, (PEffect), (), (), ())
};

// Stays while the shooter's animations ask for it.
class PEffectLast : public PEffectShow {
 public:
  explicit PEffectLast(const Ref<EffectDataPtr>& dataptr);
  BulletType bulletType() const override;
  BOOST_DESCRIBE_CLASS(PEffectLast, (PEffectShow), (), (), ())
};

// Flies straight.
class PEffectLevel : public PEffect {
 public:
  explicit PEffectLevel(const Ref<EffectDataPtr>& dataptr);
  BulletType bulletType() const override;
  BOOST_DESCRIBE_CLASS(PEffectLevel, (PEffect), (), (), ())
};

// Turns after its target.
class PEffectMissile : public PEffect {
 public:
  explicit PEffectMissile(const Ref<EffectDataPtr>& dataptr);
  BulletType bulletType() const override;
  BOOST_DESCRIBE_CLASS(PEffectMissile, (PEffect), (), (), ())
};

// Reaches from the shooter to its target.
class PEffectLaser : public PEffect {
 public:
  explicit PEffectLaser(const Ref<EffectDataPtr>& dataptr);
  BulletType bulletType() const override;
  BOOST_DESCRIBE_CLASS(PEffectLaser, (PEffect), (), (), ())
};

// Leaves a trail on its way.
class PEffectTile : public PEffect {
 public:
  explicit PEffectTile(const Ref<EffectDataPtr>& dataptr);
  BulletType bulletType() const override;
  BOOST_DESCRIBE_CLASS(PEffectTile, (PEffect), (), (), ())
};

}  // namespace client::Parallal
