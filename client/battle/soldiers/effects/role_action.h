#pragma once
#include <string>
#include <vector>

#include "client/core/object.h"
#include "client/presentation/baked/anim_type.h"
#include "client/presentation/effects/bullet_type.h"
#include "engine/math/math.h"

namespace client {

// Numbers whose meaning depends on the kind of effect. Those that the asset leaves out are 0.
struct Otherparm {
  float otherParm1 = 0, otherParm2 = 0, otherParm3 = 0;
  float otherParm4 = 0, otherParm5 = 0, otherParm6 = 0;
};
BOOST_DESCRIBE_STRUCT(Otherparm, (),
                      (otherParm1, otherParm2, otherParm3, otherParm4, otherParm5, otherParm6))

// One attack effect of an animation. Nobody changes these records once they are loaded.
class BulletItem : public Object {
 public:
  Ref<BulletItem> Clone() const;

  float delayShowTime = 0;  // seconds from the start of the animation
  BulletType bulletType = BulletType::showEffect;
  std::string objPath;      // path of the model
  engine::Vec3 initOffect;  // place of the start, in the shooter's space
  engine::Vec3 initQua;     // degrees added to the shooter's rotation
  float scale = 1;
  float speed = 0;    // units per second; for a laser the seconds until it hits
  float maxTime = 0;  // seconds that the effect shows; negative: until its emitter lets it go
  Otherparm otherParm;
  // Ids of the hit effects, with "|" between them. Lasting effects with the same ids
  // are one effect.
  std::string attachId;
  float soundDelay = 0;  // seconds before the sound begins
  std::string soundSetPath, soundPath;
  bool isLoop = false;  // the sound goes on, and moves along with the model
  static constexpr engine::Limit limits[] = {
      {"delayShowTime", 0, 100}, {"speed", 0}, {"soundDelay", 0, 100}};
  std::string slip() const;
  BOOST_DESCRIBE_CLASS(BulletItem, (Object),
                       (delayShowTime, bulletType, objPath, initOffect, initQua, scale, speed,
                        maxTime, otherParm, attachId, soundDelay, soundSetPath, soundPath, isLoop),
                       (), ())
};

// What a role fires while it plays an animation.
class RoleAction : public Object {
 public:
  Ref<RoleAction> Clone() const;  // the copy has the same items

  AnimType actionType = AnimType::Idle;
  std::vector<Ref<BulletItem>> bulletItem;
  BOOST_DESCRIBE_CLASS(RoleAction, (Object), (actionType, bulletItem), (), ())
};

}  // namespace client
