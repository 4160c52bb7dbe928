#pragma once
#include <string>
#include <vector>

#include "client/core/object.h"
#include "client/presentation/baked/anim_type.h"
#include "client/presentation/effects/bullet_type.h"
#include "engine/math/math.h"

namespace client {

// Numbers that mean something else to each kind of effect. What the asset leaves out is 0.
struct Otherparm {
  float otherParm1 = 0, otherParm2 = 0, otherParm3 = 0;
  float otherParm4 = 0, otherParm5 = 0, otherParm6 = 0;
};
BOOST_DESCRIBE_STRUCT(Otherparm, (),
                      (otherParm1, otherParm2, otherParm3, otherParm4, otherParm5, otherParm6))

// One attack effect of an animation. Nobody writes these records once they are loaded.
class BulletItem : public Object {
 public:
  Ref<BulletItem> Clone() const;

  float delayShowTime = 0;  // seconds from the start of the animation
  BulletType bulletType = BulletType::showEffect;
  std::string objPath;      // of its model
  engine::Vec3 initOffect;  // off the shooter, in its space
  engine::Vec3 initQua;     // degrees, on top of the shooter's turn
  float scale = 1;
  float speed = 0;    // units in a second; of a laser: the seconds until it hits
  float maxTime = 0;  // seconds that it shows; negative: until its emitter lets it go
  Otherparm otherParm;
  std::string attachId;  // of hit effects, with "|" between them; of a lasting effect its identity
  float soundDelay = 0;  // seconds
  std::string soundSetPath, soundPath;
  bool isLoop = false;  // the sound goes on, and along with the model
  BOOST_DESCRIBE_CLASS(BulletItem, (Object),
                       (delayShowTime, bulletType, objPath, initOffect, initQua, scale, speed,
                        maxTime, otherParm, attachId, soundDelay, soundSetPath, soundPath, isLoop),
                       (), ())
};

// What a role fires while it plays an animation.
class RoleAction : public Object {
 public:
  Ref<RoleAction> Clone() const;  // with the same items

  AnimType actionType = AnimType::Idle;
  std::vector<Ref<BulletItem>> bulletItem;
  BOOST_DESCRIBE_CLASS(RoleAction, (Object), (actionType, bulletItem), (), ())
};

}  // namespace client
