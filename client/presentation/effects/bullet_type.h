#pragma once
#include <boost/describe/enum.hpp>

namespace client {

// The kinds of attack effects. There is no class for paraBullet.
enum class BulletType : int {
  showEffect = 0,
  levelBullet = 1,
  paraBullet = 2,
  missileBullet = 3,
  laserBullet = 4,
  tailBullet = 5,
  lastingEffect = 6,
  COUNT = 7
};
BOOST_DESCRIBE_ENUM(BulletType, showEffect, levelBullet, paraBullet, missileBullet, laserBullet,
                    tailBullet, lastingEffect, COUNT)

}  // namespace client
