/*
 * Gives each concrete kind of effect its constructor and its BulletType. The constructors only
 * pass the record up to the base class; the type is what PEffectHub::Attach reads to choose the
 * list an effect belongs to.
 */
#include "client/battle/soldiers/effects/p_effect_kinds.h"

namespace client::Parallal {

PEffectShow::PEffectShow(const Ref<EffectDataPtr>& dataptr) : PEffect(dataptr) {
  LUA_CONSTRUCTOR(PEffectShow, dataptr);
}
BulletType PEffectShow::bulletType() const {
  LUA_GET(bulletType);
  return BulletType::showEffect;
}

PEffectLast::PEffectLast(const Ref<EffectDataPtr>& dataptr) : PEffectShow(dataptr) {
  LUA_CONSTRUCTOR(PEffectLast, dataptr);
}
// Must differ from the inherited showEffect: this value puts the effect into the lasting list, so
// it survives a change of target or cycle.
BulletType PEffectLast::bulletType() const {
  LUA_GET(bulletType);
  return BulletType::lastingEffect;
}

PEffectLevel::PEffectLevel(const Ref<EffectDataPtr>& dataptr) : PEffect(dataptr) {
  LUA_CONSTRUCTOR(PEffectLevel, dataptr);
}
BulletType PEffectLevel::bulletType() const {
  LUA_GET(bulletType);
  return BulletType::levelBullet;
}

PEffectMissile::PEffectMissile(const Ref<EffectDataPtr>& dataptr) : PEffect(dataptr) {
  LUA_CONSTRUCTOR(PEffectMissile, dataptr);
}
BulletType PEffectMissile::bulletType() const {
  LUA_GET(bulletType);
  return BulletType::missileBullet;
}

PEffectLaser::PEffectLaser(const Ref<EffectDataPtr>& dataptr) : PEffect(dataptr) {
  LUA_CONSTRUCTOR(PEffectLaser, dataptr);
}
// Counts as a common effect, like the kinds other than lastingEffect, so DetachAllCommon lets it
// go.
BulletType PEffectLaser::bulletType() const {
  LUA_GET(bulletType);
  return BulletType::laserBullet;
}

PEffectTile::PEffectTile(const Ref<EffectDataPtr>& dataptr) : PEffect(dataptr) {
  LUA_CONSTRUCTOR(PEffectTile, dataptr);
}
// The value is tailBullet, although the class is called PEffectTile.
BulletType PEffectTile::bulletType() const {
  LUA_GET(bulletType);
  return BulletType::tailBullet;
}

}  // namespace client::Parallal
